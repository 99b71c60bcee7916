import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { LocationPermission } from '@platform/device-info';
import { isMobileAccountCheck } from '../accounts/account-rules';
import { TrackingService } from '../analytics/tracking.service';
import { AccountsApiService } from '../api/accounts-api.service';
import { KeldaApiService } from '../api/kelda-api.service';
import { RefusedInAnswer, isDone } from '../api/verdict';
import { listOf } from '../format/values';
import type { MeasurementConfiguration } from '../records/network';
import { DataService } from '../state/data.service';
import { DeviceIdentityService } from '../state/device-identity.service';
import {
  authenticationMethod,
  idToken,
  locationPermissionCancelledTiming,
  previousUserUUID,
  userUUID,
} from '../storage/stored-keys';
import { AlertsService } from '../ui/alerts.service';
import { ReadingService } from '../ui/reading.service';
import { NetworkTestsService } from './network-tests.service';

const PERMISSION = '/api/v2.0/app/user/permission?_format=json';
const PRIVACY = '/api/v2.0/app/configuration/network/privacy?_format=json';
const MEASUREMENT = '/api/v2.0/app/configuration/network/measurement?_format=json';

const DAY = 86_400_000;
/** Days for which the app doesn't ask for access to the location again after the user has refused it. */
const DAYS_BETWEEN_QUESTIONS = 15;

/** Sign-in methods whose use counts as consent to the network measurement. */
const methodsWithConsent = ['he', 'social', 'otp', 'phone'];

interface PermissionAnswer {
  data?: { success?: unknown } | null;
}

/**
 * Manages the user's consent to measure the mobile network, and the permission to read the device's location. Only
 * users in Colombia are asked. The device measures only if the back end has stored the user's consent.
 */
@Injectable({ providedIn: 'root' })
export class NetworkConsentService {
  private readonly accountsApi = inject(AccountsApiService);
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(KeldaApiService);
  private readonly data = inject(DataService);
  private readonly deviceIdentity = inject(DeviceIdentityService);
  private readonly reading = inject(ReadingService);
  private readonly location = inject(LocationPermission);
  private readonly networkTests = inject(NetworkTestsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  private isAsking = false;

  /**
   * Asks the user for access to the location after the accounts have loaded. If the user is new on this device, also
   * prepares the measurement of the mobile network.
   */
  async getLocationPopup(): Promise<void> {
    if (!idToken.get()) return;
    const newUser = isNewUserLoggedIn();
    if (!this.networkTests.canMeasure()) return;
    const asked = this.askForLocation(newUser);
    if (newUser) await Promise.all([this.setMeasuredUser(), this.callNetworkPrivacyAPI()]);
    await asked;
  }

  /** Tells the back end that the user has consented to the network measurement by signing in. Failures are ignored. */
  async userPermissionAPIForNetworkPrivacy(): Promise<void> {
    const body = { permissionType: 'network_measurement', trace: this.deviceIdentity.getTraceObject() };
    const answer = await this.api
      .postData(this.api.appServer + PERMISSION, body, {
        errorEvent: 'network_privacy_acceptance',
        endpointLabel: `{hostName}${PERMISSION}`,
      })
      .catch(() => undefined);
    if (answer) await this.networkTests.setNetworkBackgroundTestEnabled();
  }

  /**
   * Returns the user's consent to the network measurement that the back end has stored, even if it was given on another
   * device. Undefined if the back end doesn't answer.
   */
  async loadStoredConsent(): Promise<{ isAccepted: unknown } | undefined> {
    const answer = await this.reading.during(() => this.getPrivacyDetails().catch(() => undefined));
    return answer && { isAccepted: answer.config?.form?.terms?.value };
  }

  /** Loads the content of the page on which users consent to the network measurement. */
  getPrivacyDetails(): Promise<MeasurementConfiguration | undefined> {
    return this.api.getData<MeasurementConfiguration>(this.api.appServer + PRIVACY, {
      endpointLabel: `{serverURL}${PRIVACY}`,
    });
  }

  /**
   * Loads the content of the widget for the network measurement and its speed test, including the user's stored
   * consent.
   */
  async getNetworkQualityDetails(): Promise<MeasurementConfiguration | undefined> {
    const answer = await this.api.getData<MeasurementConfiguration>(this.api.appServer + MEASUREMENT, {
      errorEvent: 'network_measurement',
      endpointLabel: `{serverURL}${MEASUREMENT}`,
    });
    const isAccepted = answer && storedConsentIn(answer);
    if (isAccepted !== undefined) this.networkTests.restoreBackgroundTests(isAccepted);
    return answer;
  }

  /**
   * Gives or withdraws the user's consent to the network measurement. Resolves with the consent that the back end has
   * stored afterwards and, if that isn't the desired one, the failure.
   */
  async changeConsent(isGiven: boolean): Promise<{ isAccepted: boolean; failure?: unknown }> {
    try {
      return { isAccepted: await this.applyConsent(await this.sendConsent(isGiven)) };
    } catch (failure) {
      // Load the stored consent, because the back end may have changed it despite the failure.
      const onRecord = await this.getNetworkQualityDetails().catch(() => undefined);
      const isAccepted = (onRecord && storedConsentIn(onRecord)) ?? !isGiven;
      return { isAccepted, failure: isAccepted === isGiven ? undefined : failure };
    }
  }

  private async sendConsent(isGiven: boolean): Promise<boolean> {
    const url = this.api.appServer + PERMISSION;
    const body = { permissionType: 'network_privacy', trace: this.deviceIdentity.getTraceObject() };
    const options = { errorEvent: 'permission', endpointLabel: `{serverURL}${PERMISSION}` };
    const request = isGiven
      ? this.api.postData<PermissionAnswer>(url, body, options)
      : this.api.deleteData<PermissionAnswer>(url, { ...options, body, mayBeEmpty: true });
    const answer = await request;
    if (!answer) return false;
    // The consent to the network measurement counts as given only if the back end confirms it. Its withdrawal counts
    // unless the back end reports a failure.
    if (!(isDone(answer) ?? !isGiven)) throw new RefusedInAnswer({});
    return isGiven;
  }

  /** Turns the network measurement on or off, to match the user's stored consent. */
  async applyConsent(isAccepted: boolean): Promise<boolean> {
    if (isAccepted) await this.networkTests.setNetworkBackgroundTestEnabled();
    else await this.networkTests.setNetworkBackgroundTestDisabled();
    return isAccepted;
  }

  private async askForLocation(newUser: boolean): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    try {
      if (!(await this.showPermissionsAppPopup(newUser))) return;
      const text = (key: string): string => this.translate.instant(`ANDROID_LOCATION_POPUP.${key}`);
      const alert = await this.alerts.presentCustomAlert(text('PERMISSION_TITLE'), text('PERMISSION_BODY'), [
        { text: text('DENY_BUTTON_TEXT'), handler: () => this.refuse() },
        { text: text('OK_BUTTON_TEXT'), handler: () => void this.requestNetworkPermissionAndCallAPI() },
      ]);
      this.tracking.segmentTrack('Quality Measure Location Displayed');
      await alert.onDidDismiss();
    } finally {
      this.isAsking = false;
    }
  }

