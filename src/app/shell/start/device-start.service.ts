import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { DeviceShell } from '@platform/device-shell';
import { TrackingService } from '@core/analytics/tracking.service';
import { KeldaApiService, answerOf } from '@core/api/kelda-api.service';
import { NetworkTestsService } from '@core/network/network-tests.service';
import { idToken } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { AppCheckService } from './app-check.service';
import { DeviceNoticesService } from './device-notices.service';
import type { PlatformStart, StartFacts } from './platform-start';

/** Above every other use of the back button. */
const FIRST = 200;

interface MeasurementConsent {
  config?: { form?: { terms?: { value?: unknown } } };
}

@Injectable({ providedIn: 'root' })
export class DeviceStart implements PlatformStart {
  private readonly api = inject(KeldaApiService);
  private readonly appCheck = inject(AppCheckService);
  private readonly loading = inject(LoadingService);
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
    const path = '/api/v2.0/app/configuration/network/privacy?_format=json';
    const request = this.api.getData<MeasurementConsent>(this.api.getServerURL(true) + path, {
      endpointLabel: `{serverURL}${path}`,
    });
    const answer = await this.loading.during('app-1', () => answerOf(request).catch(() => undefined));
    if (!answer) return;
    const consent = answer.config?.form?.terms?.value;
    const fields = [{ field: 'personal_info_aknowledgment', value: consent }];
    this.tracking.segmentTrack('Quality Measure Privacy Data', fields);
    if (consent === true) await this.networkTests.setNetworkBackgroundTestEnabled();
    else await this.networkTests.setNetworkBackgroundTestDisabled();
  }
}
