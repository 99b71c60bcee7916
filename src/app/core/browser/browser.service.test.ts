/*
 * Checks where outside pages open on the web and on devices, and that refused addresses open
 * nothing. Each test chooses a build with setUpDevice and then injects the service. The returned
 * object records open and close, and its loadStart stream lets a test act as the page: a value is
 * an address that loads, an error is a failed opening.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { EventsService } from '../events/events.service';
import { AlertsService } from '../ui/alerts.service';
import { BrowserService } from './browser.service';
import { android, setUpDevice, web } from './testing/device';

describe('BrowserService', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  // The first row meets all three conditions for a frame: country, width and request. Each later
  // row breaks exactly one of them, so the page must open in a window.
  test.each([
    ['the page itself', 'CO', 1200, true],
    ['a new window if the country allows no frames', 'GT', 1200, true],
    ['a new window if the page is narrow', 'CO', 400, true],
    ['a new window if the caller requests no frame', 'CO', 1200, false],
  ] as const)('the web build opens another site in %s', async (place, countryCode, width, frame) => {
    vi.stubGlobal('innerWidth', width);
    const device = setUpDevice({ ...web, countryCode });
    const framed = vi.fn();
    TestBed.inject(EventsService).subscribe('load_iframe_event_handler', framed);
    await TestBed.inject(BrowserService).openBrowser('https://norvo.example/a', 'A', undefined, frame);
    const inPage = place === 'the page itself';
    expect(framed.mock.calls).toEqual(inPage ? [[{ url: 'https://norvo.example/a', title: 'A' }]] : []);
    expect(device.open).toHaveBeenCalledTimes(inPage ? 0 : 1);
  });

  test('opens only one page on a device, however often links are tapped within two seconds', async () => {
    const device = setUpDevice(android);
    const browser = TestBed.inject(BrowserService);
    // Resolves although the page is still open, because openBrowser doesn't wait for openOnce. The
    // second tap therefore finds isWebviewOpen still true, and its page is dropped, not queued.
    await browser.openBrowser('https://norvo.example/a', 'A');
    await browser.openBrowser('https://norvo.example/b', 'B');
    expect(device.open).toHaveBeenCalledTimes(1);
    vi.advanceTimersByTime(2000);
    await browser.openBrowser('https://norvo.example/b', 'B');
    expect(device.open).toHaveBeenCalledTimes(2);
  });

  test.each([web, android])(
    'refuses an address that is a script or is missing, and informs the user: %o',
    async (build) => {
      const device = setUpDevice(build);
      const browser = TestBed.inject(BrowserService);
      const tell = vi.spyOn(TestBed.inject(AlertsService), 'presentCustomAlert').mockResolvedValue(Object.create(null));
      // A plain check for the prefix 'javascript:' would miss the third address, with its leading
      // space and capitals. The empty one would resolve to the app's own address.
      for (const address of [
        'javascript:alert(1)',
        'data:text/html,x',
        ' JavaScript:alert(1)',
        'file:///etc/hosts',
        '',
      ]) {
        await browser.openBrowser(address, '', undefined, true);
        expect(tell).toHaveBeenCalledOnce();
        // Only openBrowser informs the user. An alert from a call below would add to the count for
        // the next address and fail it.
        tell.mockClear();
        await browser.openBrowserCondition(address, '');
        browser.openWebviewTermsConditions(address);
        expect(browser.openPaymentPage(address)).toBe(false);
      }
      expect(device.open).not.toHaveBeenCalled();
    },
  );

  test.each([
    [web, {}, '_self'],
    [web, { inNewWindow: true }, '_blank'],
    [android, {}, '_system'],
  ] as const)('opens a bank’s own app for a payment: %o %o', (build, how, target) => {
    const device = setUpDevice(build);
    expect(TestBed.inject(BrowserService).openPaymentPage('banco://pago/1', how)).toBe(true);
    expect(device.open).toHaveBeenCalledExactlyOnceWith('banco://pago/1', expect.objectContaining({ target }));
  });

  test('closes a page that reports an outcome, and returns the outcome to the caller', async () => {
    const device = setUpDevice(android);
    const outcome = TestBed.inject(BrowserService).openBrowserCondition('https://pay.example/', 'Pago');
    // openBrowserCondition has already subscribed, because an async method runs synchronously up
    // to its first await. This address lacks 'status=', so it is filtered out.
    device.loadStart.next('https://pay.example/step-2');
    expect(device.close).not.toHaveBeenCalled();
    device.loadStart.next('https://pay.example/end?status=ok');
    await expect(outcome).resolves.toBe('https://pay.example/end?status=ok');
    expect(device.close).toHaveBeenCalledOnce();
  });

  test('informs the user if the device cannot open a page, and returns to the caller', async () => {
    const device = setUpDevice(android);
    const tell = vi.spyOn(TestBed.inject(AlertsService), 'showToast').mockResolvedValue();
    const outcome = TestBed.inject(BrowserService).openBrowserCondition('https://pay.example/', 'Pago');
    // Reaches two subscribers: the one in open shows the toast, and the one in
    // openBrowserCondition turns the error into an empty stream, hence undefined.
    device.loadStart.error(new Error('There is no browser'));
    await expect(outcome).resolves.toBeUndefined();
    expect(tell).toHaveBeenCalledOnce();
  });

  // encodeURI turns the space into %20 but keeps the characters that separate the parts of an
  // address. The second address ends in '?x=1', not '.pdf', so it stays unchanged.
  test.each([
    ['https://a.example/f 1.pdf', 'https://viewer.example/gview?embedded=true&url=https://a.example/f%201.pdf'],
    ['https://a.example/f.pdf?x=1', 'https://a.example/f.pdf?x=1'],
  ])('opens PDF files through the document viewer: %s', (address, opened) => {
    setUpDevice({ ...android, documentViewerUrl: 'https://viewer.example' });
    expect(TestBed.inject(BrowserService).createUrlForPDF(address)).toBe(opened);
  });
});