  /**
   * Tells whether to show the app's own question for access to the location. It comes before the system's question,
   * which appears only once. After a refusal, the app waits `DAYS_BETWEEN_QUESTIONS` days.
   */
  private async showPermissionsAppPopup(newUser: boolean): Promise<boolean> {
    const status = await this.location.status().catch(() => undefined);
    if (status !== 'NOT_REQUESTED') return false;
    const days = getTimeWhenLastLocationPermissionAsked();
    return newUser || days === undefined || days > DAYS_BETWEEN_QUESTIONS;
  }

  private refuse(): void {
    this.callSegmentTrackQualityMeasureLocationClicked('No');
    locationPermissionCancelledTiming.set(new Date());
    // Store the user's id. Otherwise the app would treat the user as new on this device, and soon ask again for access
    // to the location.
    previousUserUUID.set(userUUID.get());
  }

  private async requestNetworkPermissionAndCallAPI(): Promise<void> {
    this.callSegmentTrackQualityMeasureLocationClicked('Yes');
    this.tracking.segmentTrack('Quality Measure Location Requested');
    try {
      await this.location.request();
    } catch {
      return;
    }
    await this.networkTests.getLocationAuthorization();
  }

  private callSegmentTrackQualityMeasureLocationClicked(option: 'Yes' | 'No'): void {
    this.tracking.segmentTrack('Quality Measure Location Clicked', { option_selected: option });
  }

  private async setMeasuredUser(): Promise<void> {
    const recognisedLine = await this.accountsApi
      .createMSISDNNativeCall()
      .then(({ data }) => JSON.parse(String(data))?.msisdn)
      .catch(() => undefined);
    this.networkTests.setUserID(recognisedLine ? String(recognisedLine) : this.getUserIdForMeasurement());
  }

  /**
   * Returns the id under which the measurements are stored if the mobile network doesn't recognise the line: the number
   * of the user's first line, or the user's id if they have no line.
   */
  private getUserIdForMeasurement(): string {
    const line = listOf(this.data.accountList()).find(isMobileAccountCheck);
    return line?.msisdn ? btoa(line.msisdn) : (this.data.userDetails()?.uuid ?? userUUID.get() ?? '');
  }

  private async callNetworkPrivacyAPI(): Promise<void> {
    const onRecord = await this.loadStoredConsent();
    const isAccepted = onRecord?.isAccepted === true;
    if (onRecord && !isAccepted && methodsWithConsent.includes(authenticationMethod.get() ?? '')) {
      return this.userPermissionAPIForNetworkPrivacy();
    }
    // If the back end doesn't answer, turn the measurement off. Otherwise the consent of the device's previous user
    // would stay in force.
    await this.applyConsent(isAccepted);
  }
}

export function hasConsent(configuration: MeasurementConfiguration): boolean {
  return storedConsentIn(configuration) === true;
}

/**
 * Reads from the back end's answer whether the user has consented to the network measurement. Undefined if the answer
 * doesn't say, which doesn't count as a refusal.
 */
function storedConsentIn({ config }: MeasurementConfiguration): boolean | undefined {
  const value = config?.form?.terms?.value;
  return typeof value === 'boolean' ? value : undefined;
}

/** Tells whether the signed-in user wasn't the last user of this device. */
function isNewUserLoggedIn(): boolean {
  const previous = previousUserUUID.get();
  if (!previous) previousUserUUID.set(userUUID.get());
  return previous !== userUUID.get();
}

/** Returns the days since the user refused access to the location, rounded up. Undefined if they never refused. */
function getTimeWhenLastLocationPermissionAsked(): number | undefined {
  const refused = locationPermissionCancelledTiming.get();
  return refused ? Math.ceil(Math.abs(Date.now() - new Date(refused).getTime()) / DAY) : undefined;
}
