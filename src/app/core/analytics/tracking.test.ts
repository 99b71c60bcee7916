/*
 * Checks which properties `TrackingService` puts into events and page views, and how they change
 * with the selected account and the state of a purchase. The state services are the real ones,
 * while `SegmentService` is replaced by a stub whose mocks record what would be sent. Before each
 * test, `beforeEach` builds new services and fills the account list. A test then selects an
 * account where it matters, calls the service and reads the last recorded call. One test covers
 * `getErrorSegmentObject`, which needs none of these services.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { webPlatform } from '@platform/web';
import type { BillPayment, PackagePurchase } from '../payment/payment';
import type { UserAccount } from '../records/account';
import { DataService } from '../state/data.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SETTINGS } from '../settings';
import { getErrorSegmentObject } from './failure-fields';
import { ownJourney } from './journeys';
import { SegmentService } from './segment.service';
import { TrackingService } from './tracking.service';

const line: UserAccount = {
  businessUnit: 'mobile',
  msisdn: '50760001111',
  billingAccountId: 'b-1',
  billingType: 'PREPAGO',
  planId: 'plan-1',
  planName: 'sol',
  customerAccountId: 'c-1',
  partyType: 'business',
  partyRole: 'VERIFIED',
  b2bUserRole: 'admin',
  segment: 'pyme',
};
/**
 * Has no `planId`, so it adds nothing to the list of all plan ids. While it is selected,
 * `planId()` returns an empty object even though the list contains mobile lines with plans.
 */
const home: UserAccount = { businessUnit: 'convergent', billingAccountId: 'h-1', homeid: 'casa', billingType: 'TEMP' };

/**
 * The values follow from the setup: `version` and `segment_source_name` from the settings,
 * `connection_type` from the stub, and the method and provider from the stored sign-in way.
 */
const common = {
  authentication_method: 'email',
  authentication_provider: 'norvoId',
  authentication_type: 'newSession',
  screen_path: '',
  screen_name: '',
  prev_screen: '/',
  prev_page: '/',
  version: '9.1',
  segment_source_name: 'PA',
  connection_type: '',
};
const business = { b2b_user_role: 'admin', b2b_segment: 'pyme', verification_status: 'VERIFIED' };
/**
 * The keys are written out with `undefined` because the first test compares entries, where a key
 * without a value still counts.
 */
const noBusiness = { b2b_user_role: undefined, b2b_segment: undefined, verification_status: undefined };

let tracking: TrackingService;
let data: DataService;
const setTracking = vi.fn();
const setPage = vi.fn();
/**
 * A function, because the last call must be read after the event has been sent. The mocks are
 * shared by all tests, so a test that sends nothing would see an earlier test's call.
 */
const lastProperties = () => setTracking.mock.lastCall?.[0].properties;

beforeEach(() => {
  const segment = { setTracking, setPage, getNetworkType: () => '' };
  TestBed.configureTestingModule({
    providers: [
      ...webPlatform,
      { provide: SETTINGS, useValue: { countryCode: 'PA', appVersion: '9.1', isBrowserBuild: 'true' } },
      { provide: SegmentService, useValue: segment },
    ],
  });
  tracking = TestBed.inject(TrackingService);
  data = TestBed.inject(DataService);
  TestBed.inject(SignInWayService).store({ method: 'email', provider: 'norvoId' });
  // The third account differs from the first only in its plan, so the list yields `plan-1` and
  // `plan-2` when no account is selected.
  data.accountList.set([line, home, { ...line, planId: 'plan-2' }]);
});

