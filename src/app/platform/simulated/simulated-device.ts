import { ReplaySubject, Subject } from 'rxjs';
import type { DeviceSignIn } from '../auth0-device';
import type { BiometricKind } from '../biometric-prompt';
import type { DeviceDescription } from '../device-info';
import type { ContentCard } from '../external-sdks';
import type { PickedContact } from '../pickers';
import type { SocialAccount } from '../social-accounts';
import type { SpeedCheckerResult } from '../speed-checker';

/**
 * Simulated device that tests and the browser's console control as `keldaDevice`, so that device flows can be tried
 * without a phone. `calls` lists what the app has called on the device, in order.
 */
export class SimulatedDevice {
  readonly calls: { facility: string; call: string; args: unknown[] }[] = [];

  description: DeviceDescription = { model: 'K1', manufacturer: 'Simulada', version: '14', platform: 'android' };
  connectionType = 'wifi';
  /**
   * Status of the location permission. "PROMPT" until the app requests the location: then it becomes `locationAnswer`.
   */
  locationPermission = 'GRANTED';
  locationAnswer: 'GRANTED' | 'DENIED' = 'GRANTED';
  /**
   * Outcome of the next speed tests. A record is a result, a code is a failure, and "never" leaves the test running.
   */
  speedTest: SpeedCheckerResult | number | string = {
    uploadSpeed: 12.345,
    downloadSpeed: 45.678,
    packetLoss: 0,
    ping: 23.456,
    jitter: 4.9,
    server: 'Bogotá',
    connectionType: '4G',
  };

  biometricKind: BiometricKind | 'notSetUp' | undefined = 'finger';
  /**
   * Error code with which the next biometric prompts are refused. Undefined lets them succeed, and "open" leaves them
   * unanswered.
   */
  biometricRefusal: number | 'open' | undefined;

  /**
   * Milliseconds by which the user has set the phone's clock forward, or back if negative. The simulated uptime doesn't
   * change with the clock.
   */
  clockSetBy = 0;
  /** Number of times that the phone was started. */
  starts = 1;

  /** Person whom the user picks from the device's contacts. "refused" simulates a permission that the user denies. */
  contact: PickedContact | 'refused' | undefined = { displayName: 'Ana', phoneNumbers: [{ value: '88887777' }] };
  barcode: string | 'refused' | undefined = '1234567890';
  cameraAnswer = 'CAMERA PERMISSION GRANTED';
  contentCards: ContentCard[] = [];
  /** Answer of an Auth0 sign-in on the device. Undefined simulates a user who leaves the page. */
  signIn: DeviceSignIn | undefined;

  /** Whether the user lets the app write to the photo album. */
  opensPhotoAlbum = true;

  /** Answer of Google and Facebook: the account that the user picks there, or the way in which the sign-in fails. */
  socialAccount: SocialAccount | 'cancelled' | 'refused' | 'silent' = { email: 'ana@kelda.test', token: 'simulated' };

  /** Addresses that start to load in the in-app browser. Emit one to simulate a page there. */
  readonly loadStart = new Subject<string>();
  readonly connectionChanges = new Subject<void>();

  /** Links that opened the app. The first one, which started the app, is the page's own address. */
  readonly links = new ReplaySubject<string>();

  constructor() {
    this.openLink(location.href);
  }

  /** Simulates a tap in another app on a link to this one, such as "kelda://mobile/billing". */
  openLink(url: string): void {
    this.links.next(url);
  }

  setConnection(type: string): void {
    this.connectionType = type;
    this.connectionChanges.next();
  }

  /** Sends the app to the background. `resume` brings it back. */
  pause(): void {
    document.dispatchEvent(new Event('pause'));
  }

  resume(): void {
    document.dispatchEvent(new Event('resume'));
  }

  /** Presses the back key of an Android device. */
  pressBackKey(): void {
    document.dispatchEvent(new Event('backbutton'));
  }

  note(facility: string, call: string, ...args: unknown[]): void {
    this.calls.push({ facility, call, args });
  }

  /** Returns a function that does nothing but record its calls. */
  noteCalls(facility: string, call: string): (...args: unknown[]) => void {
    return (...args) => this.note(facility, call, ...args);
  }
}

declare global {
  interface Window {
    keldaDevice?: SimulatedDevice;
  }
}
