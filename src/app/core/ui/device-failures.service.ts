import { Injectable, inject } from '@angular/core';
import { DeviceSettings } from '@platform/device-settings';
import { PermissionRefused } from '@platform/pickers';
import { AlertsService } from './alerts.service';

/** What customers are told when their device doesn't do what they asked of it. */
@Injectable({ providedIn: 'root' })
export class DeviceFailuresService {
  private readonly alerts = inject(AlertsService);
  private readonly settings = inject(DeviceSettings);

  /** A refused permission is given in the device's settings; of all else the text tells. */
  async tell(failure: unknown, permission: 'contact' | 'barcode', text: string): Promise<void> {
    if (!(failure instanceof PermissionRefused)) return this.alerts.showToast(text);
    if (!(await this.alerts.alertSetting(permission))) return;
    const isOpen = await this.settings.open('application_details');
    if (!isOpen) await this.alerts.showToast('Abre la configuración de tu dispositivo y busca ahí esta aplicación.');
  }
}
