import { Injectable, Injector, effect, inject } from '@angular/core';
import { Router } from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { DeviceShell } from '@platform/device-shell';
import { FileStore } from '@platform/file-store';
import { TrackingPermission } from '@platform/tracking-permission';
import { TrackingService } from '@core/analytics/tracking.service';
import { NetworkConsentService } from '@core/network/network-consent.service';
import { NetworkTestsService } from '@core/network/network-tests.service';
import { SignInPages, decodedPath } from '@core/names/routes';
import { SessionState } from '@core/state/session-state';
import { idToken } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { AppCheckService } from './app-check.service';
import { DeviceNoticesService } from './device-notices.service';
import { convertTypedDigits } from './plain-digits';
import type { PlatformStart, StartFacts } from './platform-start';

/** Colour of the maintenance page, for the status bar above it. */
const MAINTENANCE_COLOUR = '#1b2f5b';

/** Priorities with which a handler of Android's back button runs before or after all others. */
const FIRST = 200;
const LAST = -1;

@Injectable({ providedIn: 'root' })
export class DeviceStart implements PlatformStart {
  private readonly appCheck = inject(AppCheckService);
  private readonly files = inject(FileStore);
  private readonly injector = inject(Injector);
  private readonly layout = inject(LayoutService);
  private readonly loading = inject(LoadingService);
  private readonly networkConsent = inject(NetworkConsentService);
  private readonly networkTests = inject(NetworkTestsService);
  private readonly notices = inject(DeviceNoticesService);
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly session = inject(SessionState);
  private readonly shell = inject(DeviceShell);
  private readonly trackingPermission = inject(TrackingPermission);
  private readonly tracking = inject(TrackingService);

  async begin(facts: StartFacts): Promise<void> {
    convertTypedDigits();
    if (this.layout.isIOS()) {
      void this.trackingPermission.request().catch((failure) => console.warn('The tracking question failed', failure));
      effect(() => this.appCheck.maintenance() !== undefined && this.shell.separateStatusBar(MAINTENANCE_COLOUR), {
        injector: this.injector,
      });
    }
    this.platform.backButton.subscribeWithPriority(FIRST, (next) => {
      if (this.appCheck.maintenance() !== undefined) this.shell.exitApp();
      // Ignore the back button while the loading overlay is shown, because the app is paying or changing something.
      else if (!this.loading.isLoading()) next();
    });
    // The page with the sign-in methods has no page to go back to, so the app closes.
    this.platform.backButton.subscribeWithPriority(LAST, () => {
      if (decodedPath(this.router.url) === SignInPages.methods) this.shell.exitApp();
    });
    this.platform.resume.subscribe(() => void this.callNetworkPrivacyAPI());
    this.session.onEnd(() => this.forgetOpenedFiles());
    // If nobody is signed in, delete the files that the last user opened, because the app may have been closed before
    // the sign-out had deleted them.
    if (!idToken.get()) this.forgetOpenedFiles();
    const configuration = await facts.configuration;
    if (configuration && !configuration.maintenance?.enable) await this.notices.show(configuration);
  }

  /** Deletes the files that the user has opened from the app, mostly invoices. */
  private forgetOpenedFiles(): void {
    this.files.forgetOpened().catch((failure) => console.warn('Opened files stay on the device', failure));
  }

  /**
   * Turns the measurement of the mobile network on or off, as the user has chosen. They may have changed their choice
   * on another device. Only Colombia asks for this consent.
   */
  private async callNetworkPrivacyAPI(): Promise<void> {
    if (!idToken.get() || !this.networkTests.isShowPrivacyOrNetworkCard()) return;
    const onRecord = await this.networkConsent.loadStoredConsent();
    if (!onRecord) return;
    const fields = { personal_info_aknowledgment: onRecord.isAccepted };
    this.tracking.segmentTrack('Quality Measure Privacy Data', fields);
    await this.networkConsent.applyConsent(onRecord.isAccepted === true);
  }
}
