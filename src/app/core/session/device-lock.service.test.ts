/*
 * Drives `DeviceLock` on a simulated phone and counts how often it prompts or signs the user out.
 * `begin` builds the lock with stubs that read `kind` and `uptime` at each call, so a test can
 * change them afterwards. Tests then emit `pause` and `resume`, and move the faked clock in
 * between. What the lock stored outlives a reset of the `TestBed`, which is how a closed and
 * reopened app is simulated.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { Subject } from 'rxjs';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CampaignService } from '../analytics/campaign.service';
import { BiometricSettingsService } from './biometric-settings.service';
import { BiometricsService } from './biometrics.service';
import { SessionEndService } from './session-end.service';
import { MemoryStore, testSession } from './testing/test-session';
import { idToken, isBiometricsEnabled, lastLeft, lastSeen, tokenExpiry, userUUID } from '../storage/stored-keys';
import { BiometricError, type BiometricKind } from '@platform/biometric-prompt';
import { Uptime, type UptimeMoment } from '@platform/uptime';
import { DeviceLock } from './device-lock.service';

const device = { pause: new Subject<void>(), resume: new Subject<void>() };
const clearSession = vi.fn();
const showBiometric = vi.fn();
const explainSignOut = vi.fn();
/** Biometrics of the simulated phone. */
let kind: BiometricKind | 'notSetUp' | undefined;
/** Uptime that the simulated phone reports. */
let uptime: UptimeMoment | undefined;

beforeEach(() => {
  // New subjects cut off the locks of earlier tests, which never unsubscribe. The `device` object
  // itself stays the same.
  Object.assign(device, { pause: new Subject(), resume: new Subject() });
  // After the reset `showBiometric` returns undefined, which the lock takes as a passed prompt.
  vi.resetAllMocks();
  uptime = undefined;
  kind = 'finger';
  // `setTimeout` stays real, because the helpers wait with it. `setSystemTime` moves only `Date`,
  // like a user who changes the clock, whereas `advanceTimersByTime` moves `performance.now()`
  // too.
  vi.useFakeTimers({ toFake: ['Date', 'performance'] });
  idToken.set('id');
  userUUID.set('u1');
  tokenExpiry.set(String(Date.now() + 3_600_000));
  isBiometricsEnabled.set('true');
  lastSeen.set(String(Date.now()));
});
afterEach(() => vi.useRealTimers());

/**
 * Set the stored keys before this call: the lock reads and deletes `lastSeen` as soon as it is
 * constructed.
 */
function begin(platformBuild: 'android' | 'ios'): void {
  TestBed.configureTestingModule({
    providers: [
      testSession({ isBrowserBuild: 'false', platformBuild, inactivityMinutes: '5' }, new MemoryStore()),
      { provide: Platform, useValue: device },
      { provide: Uptime, useValue: { now: async () => uptime } },
      { provide: CampaignService, useValue: { setTimerForUTMParams: () => undefined } },
      { provide: SessionEndService, useValue: { clearSession } },
      {
        provide: BiometricsService,
        useValue: {
          showBiometric,
          isAvailable: async () => kind,
          behindBluredBackground: (work: () => unknown) => work(),
        },
      },
      { provide: BiometricSettingsService, useValue: { explainSignOut } },
    ],
  });
  TestBed.inject(DeviceLock).begin();
}

async function resume(): Promise<void> {
  device.resume.next();
  // A timer fires only after the pending promise callbacks, so by then the lock has decided and,
  // if necessary, opened the prompt.
  await new Promise((done) => setTimeout(done));
}
/**
 * The lock reads the date synchronously on `pause`, so the clock can be moved straight afterwards.
 */
async function comeBackAfter(minutes: number): Promise<void> {
  device.pause.next();
  vi.setSystemTime(Date.now() + minutes * 60_000);
  await resume();
}

