import { Injectable, inject } from '@angular/core';
import { NativeHttp, NativeHttpResponse } from '@platform/native-http';
import type { AccountsData, InfoMessage, UserAccount } from '../records/account';
import type { BackendResponse } from '../records/backend';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import type { AddServiceTemplate } from '../records/linking';
import { SETTINGS } from '../settings';
import { address } from './address';
import { KeldaApiService } from './kelda-api.service';
import { idToRemove, rejectBareRefusal } from './verdict';

export type AccountsAnswer = BackendResponse<AccountsData, { infoMessage?: InfoMessage | null }>;

@Injectable({ providedIn: 'root' })
export class AccountsApiService {
  private readonly api = inject(KeldaApiService);
  private readonly settings = inject(SETTINGS);
  private readonly nativeHttp = inject(NativeHttp);

  loadAccounts(uuid: string): Promise<AccountsAnswer | undefined> {
    const path = address`/api/v2.0/party/uuid/${uuid}/accounts?_format=json`;
    const options = {
      errorEvent: 'load_accounts',
      endpointLabel: '{this.getServerURL(true)}/api/v2.0/party/uuid/{uuid}/accounts?_format=json',
    };
    return rejectBareRefusal(this.api.getData(this.api.appServer + path, options));
  }

  /** Starts to link a line, which receives a one-time code, or a home account. */
  sendOTPForAccountLinking(
    body: object,
    kind: 'home' | 'mobile' = 'mobile',
  ): Promise<IdentityResponse<SessionTokens> | undefined> {
    const url = `${this.api.identityServer}/users/me/accounts/${kind}`;
    return this.api.postData(url, body, { errorEvent: 'accounts_link_send_OTP', endpointLabel: url });
  }

  validateOTPMobileAccount(body: object): Promise<IdentityResponse<SessionTokens> | undefined> {
    const url = this.api.identityServer + '/users/me/accounts/mobile';
    return this.api.putData(url, body, { errorEvent: 'account_link_validate_OTP', endpointLabel: url });
  }

  /** Loads the form of the page that links accounts. It depends on the country and the user. */
  getAddServiceTemplateData(uuid: string): Promise<AddServiceTemplate | undefined> {
    const url = this.api.appServer + address`/api/secondary-account-link/configuration/uuid/${uuid}`;
    return this.api.getData(url, {
      errorEvent: 'get-add-service-template',
      endpointLabel: '{baseUrl}/api/secondary-account-link/configuration/uuid/{userUUID}',
    });
  }

  /** Removes an account from the user's list. Lines, too, are identified by their billing account. */
  async deleteAccountData(account: UserAccount): Promise<IdentityResponse<SessionTokens> | undefined> {
    const { billingAccountId, sourceSystemId } = account;
    const url = this.api.identityServer + address`/users/me/accounts/billingaccounts/${idToRemove(billingAccountId)}`;
    return this.api.deleteData(url, {
      body: { sourceSystemId, country: this.settings.countryCode },
      errorEvent: 'delete_service',
      endpointLabel: '{IDENTITY_SERVER_URL}/users/me/accounts/{idType}/{id}',
    });
  }

  /**
   * Asks which line a device on the operator's network uses. The answer's `data` is a JSON text, which contains the
   * number of the line as `msisdn`.
   */
  createMSISDNNativeCall(): Promise<NativeHttpResponse> {
    const url = this.settings.diagnosticsServerUrl + '/v1/norvo/diagnostics/subscribers';
    return this.nativeHttp.post(url, {}, { 'Content-Type': 'application/json' });
  }
}
