/*
 * Checks how calls to the phone end when a plugin refuses or stays silent: quietly, as a refused
 * permission or as another failure. The modules are loaded once, on a fake phone that looks up its
 * answers in `phone`. Before each test the usual answers are restored, and the test then replaces
 * one of them. Fake timers let waits of up to 30 seconds pass at once.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { PermissionRefused } from '../pickers';
import { onPhone } from './testing/phone';

/**
 * Creates the rejection only when the plugin is called, so no rejected promise lies around
 * unhandled. A `message` in `reason` replaces the text 'refused', which the share cases need
 * because the share sheet is judged by its message.
 */
const refusal = (reason: object) => () => Promise.reject(Object.assign(new Error('refused'), reason));
/**
 * This promise never settles, so only a time limit in the called code can end the wait.
 */
const silence = () => new Promise(() => undefined);
/**
 * `onPhone` receives this object only once, so tests must change its entries in place instead of
 * assigning a new object.
 */
const phone: Record<string, () => Promise<unknown>> = {};
let facilities: Record<string, () => Promise<unknown>>;

const usual = {
  'Contacts.requestPermissions': async () => ({ contacts: 'granted' }),
  'Contacts.pickContact': silence,
  'CapacitorBarcodeScanner.scanBarcode': silence,
  'Share.share': silence,
  'Filesystem.writeFile': async () => ({ uri: 'file:///f' }),
  'FileViewer.openDocumentFromLocalPath': silence,
  'Media.savePhoto': silence,
  'IntentLauncher.startActivityAsync': silence,
  'Geolocation.checkPermissions': silence,
};

beforeAll(async () => {
  Object.assign(phone, usual);
  const load = () =>
    Promise.all([
      import('./pickers'),
      import('./link-sharing'),
      import('./files'),
      import('./photo-album'),
      import('./analytics'),
      import('./device-info'),
    ]);
  const [pickers, { linkSharing }, { fileStore }, { photoAlbum }, { segmentNative }, { locationPermission }] =
    await onPhone(phone, load);
  const { barcodeScanner, contactsPicker } = pickers;
  const file = new File(['%PDF'], 'f.pdf', { type: 'application/pdf' });
  facilities = {
    contact: () => contactsPicker.pick(),
    scan: () => barcodeScanner.scan(),
    share: () => linkSharing.share(Promise.resolve('https://norvo.test/')),
    open: () => fileStore.open(file.name, file),
    save: () => fileStore.saveDownload(file.name, file),
    photo: () => photoAlbum.save('qr.png', file),
    // A falsy result is turned into a rejection, so that the table can tell it from success.
    mail: async () => (await segmentNative().coolMethod()) || Promise.reject(new Error('No mail application')),
    location: () => locationPermission.status(),
  };
  // Allow a minute, because importing the barcode scanner's package takes long.
}, 60_000);

beforeEach(() => {
  // Fake only `setTimeout`: the loop below relies on a real `setImmediate`.
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  // This undoes the previous test's change, because each call that a test replaces has an entry in
  // `usual`.
  Object.assign(phone, usual);
});
afterEach(() => vi.useRealTimers());

test.each([
  // The device's list of contacts must not be opened without permission, because the plugin would ask for permission
  // again.
  ['contact', 'not allowed', 'Contacts.requestPermissions', async () => ({ contacts: 'prompt-with-rationale' })],
  ['contact', 'not allowed', 'Contacts.requestPermissions', async () => ({ contacts: 'denied' })],
  ['scan', 'not allowed', 'CapacitorBarcodeScanner.scanBarcode', refusal({ code: 'OS-PLUG-BARC-0007' })],
  ['scan', 'nothing', 'CapacitorBarcodeScanner.scanBarcode', refusal({ code: 'OS-PLUG-BARC-0006' })],
  ['scan', 'failed', 'CapacitorBarcodeScanner.scanBarcode', refusal({ code: 'OS-PLUG-BARC-0004' })],
  ['share', 'nothing', 'Share.share', refusal({ message: 'Share canceled' })],
  ['share', 'nothing', 'Share.share', refusal({ message: "Can't share while sharing is in progress" })],
  ['share', 'failed', 'Share.share', refusal({ message: 'Unsupported url' })],
  ['share', 'nothing', 'Share.share', silence],
  ['open', 'failed', 'FileViewer.openDocumentFromLocalPath', refusal({ code: 'OS-PLUG-FLVW-0010' })],
  ['open', 'nothing', 'FileViewer.openDocumentFromLocalPath', silence],
  ['save', 'not allowed', 'Filesystem.writeFile', refusal({ code: 'OS-PLUG-FILE-0007' })],
  ['save', 'failed', 'Filesystem.writeFile', silence],
  ['photo', 'not allowed', 'Media.savePhoto', refusal({ code: 'accessDenied' })],
  ['photo', 'failed', 'Media.savePhoto', silence],
  ['mail', 'failed', 'IntentLauncher.startActivityAsync', refusal({ message: 'No Activity found' })],
  ['mail', 'nothing', 'IntentLauncher.startActivityAsync', silence],
])('%s ends as "%s" when %s refuses or stays silent (%#)', async (facility, end, call, answer) => {
  // Replace the answer before the facility is called, because the call may reach the plugin at
  // once.
  phone[call] = answer;
  let ended = 'never';
  const done = facilities[facility]().then(
    () => (ended = 'nothing'),
    (failure) => (ended = failure instanceof PermissionRefused ? 'not allowed' : 'failed'),
  );
  // Let the event loop turn between the steps of the fake timers, because reading a file doesn't depend on timers.
  for (let turn = 0; ended === 'never' && turn < 40; turn++) {
    await new Promise((next) => setImmediate(next));
    // One turn counts as a second, so 40 turns outlast the longest limit of 30 seconds. A silent
    // share sheet ends after about 2 turns as 'nothing', a silent `writeFile` after about 30 as
    // 'failed'.
    await vi.advanceTimersByTimeAsync(1000);
  }
  await done;
  expect(ended).toBe(end);
});

test('reports a location permission that the user has refused once as DENIED_ONCE', async () => {
  // Without this answer the check would stay silent, and `status` would reject instead of
  // returning a word.
  phone['Geolocation.checkPermissions'] = async () => ({ location: 'prompt-with-rationale' });
  expect(await facilities['location']()).toBe('DENIED_ONCE');
});
