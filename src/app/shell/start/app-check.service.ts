import { Injectable, computed, effect, inject, signal, untracked } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { NetworkInfo } from '@platform/device-info';
import { SurveyService } from '@core/analytics/survey.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { DataEventsService } from '@core/events/data-events.service';
import type { AppConfiguration } from '@core/records/app-configuration';
import { SETTINGS } from '@core/settings';
import { isSiteUnderMaintenance, showAppReview, underMaintenanceText, zendeskHelp } from '@core/storage/stored-keys';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { LoadingService } from '@core/ui/loading.service';
import { isSupportedBrowser } from '@platform/browser-support';

/**
 * Statuses of failed requests after which the app counts as offline: 0 means that there is no connection, 504 that a
 * gateway got no answer.
 */
const unreachable: readonly unknown[] = [0, 504];

/** Asks the back end whether the app can be used now, at start and whenever the app returns to the foreground. */
@Injectable({ providedIn: 'root' })
export class AppCheckService {
  private readonly api = inject(ConfigurationApiService);
  private readonly configuration = inject(AppConfigurationService);
  private readonly loading = inject(LoadingService);
  private readonly network = inject(NetworkInfo);
  private readonly onWeb = inject(SETTINGS).isBrowserBuild === 'true';
  private readonly survey = inject(SurveyService);
  private readonly tracking = inject(TrackingService);

  readonly isOffline = signal(false);
  /** Text about the maintenance of the back end. Undefined if there is no maintenance. */
  readonly maintenance = computed(() => {
    const maintenance = this.configuration.configApiData()?.maintenance;
    return maintenance?.enable ? (maintenance.message ?? '') : undefined;
  });

  private readonly isSupported = !this.onWeb || isSupportedBrowser(navigator.userAgent);
  /** Reason why the app can't be used now. Undefined if it can be used. */
  readonly outage = computed(() => {
    if (!this.isSupported) return 'browser';
    if (this.isOffline()) return 'offline';
    return this.maintenance() === undefined ? undefined : 'maintenance';
  });

  constructor() {
    inject(DataEventsService).setDataEvent('disable_header', !this.isSupported);
    if (!this.isSupported) {
      const text: string = inject(TranslateService).instant('MAINTENANCE_MESSAGE.INVALIDBRWSERTEXT1');
      this.trackMessage('Browser not supported', text);
    }
    effect(() => this.loading.setHidden(this.outage() !== undefined));
    effect(() => {
      const message = this.maintenance();
      untracked(() => this.rememberMaintenance(message));
    });
    this.network.changes.subscribe(() => {
      if (this.isOffline() && this.network.isOnline()) void this.check();
    });
  }

  /** Loads the configuration of the app. Returns undefined if the request fails. */
  async check(): Promise<AppConfiguration | undefined> {
    try {
      const answer = await this.api.checkAppUpdateVersion();
      this.isOffline.set(false);
      if (answer?.help) zendeskHelp.set(answer.help);
      if (answer) showAppReview.set(answer.app_review?.enable ? 'true' : 'false');
      return answer;
    } catch (failure) {
      if (!unreachable.includes((failure as { status?: unknown } | undefined)?.status)) return undefined;
      this.isOffline.set(true);
      this.tracking.segmentTrack('No Connection Login Notified', {}, 'nobody');
      return undefined;
    }
  }

  private rememberMaintenance(message: string | undefined): void {
    isSiteUnderMaintenance.set(message === undefined ? 'false' : 'true');
    underMaintenanceText.set(message);
    this.survey.updateMedaliaMaintainanceMode();
    if (message === undefined) return;
    this.trackMessage('Maintenance mode is enabled', message);
  }

  private trackMessage(cause: string, message: string): void {
    const fields = { error_event: cause, message, event_type: 'info' };
    this.tracking.segmentTrackWithAccountDetails('Message Displayed', fields);
  }
}
