import { Injectable, inject } from '@angular/core';
import { NativeHttp, NativeHttpResponse } from '@platform/native-http';
import type { AccountsData, InfoMessage, UserAccount } from '../records/account';
import type { BackendResponse } from '../records/backend';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import type { AddServiceTemplate } from '../records/linking';
import { SETTINGS } from '../settings';
import { address } from './address';
import { KeldaApiService, answerOf } from './kelda-api.service';
import { idToRemove } from './verdict';

export type AccountsAnswer = BackendResponse<AccountsData, { infoMessage?: InfoMessage | null }>;

/** The user's accounts, and linking more of them. */
@Injectable({ providedIn: 'root' })
export class AccountsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly settings = inject(SETTINGS);
  private readonly nativeHttp = inject(NativeHttp);

  loadAccounts(uuid: string): Promise<AccountsAnswer | undefined> {
    return answerOf(
      this.api.getData(this.api.getServerURL(true) + address`/api/v2.0/party/uuid/${uuid}/accounts?_format=json`, {
        errorEvent: 'load_accounts',
        endpointLabel: '{this.getServerURL(true)}/api/v2.0/party/uuid/{uuid}/accounts?_format=json',
      }),
    );
  }

  /** Starts the linking of a line, which gets a code, or of a home account. */
  sendOTPForAccountLinking(
    body: object,
    kind: 'home' | 'mobile' = 'mobile',
  ): Promise<IdentityResponse<SessionTokens> | undefined> {
    const url = `${this.api.getCognitoServerURL()}/users/me/accounts/${kind}`;
    return answerOf(this.api.postData(url, body, { errorEvent: 'accounts_link_send_OTP', endpointLabel: url }));
  }

  validateOTPMobileAccount(body: object): Promise<IdentityResponse<SessionTokens> | undefined> {
    const url = this.api.getCognitoServerURL() + '/users/me/accounts/mobile';
    return answerOf(this.api.putData(url, body, { errorEvent: 'account_link_validate_OTP', endpointLabel: url }));
  }

  /** What the page that links accounts asks for, by country and user. */
  getAddServiceTemplateData(uuid: string): Promise<AddServiceTemplate | undefined> {
    const url = this.api.getServerURL(true) + address`/api/secondary-account-link/configuration/uuid/${uuid}`;
    return answerOf(
      this.api.getData(url, {
        errorEvent: 'get-add-service-template',
        endpointLabel: '{baseUrl}/api/secondary-account-link/configuration/uuid/{userUUID}',
      }),
    );
  }

  /** Takes an account off the user's list. Lines go by their billing account, too. */
  async deleteAccountData(account: UserAccount): Promise<IdentityResponse<SessionTokens> | undefined> {
    const { billingAccountId, sourceSystemId } = account;
    const url =
      this.api.getCognitoServerURL() + address`/users/me/accounts/billingaccounts/${idToRemove(billingAccountId)}`;
    return answerOf(
      this.api.deleteData(url, {
        body: { sourceSystemId, country: this.settings.countryCode },
        errorEvent: 'delete_service',
        endpointLabel: '{IDENTITY_SERVER_URL}/users/me/accounts/{idType}/{id}',
      }),
    );
  }

  /** Devices on the operator's network: the answer's `data` is JSON with the line's `msisdn`. */
  createMSISDNNativeCall(): Promise<NativeHttpResponse> {
    const url = this.settings.diagnosticsServerUrl + '/v1/norvo/diagnostics/subscribers';
    return this.nativeHttp.post(url, {}, { 'Content-Type': 'application/json' });
  }
}