describe('an analytics event', () => {
  test.each<[string, UserAccount | undefined, object]>([
    [
      'the selected line',
      line,
      {
        ...common,
        journey: 'login',
        msisdn: '50760001111',
        business_category: 'mobile',
        plan_type: 'Prepaid',
        plan_category: 'mobile',
        mobile_contract_id: 'b-1',
        customer_account_id: 'c-1',
        party_type: 'business',
        ...business,
        plan_id: 'plan-1',
      },
    ],
    [
      'the selected home account',
      home,
      {
        ...common,
        journey: 'login',
        msisdn: 'typed',
        contract_id: 'h-1',
        home_id: 'casa',
        business_category: 'home',
        plan_type: 'temp',
        plan_category: 'convergent',
        home_contract_id: 'h-1',
        customer_account_id: undefined,
        party_type: undefined,
        ...noBusiness,
      },
    ],
    [
      'all lines if no account is selected',
      undefined,
      { ...common, journey: 'login', msisdn: 'typed', plan_id: ['plan-1', 'plan-2'] },
    ],
  ])('contains data about %s, always in the same order', (_, account, expected) => {
    data.selectedAccount.set(account);
    tracking.segmentTrack('Login Attempted', { journey: 'login', msisdn: 'typed' });
    // Comparing entries instead of objects makes the order of the keys count. For the line,
    // `msisdn` keeps the place it got from the event's own properties, but its value `typed` is
    // overwritten by the account's number. The home account supplies no `msisdn`, so `typed`
    // remains.
    expect(Object.entries(lastProperties())).toEqual(Object.entries(expected));
  });

  test('contains the selected line’s plan id, but no other account data, if it is about neither an account nor the user', () => {
    data.selectedAccount.set(line);
    tracking.segmentTrack('Menu Opened', {}, 'nobody');
    expect(lastProperties()).toEqual({ ...common, plan_id: 'plan-1' });
  });

  test('describes another account than the selected one if that is its subject', () => {
    data.selectedAccount.set(line);
    tracking.segmentTrack('Service Deleted', {}, home);
    // The plan id still belongs to the selected line: `about` changes the account properties, but
    // `planId()` reads the selected account.
    expect(lastProperties()).toMatchObject({ home_id: 'casa', plan_id: 'plan-1' });
  });

  test('contains the plan id and the user’s role in a business, but no other account data, if its subject is "user"', () => {
    data.selectedAccount.set(line);
    tracking.segmentTrack('Profile Loaded', { msisdn: 'typed' }, 'user');
    expect(lastProperties()).toEqual({ ...common, msisdn: 'typed', ...business, plan_id: 'plan-1' });
  });
});

test('an event with account details names the screen by its whole path', () => {
  data.selectedAccount.set(line);
  tracking.segmentTrackWithAccountDetails('Logout Attempted', { journey: 'login' });
  // `segmentTrackWithAccountDetails` sends the path as `screen_name` and leaves out `screen_path`,
  // so that key must be absent here too.
  const { screen_path: _, ...rest } = common;
  expect(lastProperties()).toEqual({ ...rest, ...business, journey: 'login', plan_id: 'plan-1' });
});

test('an order event prefers its own properties to the common ones, and omits empty ones', () => {
  data.selectedAccount.set(line);
  // The zeros show the difference between the two arguments: `fee: 0` in the first is kept,
  // because only empty texts are dropped there, while `tax: 0` in the second is dropped as falsy.
  tracking.callSegmentWithCommonProp('Checkout Started', { plan_name: 'x', fee: 0, a: '' }, { tax: 0, b: 1 }, true);
  expect(lastProperties()).toMatchObject({
    plan_type: 'PREPAGO',
    plan_id: 'B-1',
    plan_name: 'x',
    product_category: 'topup card',
    journey: 'purchases',
    msisdn: '50760001111',
    fee: 0,
    b: 1,
  });
  // `toMatchObject` ignores additional keys, so the absence of the omitted ones needs its own
  // checks.
  expect(lastProperties()).not.toHaveProperty('a');
  expect(lastProperties()).not.toHaveProperty('tax');
});

test.each<[string, (purchase: PurchaseStateService) => void]>([
  ['purchases', () => undefined],
  ['bill payment', (purchase) => purchase.setPaymentFlow('factura')],
  ['recurrent payments', (purchase) => purchase.setPaymentFlow('autopayment')],
  ['third_purchases', (purchase) => purchase.setOtherLine('50760002222')],
])('events about an order say in "journey" what the user is doing: "%s"', (journey, prepare) => {
  data.selectedAccount.set(line);
  prepare(TestBed.inject(PurchaseStateService));
  tracking.callSegmentWithCommonProp('Checkout Started', {});
  expect(lastProperties().journey).toBe(journey);
});

