/*
 * Checks how the outcome of the card processor's page reaches the app. On the web, a fake window
 * gets the messages, and the service closes it and publishes events; on a device, the outcome
 * comes from the return address. The tests read the text before the success flag, because
 * displayAddBancardStatusForWebMobile sets that flag.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, describe, expect, test, vi } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import { EventsService } from '../events/events.service';
import { CARD_ADDED, CardProcessorService, CardWindowSource } from './card-processor.service';
import { android, setUpDevice, web } from './testing/device';

const processor = 'https://vpos.example';

/**
 * Opens the fake window through loadBanCard and collects what the service publishes, in order. The
 * window is a real EventTarget, because the service adds its listeners there; `send` dispatches to
 * it and not to the app's window. It starts at 'about:blank', like a new window before its page
 * loads.
 */
function openWindow(source: CardWindowSource) {
  const popup = Object.assign(new EventTarget(), { close: vi.fn(), location: { href: 'about:blank' } });
  const open = vi.spyOn(window, 'open').mockReturnValue(popup as unknown as Window);
  setUpDevice({ ...web, PROCESSOR_ORIGINS: [processor] });
  const published: unknown[] = [];
  const events = TestBed.inject(EventsService);
  events.subscribe('bancard_data_refresh', (name) => published.push(name));
  events.subscribe('go_to_subscription_tab', (value) => published.push(value));
  const service = TestBed.inject(CardProcessorService);
  service.loadBanCard('p1', 'bancard-checkout-2.1.0', 'bancard', source);
  const send = (origin: string, data: unknown) => popup.dispatchEvent(new MessageEvent('message', { origin, data }));
  return { popup, open, published, service, send };
}

describe("The card processor's window", () => {
  afterEach(() => vi.restoreAllMocks());

  test('opens on the page that hosts the form', () => {
    const { open } = openWindow('fromManageCardComponent');
    const base = location.origin;
    expect(open.mock.calls[0][0]).toBe(
      `${base}/public/bancard.html?action=${base}/assets/bancard/bancard-checkout-2.1.0.js` +
        `&banCardProcessId=p1&bancardPayType=bancard&hostname=${base}`,
    );
  });

  // Origins must match as a whole: the first would pass a check of the beginning, the second a
  // search within the processor's origin. The other rows come from accepted origins but lack a
  // message text.
  test.each([
    ['an origin that begins like the processor', `${processor}.evil.example`, { message: 'success' }],
    ["a part of the processor's origin", 'https://vpos', { message: 'success' }],
    ['the processor, without an outcome', processor, { height: 300 }],
    ['a message of the page itself', location.origin, 'paymentStatus'],
    ['an empty message', processor, null],
  ])('ignores messages: %s', (_, origin, data) => {
    const { popup, published, send } = openWindow('fromManageCardComponent');
    send(origin, data);
    expect(popup.close).not.toHaveBeenCalled();
    expect(published).toEqual([]);
  });

  // A message with 'success' is stored as CARD_ADDED, whose '¡Tarjeta' sets the flag; one with
  // 'fail' passes on the details. For fromChoosePaymentComponent nothing is stored, so even a
  // success gives '' and false. The subscription source also publishes true for its tab, after the
  // refresh.
  test.each([
    ['fromManageCardComponent', { message: 'add_new_card_success' }, CARD_ADDED, true, ['bancard_manage_card']],
    [
      'fromBillPaymentComponent',
      { message: 'fail', details: 'Sin fondos' },
      'Sin fondos',
      false,
      ['bancard_bill_payment'],
    ],
    ['fromChoosePaymentComponent', { message: 'success' }, '', false, ['bancard_bill_payment']],
    ['fromChoosePaymentSubscriptionComponent', { message: 'success' }, CARD_ADDED, true, ['bancard_manage_card', true]],
  ] as const)('reports its outcome to %s', (source, data, message, success, told) => {
    const { popup, published, service, send } = openWindow(source);
    send(processor, data);
    expect(popup.close).toHaveBeenCalled();
    expect(published).toEqual(told);
    expect(service.displayAddBancardStatusForWebMobile()).toBe(message);
    expect(service.banCardPayWithNewCardSuccessMsg()).toBe(success);
  });

  test('forgets an earlier success if the next outcome has no message', () => {
    const { service, send } = openWindow('fromManageCardComponent');
    send(processor, { message: 'success' });
    service.loadBanCard('p2', 'bancard-checkout-2.1.0', 'bancard', 'fromManageCardComponent');
    // Contains neither 'success' nor 'fail', so it stores nothing. Only the reset at the start of
    // loadBanCard can have removed CARD_ADDED.
    send(processor, { message: 'cancelled' });
    expect(service.addBancardStatusUrl()).toBeUndefined();
  });

  test('reports to the card form when it closes, but not when its initial blank page unloads', () => {
    const { popup } = openWindow('fromBillPaymentComponent');
    const closed = vi.fn();
    TestBed.inject(DataEventsService).getDataEvent('bancard_window_close').subscribe(closed);
    popup.dispatchEvent(new Event('pagehide'));
    // Still the value received on subscribing: at 'about:blank' the unload is ignored.
    expect(closed).toHaveBeenLastCalledWith(null);
    popup.location.href = `${location.origin}/public/bancard.html`;
    popup.dispatchEvent(new Event('pagehide'));
    expect(closed).toHaveBeenLastCalledWith('bancard_window_close');
  });

  test('does not open if the library is missing or the browser blocks windows', () => {
    const { open, service } = openWindow('fromManageCardComponent');
    // Forget the call made by openWindow, or the next expectation on `open` would fail. An empty
    // library returns before window.open; with 'lib', the null result is what gives false.
    open.mockClear().mockReturnValue(null);
    expect(service.loadBanCard('p1', '', 'bancard', 'fromManageCardComponent')).toBe(false);
    expect(open).not.toHaveBeenCalled();
    expect(service.loadBanCard('p1', 'lib', 'bancard', 'fromManageCardComponent')).toBe(false);
  });

  // URLSearchParams decodes %20 to a space. Without a description, `get` returns null, which
  // becomes undefined; with any other status, the description isn't read.
  test.each([
    ['status=add_new_card_success', CARD_ADDED, true],
    ['status=add_new_card_fail&description=Tarjeta%20vencida', 'Tarjeta vencida', false],
    ['status=add_new_card_fail', undefined, false],
    ['status=other&description=x', undefined, false],
  ])('reads the outcome on a device from the return address: %s', async (query, message, success) => {
    const device = setUpDevice({ ...android, bancardPageUrl: 'https://app.example/public/bancard.html' });
    const told = vi.fn();
    TestBed.inject(EventsService).subscribe('bancard_data_refresh', told);
    const service = TestBed.inject(CardProcessorService);
    service.loadBanCard('p1', 'lib', 'bancard', 'fromManageCardComponent');
    expect(device.open).toHaveBeenCalledWith(
      expect.stringContaining(
        'https://app.example/public/bancard.html?action=https://app.example/assets/bancard/lib.js&',
      ),
      expect.objectContaining({ title: 'Bancard' }),
    );
    device.loadStart.next(`https://app.example/return?${query}`);
    // loadBanCard doesn't wait for the page, so the event comes later. The return address is
    // stored before the event, so it can be read from here on.
    await vi.waitFor(() => expect(told).toHaveBeenCalledWith('bancard_manage_card'));
    expect(service.displayAddBancardStatusForWebMobile()).toBe(message);
    expect(service.banCardPayWithNewCardSuccessMsg()).toBe(success);
  });
});
