import { Injectable, inject } from '@angular/core';
import { LocationPermission } from '@platform/device-info';
import { NetworkTests, type SpeedTestProgress } from '@platform/network-tests';
import type { Observable } from 'rxjs';
import { TrackingService } from '../analytics/tracking.service';
import { countryRules } from '../names/countries';
import { SETTINGS } from '../settings';

/** Measures the mobile network in device builds, if the user has consented. */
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

  /** Turns the network tests in the background on or off, without an analytics event. */
  restoreBackgroundTests(enabled: boolean): void {
    if (this.canMeasure()) this.tests.setBackgroundTests(enabled);
  }

  /** Sets the subscriber whose network is measured. */
  setUserID(id: string): void {
    if (this.canMeasure()) this.tests.setSubscriber(id);
  }

  /** Reports to analytics how the user has answered the system's question for access to the location. */
  async getLocationAuthorization(): Promise<void> {
    const permission = await this.permission();
    if (!permission) return;
    const fields = { granted_permission: permission };
    this.tracking.segmentTrack('Quality Measure Location Request Response', fields);
  }

  private async setBackgroundTests(enabled: boolean): Promise<void> {
    if (!this.canMeasure()) return;
    this.tests.setBackgroundTests(enabled);
    const permission = await this.permission();
    if (!permission) return;
    this.tracking.segmentTrack('Quality Measure Background Test', { enable: enabled, granted_permission: permission });
  }

  /**
   * Returns the status of the location permission. Undefined if the device doesn't report it. Callers then send no
   * analytics event.
   */
  private permission(): Promise<string | undefined> {
    return this.location.status().catch(() => undefined);
  }

  startTest(): Observable<SpeedTestProgress> | undefined {
    return this.canMeasure() ? this.tests.startTest() : undefined;
  }

  /** Returns a text that explains why the app can't measure the speed on this device. Undefined if it can. */
  unavailableReason(): string | undefined {
    if (this.canMeasure()) return undefined;
    return this.settings.isBrowserBuild === 'true'
      ? 'Aquí no se puede medir la velocidad. Hazlo en Colombia, con la app instalada en tu celular.'
      : 'En este dispositivo no se puede medir la velocidad.';
  }

  /**
   * Tells whether this device can measure the mobile network: only in Colombia, and only with the plugin for speed
   * tests.
   */
  canMeasure(): boolean {
    return this.tests.available && this.settings.isBrowserBuild !== 'true' && this.isShowPrivacyOrNetworkCard();
  }
}
