/*
 * Shows one switch for the biometric lock, with a title and description that fit the biometrics
 * found on the device. Each entry and each return of the app to the foreground runs
 * checkBiometrics, which picks the texts and passes on whether biometrics still have to be set up.
 * Turning the switch on repeats that check and then needs a successful biometric prompt before the
 * lock is switched. Turning it off takes effect at once, without a prompt.
 */
import { Component, computed, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { BiometricSettingsService } from '@core/session/biometric-settings.service';
import { BiometricsService } from '@core/session/biometrics.service';
import { switchLock } from '@core/session/lock-switch';
import { isBiometricsEnabled } from '@core/storage/stored-keys';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import type { BiometricKind } from '@platform/biometric-prompt';
import { SwitchComponent } from './switch.component';

const journey = { journey: 'User Profile' };
/**
 * The Record type makes the compiler demand texts for each kind. The 'biometric' entry also serves
 * when the check fails or finds nothing set up.
 */
const texts: Record<BiometricKind, { title: string; description: string }> = {
  face: {
    title: 'Reconocimiento facial',
    description: 'Utiliza reconocimiento facial para ingresar en Norvo',
  },
  finger: { title: 'Huella dactilar', description: 'Utiliza tu huella dactilar para ingresar en Norvo' },
  biometric: {
    title: 'Opciones',
    description: 'Utiliza datos biométricos (iris, voz u otros) para ingresar en Norvo',
  },
};

/** Page that turns the biometric lock of this device on or off. */
@Component({
  selector: 'kelda-biometrics-security',
  imports: [PageFrameComponent, SwitchComponent, TranslatePipe],
  template: `
    <kelda-page-frame [title]="look().title">
      <h2>{{ 'BIOMETRICS.CONFIGURATION_TITLE' | translate }}</h2>
      <kelda-switch
        inputId="biometricsToggle"
        [isOn]="biometricStatus()"
        [isBusy]="isAsking()"
        (toggled)="toggleActivation($event)"
      >
        {{ 'BIOMETRICS.CONFIGURATION_TOGGLE' | translate }}
      </kelda-switch>
      <p class="muted">{{ look().description }}</p>
    </kelda-page-frame>
  `,
})
export class BiometricsSecurityComponent implements ViewWillEnter, ViewWillLeave {
  private readonly biometrics = inject(BiometricsService);
  private readonly deviceSettings = inject(BiometricSettingsService);
  private readonly platform = inject(Platform);
  private readonly tracking = inject(TrackingService);

  /**
   * Starts with the general kind, so that the page has a title and description before the first
   * check has finished.
   */
  private readonly kind = signal<BiometricKind>('biometric');
  protected readonly look = computed(() => texts[this.kind()]);
  /** Stored setting of the biometric lock. It applies even if the device no longer has biometrics. */
  protected readonly biometricStatus = signal(isBiometricsEnabled.get() === 'true');
  /**
   * True from the moment the user turns the lock on until the check and the prompt have ended. The
   * switch shows it as busy.
   */
  protected readonly isAsking = signal(false);
  /**
   * Undefined until the first entry. After the user leaves, it stays here as a closed
   * subscription, which tells a check that is still running that the page is gone.
   */
  private resumed?: Subscription;

  ionViewWillEnter(): void {
    // Check the device's biometrics again when the user returns from its settings.
    this.resumed = this.platform.resume.subscribe(() => void this.checkBiometrics());
    // Runs after the subscription is renewed. In the other order, a second visit would still hold
    // the closed subscription of the first one, and checkBiometrics could stop early.
    void this.checkBiometrics();
  }

  ionViewWillLeave(): void {
    // Unsubscribe before the call below: a check that finishes later then sees the closed
    // subscription and does not renew the popup over another page.
    this.resumed?.unsubscribe();
    void this.deviceSettings.renewPopup(false);
  }

  protected async toggleActivation(isOn: boolean): Promise<void> {
    // Show the wanted position at once. If the user does not confirm, the signal goes from true
    // back to false and so moves the switch back. Without this step it would stay false, and the
    // switch would receive no new value.
    this.biometricStatus.set(isOn);
    if (!isOn) {
      switchLock(false);
      this.track('Biometrics Recognition Deactivate Attempted');
      this.track('Biometrics Recognition Deativate Succeeded');
      return;
    }
    this.isAsking.set(true);
    const isConfirmed = await this.isConfirmed();
    // The lock changes only after a confirmed prompt. A refused or failed one leaves the stored
    // setting as it was.
    if (isConfirmed) switchLock(true);
    this.biometricStatus.set(isConfirmed);
    this.isAsking.set(false);
  }

  /**
   * Returns true only if the device has biometrics that are set up and the user passes the prompt.
   * Each other outcome gives false and never an exception from the prompt, so toggleActivation can
   * set the switch directly from the result.
   */
  private async isConfirmed(): Promise<boolean> {
    const found = await this.checkBiometrics();
    if (!found) return false;
    // The attempt is counted even if the biometrics are not set up yet, but not if the check found
    // none or failed.
    this.track('Biometrics Recognition Activate Attempted');
    if (found === 'notSetUp') return false;
    try {
      // A rejected promise means that the user was not confirmed, whatever the reason, so the
      // catch block does not look at the error.
      await this.biometrics.showBiometric();
    } catch {
      this.track('Biometrics Recognition Activate Failed');
      return false;
    }
    this.track('Biometrics Recognition Activate Succeeded');
    return true;
  }

  /** Checks which biometrics the device has. If none are set up, asks the user to do that in the device's settings. */
  private async checkBiometrics(): ReturnType<BiometricsService['isAvailable']> {
    // A failed check gives undefined, which isConfirmed treats as a reason to stop.
    const found = await this.biometrics.isAvailable().catch(() => undefined);
    // The texts have no entry for 'notSetUp', so it falls back to the general kind, as undefined
    // does. 'face' and 'finger' are kept as they are.
    this.kind.set(!found || found === 'notSetUp' ? 'biometric' : found);
    // The user left the page during the check. Returning undefined also makes isConfirmed give up,
    // so no prompt appears on another page.
    if (this.resumed?.closed) return undefined;
    await this.deviceSettings.renewPopup(found === 'notSetUp');
    return found;
  }

  private track(event: string): void {
    this.tracking.segmentTrackWithAccountDetails(event, journey);
  }
}
