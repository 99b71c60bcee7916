import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BiometricPrompt } from '@platform/biometric-prompt';
import { TrackingService } from '../analytics/tracking.service';
import { isFromBiometrics } from '../storage/stored-keys';
import { ModalsService } from '../ui/modals.service';

/** Shows the device's biometric prompt with the app's texts. The caller handles a refusal. */
@Injectable({ providedIn: 'root' })
export class BiometricsService {
  private readonly modals = inject(ModalsService);
  private readonly prompt = inject(BiometricPrompt);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  /**
   * Returns the device's kind of biometrics: "notSetUp" if the user hasn't set them up, undefined if the device has
   * none.
   */
  isAvailable(): ReturnType<BiometricPrompt['kind']> {
    return this.prompt.kind();
  }

  /** Resolves when the user has confirmed who they are. Otherwise rejects with a `BiometricError`. */
  async showBiometric(): Promise<void> {
    const text = (name: string): string => this.translate.instant(`BIOMETRICS.BIOMETRICS_SERVICE.${name}`);
    try {
      await this.prompt.confirm({
        title: text('SHOW_TITLE'),
        description: text('SHOW_DESCRIPTION'),
        fallbackButton: text('SHOW_FALLBACK_BUTTON'),
        cancelButton: text('SHOW_CANCEL_BUTTON'),
      });
    } finally {
      // Record that a prompt was shown, because it may have sent the app to the background, and the return from there
      // must not open another prompt.
      isFromBiometrics.set('true');
    }
  }

  /** Covers the app with a blurred background until `work` has ended. */
  async behindBluredBackground<T>(work: () => Promise<T>): Promise<T> {
    const { BluredBackgroudComponent } = await import('../ui/blured-background.component');
    const journey = { journey: 'Registration' };
    this.tracking.segmentTrackWithAccountDetails('Biometrics Login Loaded', journey);
    this.tracking.segmentTrackWithAccountDetails('Biometrics Recognition Loaded', journey);
    const cover = await this.modals.open({
      component: BluredBackgroudComponent,
      animated: false,
      backdropDismiss: false,
    });
    try {
      return await work();
    } finally {
      await cover.dismiss();
    }
  }
}
