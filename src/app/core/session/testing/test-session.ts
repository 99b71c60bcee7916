/*
 * Provides the surroundings in which the session services are tested: settings, an in-memory
 * database, silent or recording replacements for analytics and navigation, and unsigned id tokens.
 * A test passes the providers from `testSession` to `TestBed` and keeps its own reference to the
 * store or journal to inspect it afterwards.
 */
import type { Provider } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { KeyValueStore } from '@platform/key-value-store';
import { SecureStore } from '@platform/secure-store';
import { simulatedPlatform } from '@platform/simulated/simulated-platform';
import { SegmentService } from '../../analytics/segment.service';
import { TrackingService } from '../../analytics/tracking.service';
import type { IdTokenClaims } from '../../records/identity';
import { SETTINGS, type Settings } from '../../settings';
import { toBase64Url } from '../../storage/base64url';

/** Replaces the app's database with a store in memory. */
export class MemoryStore implements KeyValueStore {
  readonly records = new Map<string, unknown>();

  get = async (key: string) => this.records.get(key);
  set = async (key: string, value: unknown) => void this.records.set(key, value);
  remove = async (key: string) => void this.records.delete(key);
  clear = async () => this.records.clear();
}

/** Records the calls that the tested services make to other services, in order. */
export class Journal {
  readonly entries: string[] = [];

  /**
   * The entry is added as soon as the returned function is called, not when its promise settles.
   * Only a text argument is kept: `note('open')('/home')` adds `open /home`, while an object
   * leaves just the label.
   */
  note = (what: string) => async (value?: unknown) => {
    this.entries.push(typeof value === 'string' ? `${what} ${value}` : what);
  };
}

export function testSession(settings: Partial<Settings>, store: MemoryStore, journal = new Journal()): Provider[] {
  const { note } = journal;
  // Only the text `'false'` selects a device; a missing setting counts as a browser. In a browser,
  // the secure store is overridden as unavailable, which works because Angular uses the last
  // provider of a token.
  const isDevice = settings.isBrowserBuild === 'false';
  return [
    ...simulatedPlatform(),
    ...(isDevice ? [] : [{ provide: SecureStore, useValue: { available: false } }]),
    { provide: KeyValueStore, useValue: store },
    { provide: SETTINGS, useValue: { countryCode: 'NI', isBrowserBuild: 'true', ...settings } },
    {
      provide: TrackingService,
      useValue: {
        segmentTrack: () => undefined,
        segmentTrackWithAccountDetails: note('track'),
        setIdentifyObject: note('identify'),
      },
    },
    {
      provide: SegmentService,
      useValue: { userAgent: 'web', clearIdentify: note('forget identity'), configureAnonymousid: () => undefined },
    },
    { provide: NavController, useValue: { navigateRoot: note('open'), navigateForward: note('open') } },
  ];
}

/** Creates a token without a signature, because the app doesn't check signatures. */
export function tokenWith(claims: Partial<IdTokenClaims>): string {
  // The times are in seconds, one hour apart and far in the past by the real clock. Given claims
  // come last, so they replace these defaults.
  const payload = { iat: 1_000_000, exp: 1_003_600, 'custom:UUID': 'u1', ...claims };
  return `h.${toBase64Url(new TextEncoder().encode(JSON.stringify(payload)))}.s`;
}
