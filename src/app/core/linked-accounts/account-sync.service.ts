import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { TrackingService } from '../analytics/tracking.service';
import { KeldaApiService } from '../api/kelda-api.service';
import { requireNotRefused } from '../api/verdict';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import { AccountLinkingService } from '../session/account-linking.service';
import { DeviceIdentityService } from '../state/device-identity.service';
import { SETTINGS } from '../settings';

/** Makes the identity back end look up the user's accounts again, for example after a change of plan. */
@Injectable({ providedIn: 'root' })
export class AccountSyncService {
  private readonly api = inject(KeldaApiService);
  private readonly device = inject(DeviceIdentityService);
  private readonly linking = inject(AccountLinkingService);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);

  /** Returns whether the back end has looked up the accounts again. Undefined if the session has ended meanwhile. */
  async syncAccounts(): Promise<boolean | undefined> {
    this.tracking.segmentTrack('Account Sync Selected', { journey: 'Account Sync' });
    const url = this.api.identityServer + '/users/me/accounts';
    const body = { country: this.settings.countryCode.toLowerCase(), trace: this.device.getTraceObject(url) };
    try {
      const options = { errorEvent: 'sync_accounts' };
      const answer = requireNotRefused(await this.api.patchData<IdentityResponse<SessionTokens>>(url, body, options));
      if (!answer) return undefined;
      await this.linking.handleSyncAPISuccess(answer);
      return true;
    } catch (failure) {
      this.linking.handleSyncAPIFailure(failure as HttpErrorResponse);
      return false;
    }
  }
}