test('events about several bills, or about a package that renews itself, have their own value of "journey"', () => {
  data.selectedAccount.set(line);
  // With another line set, the journey from the purchase state is `third_purchases`. A different
  // result below therefore comes from `ownJourney`, whose properties are spread later and replace
  // it.
  TestBed.inject(PurchaseStateService).setOtherLine('50760002222');
  const bill: BillPayment = {
    paymentFlowName: 'factura',
    selectedAccountNumber: '1',
    enteredAmount: 5,
    isPartialPayment: false,
    segmentInvoiceAmount: 5,
    purchaseOrderDetail: {},
    config: {},
  };
  const journeyOf = (payment: BillPayment | PackagePurchase) => {
    tracking.callSegmentWithCommonProp('Order Details Loaded', {}, ownJourney(payment));
    return lastProperties().journey;
  };
  expect(journeyOf(bill)).toBe('third_purchases');
  // A single invoice is enough for this value.
  expect(journeyOf({ ...bill, invoices: { home: ['F1'], mobile: [] } })).toBe('multiple bill payment');
  const offer: PackagePurchase = {
    paymentFlowName: 'compras',
    selectedAccountNumber: '1',
    packageInfo: {},
    renews: true,
  };
  expect(journeyOf(offer)).toBe('recurrent purchases');
  // A number of another line takes precedence over `renews`, which is still true in this copy.
  expect(journeyOf({ ...offer, thirdPartyNumber: '2' })).toBe('third_purchases');
});

test.each<[UserAccount, object]>([
  [line, { name: 'Prepaid', plan_type: 'Prepaid', plan_id: 'plan-1' }],
  [
    { ...line, billingType: 'pospago' },
    { name: 'Other', plan_type: 'pospago', mobile_contract_id: 'b-1' },
  ],
  [home, { name: 'Home', plan_type: 'temp', contract_id: 'h-1', plan_category: 'home' }],
])("the kind of account decides the name of a tab's page view (%#)", (account, expected) => {
  // The account is both selected and passed on, because the name and account properties come from
  // the argument but the plan id from the selection.
  data.selectedAccount.set(account);
  tracking.setSegmentPageTracking(account, 'Home', 'Prepaid', 'Other');
  expect(setPage.mock.lastCall?.[0]).toMatchObject(expected);
  // Checks the key itself, since the match above would accept a surplus `plan_id` for the home
  // account.
  expect('plan_id' in setPage.mock.lastCall?.[0]).toBe(account !== home);
});

// A status of 0 is kept and not treated as missing. In the second row, the message inside `error`
// wins over the outer one, and the type falls back to `error`.
test.each([
  [{ status: 0, statusText: 'Unknown Error', message: 'offline' }, 0, 'Unknown Error', 'offline'],
  [{ statusCode: 404, error: { message: 'No existe' }, message: 'x' }, 404, 'error', 'No existe'],
  [undefined, '', 'error', ''],
])('reads id, type and message of a failure (%#)', (failure, id, type, message) => {
  expect(Object.values(getErrorSegmentObject(failure))).toEqual([id, type, message]);
});

test('postpones the product list event until the section has a name', () => {
  const purchase = TestBed.inject(PurchaseStateService);
  // Calls recorded by earlier tests would otherwise make the next expectation fail.
  setTracking.mockClear();
  tracking.productListViewSegment();
  expect(setTracking).not.toHaveBeenCalled();

  purchase.setSection('Paquetes');
  // Set after the event was postponed, yet expected in it: only the fact that an event is owed is
  // stored, and its properties are read when it is sent.
  purchase.setOtherLine('50760002222');
  tracking.sendOwedProductList();
  expect(lastProperties()).toMatchObject({ category: 'Paquetes', destination_msisdn: '50760002222' });
});
