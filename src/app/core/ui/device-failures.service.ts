import { Injectable, inject } from '@angular/core';
import { DeviceSettings } from '@platform/device-settings';
import { PermissionRefused } from '@platform/pickers';
import { AlertsService } from './alerts.service';

/** Shows a message if the device refused or failed to do what the customer requested. */
@Injectable({ providedIn: 'root' })
export class DeviceFailuresService {
  private readonly alerts = inject(AlertsService);
  private readonly settings = inject(DeviceSettings);

  /** Offers to open the device's settings after a refused permission, and shows `text` after any other failure. */
  async showFailure(failure: unknown, permission: 'contact' | 'barcode', text: string): Promise<void> {
    if (!(failure instanceof PermissionRefused)) return this.alerts.showToast(text);
    if (!(await this.alerts.alertSetting(permission))) return;
    const isOpen = await this.settings.open('application_details');
    if (!isOpen) await this.alerts.showToast('Abre la configuración de tu dispositivo y busca ahí esta aplicación.');
  }
}
