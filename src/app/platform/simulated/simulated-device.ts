import { ReplaySubject, Subject } from 'rxjs';
import type { DeviceSignIn } from '../auth0-device';
import type { BiometricKind } from '../biometric-prompt';
import type { DeviceDescription } from '../device-info';
import type { ContentCard } from '../outside-kits';
import type { PickedContact } from '../pickers';
import type { SocialAccount } from '../social-accounts';
import type { SpeedCheckerResult } from '../speed-checker';

/**
 * A device to script from a test or the browser's console (`keldaDevice`), so that every device flow can be
 * walked without one. What the app does to it stands in `calls`, in order.
 */
export class SimulatedDevice {
  readonly calls: { facility: string; call: string; args: unknown[] }[] = [];

  description: DeviceDescription = { model: 'K1', manufacturer: 'Simulada', version: '14', platform: 'android' };
  connectionType = 'wifi';
  /** "PROMPT" until the system has asked; what the user then answers follows. */
  locationPermission = 'GRANTED';
  locationAnswer: 'GRANTED' | 'DENIED' = 'GRANTED';
  /** How the next speed tests end; a code is a failure, and "never" leaves them under way. */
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
  /** The code with which the next prompts are refused; nothing lets them pass, and "open" leaves them unanswered. */
  biometricRefusal: number | 'open' | undefined;

  /** Milliseconds by which somebody has set the phone's clock forward since its start, or back: the date is the browser's. */
  clockSetBy = 0;
  /** How often the phone was started. */
  starts = 1;

  /** "refused" stands for a permission that the user denies. */
  contact: PickedContact | 'refused' | undefined = { displayName: 'Ana', phoneNumbers: [{ value: '88887777' }] };
  barcode: string | 'refused' | undefined = '1234567890';
  cameraAnswer = 'CAMERA PERMISSION GRANTED';
  contentCards: ContentCard[] = [];
  /** What an Auth0 sign-in on the device gives; nothing means that the user leaves it. */
  signIn: DeviceSignIn | undefined;

  /** The user lets the app write to the photo album. */
  opensPhotoAlbum = true;

  /** What Google and Facebook answer: the account that the user picks there, or how else it ends. */
  socialAccount: SocialAccount | 'cancelled' | 'refused' | 'silent' = { email: 'ana@kelda.test', token: 'simulated' };

  /** Ends as an in-app page would: by starting to load this address. */
  readonly loadStart = new Subject<string>();
  readonly connectionChanges = new Subject<void>();

  /** With the one that started the app: the address at which the page was opened. */
  readonly links = new ReplaySubject<string>();

  constructor() {
    this.openLink(location.href);
  }

  /** The user taps a link to the app, such as "kelda://mobile/billing", in another one. */
  openLink(url: string): void {
    this.links.next(url);
  }

  setConnection(type: string): void {
    this.connectionType = type;
    this.connectionChanges.next();
  }

  /** The app goes to the background, or comes back. */
  pause(): void {
    document.dispatchEvent(new Event('pause'));
  }

  resume(): void {
    document.dispatchEvent(new Event('resume'));
  }

  /** The back key of Android devices. */
  pressBackKey(): void {
    document.dispatchEvent(new Event('backbutton'));
  }

  note(facility: string, call: string, ...args: unknown[]): void {
    this.calls.push({ facility, call, args });
  }

  /** For a call of which nothing more is known than that it was made. */
  noteCalls(facility: string, call: string): (...args: unknown[]) => void {
    return (...args) => this.note(facility, call, ...args);
  }
}

declare global {
  interface Window {
    keldaDevice?: SimulatedDevice;
  }
}
