import { Injectable, inject } from '@angular/core';
import { KeldaApiService, answerOf } from '@core/api/kelda-api.service';
import { accepted } from '@core/api/verdict';
import type { IdentityResponse } from '@core/records/identity';
import { SETTINGS } from '@core/settings';
import { EncryptionService } from '@core/storage/encryption.service';
import { accessToken, currentUser } from '@core/storage/stored-keys';

/** What the identity back end changes of the user's sessions. It wants their access token in the body, too. */
@Injectable({ providedIn: 'root' })
export class SessionSecurityService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly encryption = inject(EncryptionService);

  /** Rejects when the old password is wrong or the new one isn't taken; nothing when the session ended meanwhile. */
  async changePassword(oldPassword: string, newPassword: string): Promise<IdentityResponse | undefined> {
    const body = {
      newPassword,
      oldPassword,
      username: currentUser.get(),
      cognitoAccessToken: await this.accessToken(),
      country: this.country,
    };
    const path = '/users/me/change-password';
    const request = this.api.postData<IdentityResponse>(this.api.getCognitoServerURL() + path, body, {
      errorEvent: 'change_password',
      endpointLabel: `{IDENTITY_SERVER_URL}${path}`,
      mayBeEmpty: true,
    });
    return accepted(await answerOf(request));
  }

  /** No session of the user is renewed any more; each goes on until its token ends. */
  async endAllSessions(): Promise<IdentityResponse | undefined> {
    const url = `${this.api.getCognitoServerURL()}/users/me/auth/logout`;
    const request = this.api.deleteData<IdentityResponse>(url, {
      body: { cognitoAccessToken: await this.accessToken() },
      errorEvent: 'global-logout',
      endpointLabel: url,
      mayBeEmpty: true,
    });
    return accepted(await answerOf(request));
  }

  private accessToken(): Promise<string> {
    return this.encryption.decrypt(accessToken.get());
  }
}
