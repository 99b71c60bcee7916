import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { DeviceShell } from '@platform/device-shell';
import { TrackingService } from '@core/analytics/tracking.service';
import { NetworkConsentService } from '@core/network/network-consent.service';
import { NetworkTestsService } from '@core/network/network-tests.service';
import { idToken } from '@core/storage/stored-keys';
import { AppCheckService } from './app-check.service';
import { DeviceNoticesService } from './device-notices.service';
import type { PlatformStart, StartFacts } from './platform-start';

/** Above every other use of the back button. */
const FIRST = 200;

@Injectable({ providedIn: 'root' })
export class DeviceStart implements PlatformStart {
  private readonly appCheck = inject(AppCheckService);
  private readonly networkConsent = inject(NetworkConsentService);
  private readonly networkTests = inject(NetworkTestsService);
  private readonly notices = inject(DeviceNoticesService);
  private readonly platform = inject(Platform);
  private readonly shell = inject(DeviceShell);
  private readonly tracking = inject(TrackingService);

  async begin({ configuration }: StartFacts): Promise<void> {
    this.shell.useLightStatusBar();
    this.shell.hideSplash();
    this.platform.backButton.subscribeWithPriority(FIRST, (next) => {
      if (this.appCheck.maintenance() === undefined) next();
      else this.shell.exitApp();
    });
    this.platform.resume.subscribe(() => void this.callNetworkPrivacyAPI());
    if (configuration && !configuration.maintenance?.enable) await this.notices.show(configuration);
  }

  /** Colombian users say whether their device measures the mobile network; they may have changed it elsewhere. */
  private async callNetworkPrivacyAPI(): Promise<void> {
    if (!idToken.get() || !this.networkTests.isShowPrivacyOrNetworkCard()) return;
    const onRecord = await this.networkConsent.privacyOnRecord('app-1');
    if (!onRecord) return;
    const fields = [{ field: 'personal_info_aknowledgment', value: onRecord.isAccepted }];
    this.tracking.segmentTrack('Quality Measure Privacy Data', fields);
    await this.networkConsent.follow(onRecord.isAccepted === true);
  }
}
