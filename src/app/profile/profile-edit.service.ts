import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { UserInfoService } from '@core/session/user-info.service';
import { profileHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';

/**
 * Helps the pages that change the user's data: sends the change, reports it to analytics, and returns to the profile.
 */
@Injectable({ providedIn: 'root' })
export class ProfileEditService {
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly router = inject(Router);
  private readonly tracking = inject(TrackingService);
  private readonly users = inject(UserInfoService);

  /**
   * Sends a change of the user's data by calling `work`. If the user leaves the page before the back end answers, loads
   * the data again and returns undefined, so that the page does nothing more.
   */
  async run<T>(tag: string, work: () => Promise<T | undefined>): Promise<T | undefined> {
    const page = this.router.url;
    const isLeft = () => page !== this.router.url;
    try {
      const answer = await this.loading.during(tag, work);
      if (!isLeft()) return answer;
    } catch (failure) {
      if (!isLeft()) throw failure;
    }
    await this.users.fetchUserInfo();
    return undefined;
  }

  /** Returns to the profile after a change. `text` is the translation key of the message in the profile's banner. */
  async returnWithSuccess(text: string): Promise<void> {
    this.reportSuccess();
    await this.returnToProfile('success', text);
  }

  async returnWithError(text: string): Promise<void> {
    await this.returnToProfile('error', text);
  }

  reportSuccess(): void {
    const fields = this.tracking.getSegmentObjectForProfile();
    this.tracking.segmentTrack('Profile Update Succeeded', fields, 'user');
  }

  reportFailure(failure: unknown): void {
    const fields = { ...getErrorSegmentObject(failure), journey: 'user profile' };
    this.tracking.segmentTrack('Profile Update Failed', fields);
  }

  async returnToProfile(type?: 'success' | 'error', text = ''): Promise<void> {
    const handOver = type && profileHandOver.of({ alert: { type, text } });
    await this.navigator.backTo(`/${RouteNames.profile}`, handOver);
  }
}
