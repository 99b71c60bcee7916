/*
 * Draws the error card with stubbed services and checks it from outside: which elements with an id
 * appear for each card type, and where a press on a button leads. `draw` builds the card and
 * returns a `press` function, and the tests then look at the mocks or at the emitted output. The
 * mocks live at module level and are shared, so they are reset before each test. Account state,
 * data events and the router aren't replaced, so those tests set or watch the injected services
 * directly.
 */
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { TrackingService } from '@core/analytics/tracking.service';
import { BrowserService } from '@core/browser/browser.service';
import { DataEventsService } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import type { UserAccount } from '@core/records/account';
import { DataService } from '@core/state/data.service';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { beforeEach, expect, test, vi } from 'vitest';
import { ApiErrorCardComponent } from './api-error-card.component';
import { type ApiErrorCardData, NO_INFORMATION } from './api-error-card-data';

const shown = { show: true, name: 'X' };
/**
 * All four buttons ask to be shown, so any button missing from the page was left out because of
 * the card's type or because another button takes precedence.
 */
const everything = { comprarBtn: shown, ingresarBtn: shown, verDetallesBtn: shown, webComponentBtn: shown };
const openBrowser = vi.fn();
const showAlert = vi.fn();
const navigateToComprar = vi.fn();

beforeEach(() => {
  openBrowser.mockReset();
  navigateToComprar.mockReset();
  showAlert.mockReset();
  TestBed.configureTestingModule({
    providers: [
      { provide: BrowserService, useValue: { openBrowser } },
      { provide: EventEmitService, useValue: { showAlert } },
      { provide: PaymentRoutesService, useValue: { navigateToComprar } },
      { provide: TrackingService, useValue: { segmentTrack: () => undefined } },
      { provide: WebComponentDetailsService, useValue: {} },
    ],
  });
});

/**
 * Creates a new card on each call. The input is set before the first rendering, because it is
 * required and reading it unset throws. `told` records each emission of `btnClick`, and must be
 * subscribed before a press because outputs don't replay. `press` does nothing if no element has
 * the id, so a missing button shows up only in the expectations that follow.
 */
async function draw(card: ApiErrorCardData) {
  const fixture = TestBed.createComponent(ApiErrorCardComponent);
  fixture.componentRef.setInput('isError', card);
  const told: string[] = [];
  fixture.componentInstance.btnClick.subscribe(() => told.push('host buys'));
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  return { page, told, press: (id: string) => page.querySelector<HTMLElement>(`#${id}`)?.click() };
}

const texts = { title: { value: 'T', show: true }, message: 'M' };

test.each<[string, ApiErrorCardData, string[]]>([
  [
    'for denied access has no buttons except one for details',
    { type: 'no_access', ...texts, ...everything },
    ['errorTitle', 'errorMessageNoAccess', 'web'],
  ],
  [
    'for missing data has all buttons, but only one for details',
    { type: 'empty', ...texts, ...everything },
    ['errorTitle', 'errorMessageEmpty', 'buy', 'buy', 'web'],
  ],
  [
    'for missing data has a button for details even if no remote component shows them',
    { type: 'empty', message: 'M', verDetallesBtn: shown },
    ['errorMessageEmpty', 'details'],
  ],
  [
    'for data of another account has no button for details',
    { type: 'is_convergent', comprarBtn: shown, verDetallesBtn: shown },
    ['errorMessageEmpty', 'buy'],
  ],
  ['of an unknown type shows only its title', { type: 'other', ...texts, ingresarBtn: shown }, ['errorTitle']],
])('the card %s', async (_, card, parts) => {
  // Short names for the ids of three buttons. Any other id is compared as it stands.
  const names: Record<string, string> = {
    comprarBtn: 'buy',
    verDetallesBtnClick: 'details',
    showDetailWebComponentBtnClick: 'web',
  };
  const { page } = await draw(card);
  // `querySelectorAll` returns elements in document order, so this checks the order of the parts
  // as well as their presence. An id added to the card's template changes the result.
  expect([...page.querySelectorAll('[id]')].map(({ id }) => names[id] ?? id)).toEqual(parts);
});

test('the buy button opens the purchases page, but for automatic payments it only informs the widget', async () => {
  const buy = async (value: string) => {
    const { press, told } = await draw({ type: 'empty', comprarBtn: { ...shown, value } });
    press('comprarBtn');
    return told;
  };
  // The mock isn't reset between the two purchases, so the check that nothing navigated has to
  // come before the press with "roaming".
  expect(await buy('autopayment')).toEqual(['host buys']);
  expect(navigateToComprar).not.toHaveBeenCalled();
  expect(await buy('roaming')).toEqual([]);
  expect(navigateToComprar).toHaveBeenCalledWith('roaming');
});

/**
 * Both accounts have the billing id "7", and the line even links to its own id. Comparing ids
 * alone would therefore find the line first in `[line, home]`, so these records prove that the
 * kind of account is checked too.
 */
const line: UserAccount = { businessUnit: 'mobile', billingAccountId: '7', linkedAccountId: '7' };
const home: UserAccount = { businessUnit: 'convergent', billingAccountId: '7' };

// In the last row neither the selected line's link nor the home account's billing id is set.
// Comparing them would match undefined with undefined, so the missing link has to end the search
// early.
test.each<[string, UserAccount[], UserAccount, UserAccount | undefined]>([
  ['one of the user’s', [line, home], line, home],
  ['none, because it is not the user’s', [line], line, undefined],
  ['none, because the line has no link', [{ businessUnit: 'home' }], { businessUnit: 'mobile' }, undefined],
])('opens the home account that is linked to the selected line: %s', async (_, accounts, selected, opened) => {
  TestBed.inject(DataService).accountList.set(accounts);
  TestBed.inject(DataService).selectedAccount.set(selected);
  let asked: unknown;
  // Subscribes before the press and keeps only the account, the first item of the event's value.
  // `toBe` below then expects the very same object from the list.
  TestBed.inject(DataEventsService)
    .getDataEvent('changes_account_based_on_data')
    .subscribe((value) => (asked = value?.[0]));

  const { press } = await draw({ type: 'is_convergent', comprarBtn: shown });
  press('comprarBtn');
  expect(asked).toBe(opened);
  expect(showAlert.mock.calls).toEqual(opened ? [] : [[NO_INFORMATION, 'error']]);
});

test('opens details in the browser if their address is external, otherwise in the app, even with accents', async () => {
  const open = async (value: object) =>
    (await draw({ type: 'empty', verDetallesBtn: { ...shown, value } })).press('verDetallesBtnClick');
  await open({ externalUrl: 'https://norvo.test/a', webViewTitle: 'Consumo' });
  expect(openBrowser).toHaveBeenCalledWith('https://norvo.test/a', 'Consumo', undefined, true);

  const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  // The address's own `a=1` disappears, because `queryParam` replaces its parameters. The accent
  // stays `%C3%B3`, whereas encoding it a second time would give `%25C3%25B3`.
  await open({ url: '/m%C3%B3vil/datos?a=1', queryParam: { previousRoute: '/x' } });
  expect(String(navigate.mock.lastCall?.[0])).toBe('/m%C3%B3vil/datos?previousRoute=%2Fx');
});
