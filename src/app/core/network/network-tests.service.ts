import { Injectable, inject } from '@angular/core';
import { LocationPermission } from '@platform/device-info';
import { NetworkTests, type SpeedTestNews } from '@platform/network-tests';
import type { Observable } from 'rxjs';
import { TrackingService } from '../analytics/tracking.service';
import { countryRules } from '../names/countries';
import { SETTINGS } from '../settings';

/** The measurement of the mobile network, which devices do with their users' consent. */
@Injectable({ providedIn: 'root' })
export class NetworkTestsService {
  private readonly settings = inject(SETTINGS);
  private readonly tests = inject(NetworkTests);
  private readonly location = inject(LocationPermission);
  private readonly tracking = inject(TrackingService);

  isShowPrivacyOrNetworkCard(): boolean {
    return countryRules[this.settings.countryCode].features.includes('networkMeasurement');
  }

  setNetworkBackgroundTestEnabled(): Promise<void> {
    return this.setBackgroundTests(true);
  }

  setNetworkBackgroundTestDisabled(): Promise<void> {
    return this.setBackgroundTests(false);
  }

  /** Brings the device in line with the consent on record, which may have changed unseen. */
  keepBackgroundTests(enabled: boolean): void {
    if (this.measures()) this.tests.setBackgroundTests(enabled);
  }

  /** The subscriber whose network is measured. */
  setUserID(id: string): void {
    if (this.measures()) this.tests.setSubscriber(id);
  }

  /** Reports how the user answered the request for the location. */
  async getLocationAuthorization(): Promise<void> {
    const permission = await this.permission();
    if (!permission) return;
    const fields = { granted_permission: permission };
    this.tracking.segmentTrack('Quality Measure Location Request Response', fields);
  }

  private async setBackgroundTests(enabled: boolean): Promise<void> {
    if (!this.measures()) return;
    this.tests.setBackgroundTests(enabled);
    const permission = await this.permission();
    if (!permission) return;
    this.tracking.segmentTrack('Quality Measure Background Test', { enable: enabled, granted_permission: permission });
  }

  /** Nothing when the device doesn't tell; then there is nothing to report either. */
  private permission(): Promise<string | undefined> {
    return this.location.status().catch(() => undefined);
  }

  /** Nothing where no test can run. */
  startTest(): Observable<SpeedTestNews> | undefined {
    return this.measures() ? this.tests.startTest() : undefined;
  }

  /** Why no speed is measured here; nothing where it is. */
  obstacle(): string | undefined {
    if (this.measures()) return undefined;
    return this.settings.isBrowserBuild === 'true'
      ? 'Aquí no se puede medir la velocidad. Hazlo en Colombia, con la app instalada en tu celular.'
      : 'En este dispositivo no se puede medir la velocidad.';
  }

  /** Colombian devices do, if they have the kit for it. */
  measures(): boolean {
    return this.tests.available && this.settings.isBrowserBuild !== 'true' && this.isShowPrivacyOrNetworkCard();
  }
}
