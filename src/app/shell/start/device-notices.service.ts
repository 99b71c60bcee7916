import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { AppStoreService } from '@core/browser/app-store.service';
import type { AppConfiguration, VersionRules } from '@core/records/app-configuration';
import { SETTINGS } from '@core/settings';
import { lastUpdate, skipUpdate } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { digitsOf, updateNotice } from './update-notices';

/**
 * Informs users of device builds about a newer version in the app store, and about newer remote components. The web
 * build is always up to date.
 */
@Injectable({ providedIn: 'root' })
export class DeviceNoticesService {
  private readonly alerts = inject(AlertsService);
  private readonly settings = inject(SETTINGS);
  private readonly store = inject(AppStoreService);
  private readonly translate = inject(TranslateService);

  async show(configuration: AppConfiguration): Promise<void> {
    await this.showUpdate(this.store.rulesOf(configuration));
    await this.showNewComponents(configuration.wc_refresh);
  }

  private async showUpdate(rules: VersionRules | null | undefined): Promise<void> {
    const notice = updateNotice(rules, this.settings.appVersion, skipUpdate.get());
    if (!rules || !notice) return;
    skipUpdate.remove();
    const openStore = () => void this.store.openPage(rules);
    if (notice === 'mandatory') {
      // The handler of the button returns false, so that the alert about a mandatory update stays open.
      const update = { text: 'ACTUALIZAR', handler: () => (openStore(), false) };
      await this.alerts.presentCustomAlert(
        rules.minimum_title || this.text('MANDATORY_TITLE'),
        rules.minimum_message || this.text('MANDATORY_MESSAGE'),
        [update],
      );
      return;
    }
    const postpone = () => skipUpdate.set(digitsOf(this.settings.appVersion));
    const alert = await this.alerts.presentCustomAlert(
      rules.latest_title || this.text('OPTIONAL_TITLE'),
      rules.latest_message || this.text('OPTIONAL_MESSAGE'),
      [
        { text: 'AHORA NO', handler: postpone },
        { text: 'ACTUALIZAR', handler: openStore },
      ],
    );
    await alert.onDidDismiss();
  }

  private async showNewComponents(refresh: AppConfiguration['wc_refresh']): Promise<void> {
    const known = Number.parseInt(lastUpdate.get() ?? '', 10);
    if (!refresh?.lastUpdate) return;
    lastUpdate.set(String(refresh.lastUpdate));
    const { title, description, cancelLabel, continueLabel } = refresh;
    const isNewer = known < Number.parseInt(String(refresh.lastUpdate), 10);
    // Without a text, leave out the alert: the new components load at the next start.
    if (!isNewer || !(title || description)) return;
    await this.alerts.presentCustomAlert(title ?? '', description ?? '', [
      { text: cancelLabel || 'AHORA NO', role: 'cancel' },
      { text: continueLabel || 'ACTUALIZAR', handler: () => location.reload() },
    ]);
  }

  private text(key: string): string {
    return this.translate.instant(`VERSION_UPDATE.${key}`);
  }
}
