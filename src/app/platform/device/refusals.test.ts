import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { PermissionRefused } from '../pickers';

const refusal = (reason: object) => () => Promise.reject(Object.assign(new Error('refused'), reason));
const silence = () => new Promise(() => undefined);
/** The phone's side of each call. The plugins' own code runs up to there. */
let phone: Record<string, () => Promise<unknown>>;
let doors: Record<string, () => Promise<unknown>>;

beforeAll(async () => {
  const calls = {
    Contacts: ['requestPermissions', 'pickContact'],
    CapacitorBarcodeScanner: ['scanBarcode'],
    Share: ['share'],
    Filesystem: ['writeFile'],
    FileViewer: ['openDocumentFromLocalPath'],
    Media: ['getAlbumsPath', 'createAlbum', 'savePhoto'],
    IntentLauncher: ['startActivityAsync'],
    Geolocation: ['checkPermissions'],
  };
  const PluginHeaders = Object.entries(calls).map(([name, methods]) => ({
    name,
    methods: methods.map((method) => ({ name: method, rtype: 'promise' })),
  }));
  const nativePromise = (plugin: string, method: string) => phone[`${plugin}.${method}`]();
  Object.assign(window, { androidBridge: {}, Capacitor: { PluginHeaders, nativePromise } });

  const { barcodeScanner, contactsPicker } = await import('./pickers');
  const { linkSharing } = await import('./link-sharing');
  const { fileStore } = await import('./files');
  const { photoAlbum } = await import('./photo-album');
  const { segmentNative } = await import('./analytics');
  const { locationPermission } = await import('./device-info');
  const file = new File(['%PDF'], 'f.pdf', { type: 'application/pdf' });
  doors = {
    contact: () => contactsPicker.pick(),
    scan: () => barcodeScanner.scan(),
    share: () => linkSharing.share('https://norvo.test/'),
    open: () => fileStore.open(file.name, file),
    save: () => fileStore.saveDownload(file.name, file),
    photo: () => photoAlbum.save('qr.png', file),
    mail: async () => (await segmentNative().coolMethod()) || Promise.reject(new Error('No mail application')),
    location: () => locationPermission.status(),
  };
});

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  phone = {
    'Contacts.requestPermissions': async () => ({ contacts: 'granted' }),
    'Filesystem.writeFile': async () => ({ uri: 'file:///f' }),
    'Media.getAlbumsPath': async () => ({ path: '/media' }),
    'Media.createAlbum': refusal({ message: 'Album already exists' }),
  };
});
afterEach(() => vi.useRealTimers());

test.each([
  // Asked in vain, the plugin would ask again by itself: its list isn't even opened.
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
])('%s ends as "%s" when %s refuses or stays silent (%#)', async (door, end, call, answer) => {
  phone[call] = answer;
  let ended = 'never';
  const done = doors[door]().then(
    () => (ended = 'nothing'),
    (failure) => (ended = failure instanceof PermissionRefused ? 'not allowed' : 'failed'),
  );
  // What is read from the file takes turns of its own.
  for (let turn = 0; ended === 'never' && turn < 40; turn++) {
    await new Promise((next) => setImmediate(next));
    await vi.advanceTimersByTimeAsync(1000);
  }
  await done;
  expect(ended).toBe(end);
});

test('who refused their location once counts as asked', async () => {
  phone['Geolocation.checkPermissions'] = async () => ({ location: 'prompt-with-rationale' });
  expect(await doors['location']()).toBe('DENIED_ONCE');
});
