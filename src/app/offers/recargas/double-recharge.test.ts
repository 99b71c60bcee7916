/*
 * Checks how the offer of a double top-up is loaded, activated and reported, with HTTP requests
 * answered by hand. `open` returns a small driver whose actions wait until the component has
 * settled, so each test reads as a sequence of requests and answers. The customer's confirmation
 * is always given. The central case is an activation without a clear outcome, where a second
 * request for the offer decides what the customer is told.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { testApi } from '@core/api/testing/test-api';
import { EventsService } from '@core/events/events.service';
import type { BusAlert } from '@core/events/bus-messages';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { DoubleRechargeComponent } from './double-recharge.component';
import { ReceivingLine } from './receiving-line';

/**
 * Meets every condition of the button: `data` exists, and both `showForm` and `show` are true.
 */
const offer = {
  data: { productId: { formattedValue: 'D-1' } },
  config: { form: { doubleRecharge: { showForm: true } }, actions: { activate: { show: true, label: 'Doblar' } } },
};
/**
 * Hides the button but is still an answer. That distinguishes an offer that has ended from a lost
 * request, after which nothing is known.
 */
const noOffer = { data: {}, config: { form: { doubleRecharge: { showForm: false } } } };

async function open() {
  // A signal, because the component clears its offer whenever the number changes. The payer stays
  // fixed.
  const number = signal('50511110001');
  TestBed.configureTestingModule({
    providers: [
      { provide: ReceivingLine, useValue: { payer: '50511110001', number } },
      { provide: AlertsService, useValue: { confirms: async () => true } },
      { provide: LoadingService, useValue: { during: (_: string, work: () => unknown) => work() } },
    ],
  });
  const { http } = testApi();
  const alerts: unknown[] = [];
  TestBed.inject(EventsService).subscribe('show_alert_component', (alert) => alerts.push((alert as BusAlert).type));
  const fixture = TestBed.createComponent(DoubleRechargeComponent);
  const settle = async () => {
    await new Promise((done) => setTimeout(done));
    await fixture.whenStable();
  };
  const button = () => (fixture.nativeElement as HTMLElement).querySelector('button');
  return {
    alerts,
    button,
    /** Chooses a line, as the widget for top-ups does when it requests the line's amounts. */
    async load(line: string) {
      // The number is set first, because the component drops an offer whose number differs from
      // the current line.
      number.set(line);
      // Each call passes a new object, so the effect runs even if the same number is requested
      // again.
      fixture.componentRef.setInput('requestedLine', { number: line });
      await settle();
    },
    async press() {
      button()?.click();
      await settle();
    },
    /**
     * Answers the open request that has the given HTTP method. Returns the phone number in the request's address, and
     * the request's body.
     */
    async answer(method: 'GET' | 'POST', body: object | 'refused' | 'lost') {
      const call = http.expectOne((request) => request.method === method);
      // `lost` means that no response arrived, so the activation may have worked. `refused` is a
      // response with status 422.
      if (body === 'lost') call.error(new ProgressEvent('error'));
      else if (body === 'refused') call.flush({}, { status: 422, statusText: 'any' });
      else call.flush(body);
      await settle();
      return [new URL(call.request.url).searchParams.get('targetMsisdn'), call.request.body];
    },
  };
}

// The number is typed without a prefix, but the activation goes to `50522220002`. After a success
// the button disappears without a new request for the offer.
test('activates an offer for its line, and hides it when another number is chosen', async () => {
  const card = await open();
  await card.load('22220002');
  await card.answer('GET', offer);
  await card.press();
  expect(await card.answer('POST', { data: { success: true } })).toEqual(['50522220002', { packageId: 'D-1' }]);
  expect(card.button()).toBeNull();

  await card.load('50522220002');
  await card.answer('GET', offer);
  expect(card.button()?.textContent).toContain('Doblar');
  // Choosing another number already clears the offer, and the lost answer brings no new one.
  await card.load('50533330003');
  await card.answer('GET', 'lost');
  expect(card.button()).toBeNull();
});

// Each row gives the answer to the activation, the answer to the following request for the offer,
// and the expected alert. With `success: null`, the component treats the outcome as unknown, and
// the missing offer then counts as success.
test.each([
  ['refused in a successful answer', { data: { success: false } }, offer, 'error'],
  ['refused', 'refused', noOffer, 'error'],
  ['unanswered, and no longer offered', 'lost', noOffer, 'success'],
  ['answered without an outcome, and no longer offered', { data: { success: null } }, noOffer, 'success'],
  ['unanswered, and still offered', 'lost', offer, 'error'],
  ['unanswered, like the request for the offer', 'lost', 'lost', 'warning'],
] as const)('reports the outcome of an activation that was %s', async (_, answer, next, told) => {
  const card = await open();
  await card.load('50511110001');
  await card.answer('GET', offer);
  await card.press();
  await card.answer('POST', answer);
  await card.answer('GET', next);
  expect(card.alerts).toEqual([told]);
  // The button returns only if the second request delivers the offer again.
  expect(Boolean(card.button())).toBe(next === offer);
});
