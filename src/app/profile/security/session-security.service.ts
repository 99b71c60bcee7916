import { Injectable, inject } from '@angular/core';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { requireNotRefused } from '@core/api/verdict';
import type { IdentityResponse } from '@core/records/identity';
import { SETTINGS } from '@core/settings';
import { EncryptionService } from '@core/storage/encryption.service';
import { accessToken, currentUser } from '@core/storage/stored-keys';

/**
 * Changes the password and ends sessions in the identity back end, which requires the access token in the body of these
 * requests.
 */
@Injectable({ providedIn: 'root' })
export class SessionSecurityService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly encryption = inject(EncryptionService);

  /**
   * Changes the password. Rejects if the old password is wrong or the new one isn't accepted. Returns undefined if the
   * session has ended meanwhile.
   */
  async changePassword(oldPassword: string, newPassword: string): Promise<IdentityResponse | undefined> {
    const body = {
      newPassword,
      oldPassword,
      username: currentUser.get(),
      cognitoAccessToken: await this.accessToken(),
      country: this.country,
    };
    const path = '/users/me/change-password';
    const answer = await this.api.postData<IdentityResponse>(this.api.identityServer + path, body, {
      errorEvent: 'change_password',
      endpointLabel: `{IDENTITY_SERVER_URL}${path}`,
      mayBeEmpty: true,
    });
    return requireNotRefused(answer);
  }

  /** Ends all sessions of the user: none can be renewed any more, but each continues until its token expires. */
  async endAllSessions(): Promise<IdentityResponse | undefined> {
    const url = `${this.api.identityServer}/users/me/auth/logout`;
    const answer = await this.api.deleteData<IdentityResponse>(url, {
      body: { cognitoAccessToken: await this.accessToken() },
      errorEvent: 'global-logout',
      endpointLabel: url,
      mayBeEmpty: true,
    });
    return requireNotRefused(answer);
  }

  private accessToken(): Promise<string> {
    return this.encryption.decrypt(accessToken.get());
  }
}
