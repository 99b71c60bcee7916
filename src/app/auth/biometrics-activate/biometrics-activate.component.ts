import { Component, computed, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { RouteNames } from '@core/names/routes';
import { handOverAfterSignIn } from '@core/session/after-sign-in';
import { BiometricSettingsService } from '@core/session/biometric-settings.service';
import { BiometricsService } from '@core/session/biometrics.service';
import { switchLock } from '@core/session/lock-switch';
import { SETTINGS } from '@core/settings';
import { isForBiometricValidation } from '@core/storage/stored-keys';
import { BackButtonService } from '@core/ui/back-button.service';
import { biometricsHandOver } from '@core/ui/hand-overs';
import { NavigatorService } from '@core/ui/navigator.service';
import { BiometricError, type BiometricKind } from '@platform/biometric-prompt';
import type { Subscription } from 'rxjs';

const looks: Record<BiometricKind, { icon: string; subtitle: string }> = {
  face: { icon: 'assets/imgs/faceid.png', subtitle: 'FACEID' },
  finger: { icon: 'assets/imgs/fingerprint.png', subtitle: 'FINGERPRINT' },
  biometric: { icon: 'assets/imgs/biometric.png', subtitle: 'BIOMETRIC' },
};
const notSetUp = -106;

/** Offers to unlock the app with a fingerprint or the face, right after a sign-in in a device build. */
@Component({
  selector: 'kelda-biometrics-activate',
  templateUrl: './biometrics-activate.component.html',
  styleUrl: './biometrics-activate.component.scss',
  imports: [TranslatePipe],
})
export class BiometricsActivateComponent implements ViewWillEnter, ViewWillLeave {
  private readonly backButton = inject(BackButtonService);
  private readonly biometrics = inject(BiometricsService);
  private readonly browser = inject(BrowserService);
  private readonly deviceSettings = inject(BiometricSettingsService);
  private readonly navigator = inject(NavigatorService);
  private readonly platform = inject(Platform);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);

  private readonly redirectUrl = this.navigator.received(biometricsHandOver)?.redirectUrl ?? `/${RouteNames.dashboard}`;
  private readonly kind = signal<BiometricKind | undefined>(undefined);
  protected readonly look = computed(() => {
    const kind = this.kind();
    return kind && looks[kind];
  });

  /**
   * Listens for the user's return from the device's settings. It is closed when the user leaves this page. If the device
   * only then tells which biometrics it has, the answer is ignored.
   */
  private resumed?: Subscription;
  private isPrompting = false;

  constructor() {
    void this.findKind();
  }

  ionViewWillEnter(): void {
    this.backButton.preventBackNavigationAndroid();
    // Check the biometrics again when the user returns to the app, because they may have set them up in the device's
    // settings.
    this.resumed = this.platform.resume.subscribe(() => void this.checkBiometrics());
  }

  ionViewWillLeave(): void {
    this.backButton.unsubscribeAndroidBackPrevent();
    this.resumed?.unsubscribe();
  }

  protected async activate(): Promise<void> {
    if (this.isPrompting) return;
    this.isPrompting = true;
    try {
      if (!(await this.checkBiometrics())) return;
      this.track('Biometrics Activation Clicked');
      await this.showBiometrics();
    } finally {
      this.isPrompting = false;
    }
  }

  protected async skipBiometricActivation(): Promise<void> {
    this.track('Biometrics Activation Skipped');
    switchLock(false);
    await this.goOn();
  }

  protected goToBiometricTerms(): void {
    void this.browser.openBrowser(this.settings.biometricsTermsUrl, '');
  }

  /**
   * Returns true if the device can ask for a fingerprint or the face. If its biometrics aren't set up, asks the user to
   * do that. If the device has none, opens the next page.
   */
  private async checkBiometrics(): Promise<boolean> {
    const found = await this.findKind();
    if (this.resumed?.closed) return false;
    await this.deviceSettings.renewPopup(found === 'notSetUp', this.redirectUrl);
    if (!found) await this.goOn();
    return found !== undefined && found !== 'notSetUp';
  }

  private async findKind(): ReturnType<BiometricsService['isAvailable']> {
    const found = await this.biometrics.isAvailable();
    if (!found || found === 'notSetUp') {
      this.kind.update((shown) => shown ?? 'biometric');
      return found;
    }
    this.track('Biometrics Activation Loaded');
    this.kind.set(found);
    return found;
  }

  private async showBiometrics(): Promise<void> {
    try {
      await this.biometrics.showBiometric();
    } catch (failure) {
      if (failure instanceof BiometricError && failure.code === notSetUp) await this.deviceSettings.openNativeSetting();
      return;
    }
    if (this.resumed?.closed) return;
    this.track('Biometrics Login Succeeded');
    isForBiometricValidation.set('false');
    switchLock(true);
    await this.goOn();
  }

  private async goOn(): Promise<void> {
    await this.navigator.forward(this.redirectUrl, handOverAfterSignIn(this.redirectUrl), { replaceUrl: true });
  }

  private track(event: string): void {
    this.tracking.segmentTrackWithAccountDetails(event, { journey: 'Registration' });
  }
}