const start = '1';
// The numbers are minutes of absence, first by the date and then by the phone's uptime, which
// takes precedence: 600 by date but 1 by uptime is below the limit of 5. A different `start` or a
// negative uptime difference counts as an endless absence. Without uptime, the date decides for an
// app that was left, but a closed app has no stored date and is locked.
for (const isClosed of [false, true])
  test.each([
    ['for 4 minutes needn’t unlock it', 4, { start, time: 4 }, false],
    ['for 6 minutes has to unlock it', 6, { start, time: 6 }, true],
    ['for a minute in which the date was set forward needn’t unlock it', 600, { start, time: 1 }, false],
    ['for an hour has to unlock it, even if the date was set back by almost an hour', 1, { start, time: 60 }, true],
    ['for an hour has to unlock it, even if the date was set back by more than an hour', -5, { start, time: 60 }, true],
    ['for a minute has to unlock it if the phone was restarted', 1, { start: '2', time: 1 }, true],
    [
      'for a minute has to unlock it if the phone was restarted but reports the same start',
      1,
      { start, time: -5 },
      true,
    ],
    [
      `for a minute ${isClosed ? 'has to' : 'needn’t'} unlock it if the phone reports no uptime`,
      1,
      undefined,
      isClosed,
    ],
  ])(`a user who ${isClosed ? 'closed' : 'left'} the app %s`, async (_, byDate, byPhone, isAsked) => {
    // Large enough that the row with -5 minutes still gives a positive uptime: 1,000,000 - 300,000
    // = 700,000 ms.
    const left = 1_000_000;
    uptime = { start, time: left };
    begin('android');
    device.pause.next();
    // `lastLeft` is written in a promise callback. Without this wait, the second lock would be
    // constructed before the value is stored.
    await new Promise((done) => setTimeout(done));
    vi.setSystemTime(Date.now() + byDate * 60_000);
    uptime = byPhone && { ...byPhone, time: left + byPhone.time * 60_000 };
    if (isClosed) {
      TestBed.resetTestingModule();
      begin('android');
      await TestBed.inject(DeviceLock).unlockAtStart();
    } else await resume();
    expect(showBiometric).toHaveBeenCalledTimes(isAsked ? 1 : 0);
  });

// The first start uses up `lastSeen`, so the second one measures from `lastLeft`: 3,600,000 - 0 ms
// is an hour, and the prompt appears. If the pause during the prompt were stored, the absence
// would be 0 and the app would open unlocked.
test('a user who leaves the locked app has to unlock it at the next start', async () => {
  uptime = { start, time: 3_600_000 };
  lastSeen.set(String(Date.now() - 3_600_000));
  lastLeft.set({ start, time: 0 });
  // The prompt is never answered, so the app stays locked and `unlockAtStart` can't be awaited.
  showBiometric.mockReturnValue(new Promise(() => undefined));
  begin('android');
  void TestBed.inject(DeviceLock).unlockAtStart();
  await vi.waitFor(() => expect(showBiometric).toHaveBeenCalledTimes(1));
  device.pause.next();
  await new Promise((done) => setTimeout(done));

  TestBed.resetTestingModule();
  begin('android');
  void TestBed.inject(DeviceLock).unlockAtStart();
  await vi.waitFor(() => expect(showBiometric).toHaveBeenCalledTimes(2));
});

test('a date that was set back does not shorten the absence when the phone reports no uptime', async () => {
  begin('android');
  device.pause.next();
  const left = Date.now();
  // Both clocks advance by 10 minutes, then the date goes back to 1 minute after leaving. The lock
  // takes the larger of the two differences, 10 minutes.
  vi.advanceTimersByTime(600_000);
  vi.setSystemTime(left + 60_000);
  await resume();
  expect(showBiometric).toHaveBeenCalledOnce();
});

test('an app that the phone starts in the background shows the prompt once it is in the foreground', async () => {
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true);
  // Without a date or an uptime the absence can't be measured, so an unlock is due. No `pause` was
  // emitted, so the lock waits because of `document.hidden` alone.
  lastSeen.remove();
  begin('ios');
  const opened = TestBed.inject(DeviceLock).unlockAtStart();
  await new Promise((done) => setTimeout(done));
  expect(showBiometric).not.toHaveBeenCalled();
  hidden.mockRestore();
  document.dispatchEvent(new Event('visibilitychange'));
  expect([await opened, showBiometric.mock.calls.length]).toEqual([true, 1]);
});

