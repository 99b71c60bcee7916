import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { DeviceSettings } from '@platform/device-settings';
import { SETTINGS } from '../settings';
import { AlertsService } from '../ui/alerts.service';
import { NavigatorService } from '../ui/navigator.service';
import { handOverAfterSignIn } from './after-sign-in';

const text = (name: string) => `BIOMETRICS.BIOMETRICS_SERVICE.${name}`;

/** Asks users to set up biometrics, and opens the device's settings for that. */
@Injectable({ providedIn: 'root' })
export class BiometricSettingsService {
  private readonly alerts = inject(AlertsService);
  private readonly device = inject(DeviceSettings);
  private readonly navigator = inject(NavigatorService);
  private readonly settings = inject(SETTINGS);
  private readonly translate = inject(TranslateService);

  private popup?: Promise<HTMLIonAlertElement | undefined>;

  /**
   * Closes the popup that asks the user to set up biometrics, and opens it again if it is still needed. This keeps a
   * second popup from opening when the user returns from the device's settings.
   */
  renewPopup(isNeeded: boolean, redirectUrl?: string): Promise<HTMLIonAlertElement | undefined> {
    this.popup = this.replacePopup(this.popup, isNeeded, redirectUrl);
    return this.popup;
  }

  private async replacePopup(
    last: typeof this.popup,
    isNeeded: boolean,
    redirectUrl?: string,
  ): Promise<HTMLIonAlertElement | undefined> {
    await (await last)?.dismiss();
    return isNeeded ? this.showConfirmationPopup(redirectUrl) : undefined;
  }

  /**
   * Asks the user to set up biometrics. If they skip that, the page `redirectUrl` opens. Without `redirectUrl` the open
   * page stays.
   */
  showConfirmationPopup(redirectUrl?: string): Promise<HTMLIonAlertElement> {
    const skip = () => {
      if (redirectUrl) void this.navigator.forward(redirectUrl, handOverAfterSignIn(redirectUrl), { replaceUrl: true });
    };
    return this.alerts.presentCustomAlert(
      this.translate.instant(text('ALERT_TITLE')),
      this.translate.instant(text('ALERT_SUBTITLE')),
      [
        { text: 'Saltar', role: 'cancel', handler: skip },
        { text: 'Configurar  ', handler: () => void this.openNativeSetting() },
      ],
    );
  }

  /** Explains that the user was signed out because the device no longer has biometrics that unlock the app. */
  async explainSignOut(): Promise<void> {
    await this.alerts.presentCustomAlert(
      'Cerramos tu sesión',
      'Tu teléfono ya no tiene una huella o un rostro registrado para confirmar que eres tú. ' +
        'Regístralo en los Ajustes de tu teléfono para que tu sesión siga abierta.',
      [
        { text: 'Entendido', role: 'cancel' },
        { text: 'Configurar', handler: () => void this.openNativeSetting() },
      ],
    );
  }

  async openNativeSetting(): Promise<void> {
    const isOpen = await this.device.open(this.settings.platformBuild === 'ios' ? 'touch' : 'security');
    if (!isOpen) await this.alerts.showToast(this.translate.instant(text('ALERT_SUBTITLE')), 5000);
  }
}
