/*
 * Follows links to a bill through the service and checks what reaches the bill widget as a data
 * event. The fake account switch decides the outcome: only if it reports that the tab is there
 * does the service publish the link. The router is real, because its `NavigationStart` event is
 * what makes the service withdraw the link again.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { expect, test, vi } from 'vitest';
import { AccountSwitchService } from '../linked-accounts/account-switch.service';
import { type CardLink, DataEventsService } from '../events/data-events.service';
import { AccountOffersService } from '../offers/account-offers.service';
import type { UserAccount } from '../records/account';
import { testSession, MemoryStore } from '../session/testing/test-session';
import { NavigatorService } from '../ui/navigator.service';
import { LinkTargetsService } from './link-targets.service';
import { PaymentReturnService } from './payment-return.service';

/**
 * The wildcard route shows this empty page for any address, so `/perfil` can be opened without the
 * app's own pages.
 */
@Component({ template: '' })
class Page {}

const line: UserAccount = { businessUnit: 'mobile', msisdn: '701', billingType: 'postpaid' };

function setUp(isTabThere?: boolean) {
  // Answers true if the tab is there, false if the account lacks it, and undefined if the session
  // ended.
  const open = vi.fn(async (_account: UserAccount, _wanted?: object): Promise<boolean | undefined> => isTabThere);
  TestBed.configureTestingModule({
    providers: [
      ...testSession({}, new MemoryStore()),
      provideRouter([{ path: '**', component: Page }]),
      { provide: AccountSwitchService, useValue: { open } },
      { provide: AccountOffersService, useValue: {} },
      { provide: NavigatorService, useValue: {} },
      { provide: PaymentReturnService, useValue: {} },
    ],
  });
  const asked: (CardLink | null)[] = [];
  TestBed.inject(DataEventsService)
    .getDataEvent('DEEPLINK_BILL_PAYMENT')
    .subscribe((link) => asked.push(link));
  const targets = TestBed.inject(LinkTargetsService);
  return {
    open,
    // The last value counts. With nothing collected this would be undefined and fail `toBeNull`,
    // so the stream has to deliver null on subscribing.
    asked: () => asked.at(-1),
    follow: (path: string, queryString = '') => targets.open({ host: '', url: '', path, queryString }, [line]),
  };
}

// `toString` is inherited by ordinary objects, so a plain lookup in the table of methods would
// find it. The service accepts own keys only and passes undefined.
test.each([
  ['creditCard', 'creditCard'],
  ['toString', undefined],
])(
  'a link to a bill passes the method %s to the bill widget, if the app knows it, until the user leaves the tab',
  async (method, known) => {
    const { asked, follow, open } = setUp(true);
    expect(await follow('/mobile/billing/pay', `amount=partial&enteredAmount=12&paymentmethod=${method}`)).toBe(true);
    expect(open).toHaveBeenCalledExactlyOnceWith(line, { component: 'BillingCardComponent' });
    const state = { amount: 'partial', enteredAmount: '12', selectedPaymentMethodName: known };
    expect(asked()).toEqual({ account: line, state });
    await TestBed.inject(Router).navigateByUrl('/perfil');
    expect(asked()).toBeNull();
  },
);

// A missing tab still gives true, because the account itself was opened.
test.each([
  ['to a tab that the account doesn’t have', false, true],
  ['during which the session ends', undefined, undefined],
])('a link %s passes nothing to the bill widget', async (_, isTabThere, end) => {
  const { asked, follow } = setUp(isTabThere);
  expect(await follow('/mobile/billing/pay')).toBe(end);
  expect(asked()).toBeNull();
});