// An absence of exactly `inactivityMinutes` already locks the app, because only shorter ones count
// as recent.
test.each([
  [5, 1],
  [4.9, 0],
])('after %d minutes in the background the prompt appears %i times', async (minutes, times) => {
  begin('android');
  await comeBackAfter(minutes);
  expect(showBiometric).toHaveBeenCalledTimes(times);
  expect(clearSession).not.toHaveBeenCalled();
});

test.each([
  ['stays unlocked after a reload', 0, false],
  ['has to be unlocked if the clock was set back', 10, true],
  ['has to be unlocked if it was closed and the phone reports no uptime', undefined, true],
])('at its start, the app %s', async (_, minutes, isAsked) => {
  // A value of 10 puts the stored date in the future, so the absence is -10 minutes and counts as
  // endless.
  lastSeen.set(minutes === undefined ? undefined : String(Date.now() + minutes * 60_000));
  begin('android');
  expect(await TestBed.inject(DeviceLock).unlockAtStart()).toBe(true);
  expect(showBiometric).toHaveBeenCalledTimes(isAsked ? 1 : 0);
});

test('a renewal right after the prompt shows no second one, even if the user left the app meanwhile', async () => {
  begin('android');
  let pass: () => void = () => undefined;
  showBiometric.mockImplementationOnce(() => new Promise<void>((resolve) => (pass = resolve)));
  await comeBackAfter(90);
  const lock = TestBed.inject(DeviceLock);
  // The first prompt is still open, so this call shares its answer. The later call finds a fresh
  // `unlockedAt` and needs no prompt.
  const renewal = lock.unlockForRenewal();
  device.pause.next();
  await resume();
  pass();
  expect([await renewal, await lock.unlockForRenewal()]).toEqual([true, true]);
  expect(showBiometric).toHaveBeenCalledOnce();
});

// A failure is excused only if its code is an interruption on that platform and the app has left
// the screen at least twice. Excusing it resets the count to 0, so the second failure signs the
// user out: two prompts, one sign-out.
test.each([
  ['android', -108, 1, 1],
  ['android', -108, 2, 2],
  ['android', -100, 2, 1],
  ['ios', -100, 2, 2],
  ['ios', -106, 2, 1],
  ['ios', -999, 2, 1],
] as const)(
  '%s: if the biometric prompt fails with code %i after the user left the app %i time(s), it appears %i time(s) in all',
  async (build, code, pauses, times) => {
    begin(build);
    showBiometric.mockRejectedValue(new BiometricError(code));
    // One minute is too short to lock the app, but it counts as the first time that the app left
    // the screen.
    if (pauses === 2) await comeBackAfter(1);
    await comeBackAfter(5);
    expect([showBiometric.mock.calls.length, clearSession.mock.calls.length]).toEqual([times, 1]);
  },
);

test('iOS: a prompt that the user left together with the app appears again when they return', async () => {
  begin('ios');
  let refuse: (failure: unknown) => void = () => undefined;
  showBiometric.mockImplementationOnce(() => new Promise((_, reject) => (refuse = reject)));
  await comeBackAfter(5);
  device.pause.next();
  // On iOS, a failure while the app is away is repeated whatever its code. The next prompt then
  // waits for `resume`.
  refuse(new BiometricError(-100));
  await new Promise((done) => setTimeout(done));
  expect(showBiometric).toHaveBeenCalledTimes(1);
  await resume();
  expect(showBiometric).toHaveBeenCalledTimes(2);
  expect(clearSession).not.toHaveBeenCalled();
});

test.each([
  ['finger', -108, 0],
  ['notSetUp', -106, 1],
  [undefined, -100, 1],
] as const)(
  'explains the sign-out after a failed prompt only if the phone has no biometrics set up: %s',
  async (has, code, times) => {
    // The app has left the screen only once here, so even the code -108 isn't excused and leads to
    // the sign-out.
    begin('android');
    kind = has;
    showBiometric.mockRejectedValue(new BiometricError(code));
    await comeBackAfter(5);
    expect([clearSession.mock.calls.length, explainSignOut.mock.calls.length]).toEqual([1, times]);
  },
);
