/*
 * Checks what the survey and engagement services send to the device, and that nothing of one user
 * reaches the next. A simulated device records the calls, and the tests filter them by facility
 * and compare their arguments. User, account and payment flow are set through the shared state
 * services before the service under test is called, and ending the session state stands for a
 * sign-out.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { SimulatedDevice } from '@platform/simulated/simulated-device';
import { simulatedPlatform } from '@platform/simulated/simulated-platform';
import { DataService } from '../state/data.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { PurchaseStateService } from '../state/purchase-state.service';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { userUUID } from '../storage/stored-keys';
import { EngagementService } from './engagement.service';
import { SurveyService } from './survey.service';

let device: SimulatedDevice;
/**
 * Reads the device variable at the time of the call, so it sees the device of the current test,
 * with its calls in the order they were made.
 */
const callsOf = (facility: string) => device.calls.filter((call) => call.facility === facility);

beforeEach(() => {
  device = new SimulatedDevice();
  // A new object for each test, so a test may change it without affecting the others.
  const settings = {
    countryCode: 'NI',
    appVersion: '9.1',
    isBrowserBuild: 'false',
    platformBuild: 'android',
    medalliaSdkEnabled: 'true',
    medalliaAndroidFormId: 'form-a',
    medalliaIosFormId: 'form-i',
  };
  TestBed.configureTestingModule({
    providers: [...simulatedPlatform(device), { provide: SETTINGS, useValue: settings }],
  });
});
// The survey values sit on the global window, which a new test module doesn't reset.
afterEach(() => delete window.quorvel);

test('removes the user’s data from the survey service at the end of a session', () => {
  const survey = TestBed.inject(SurveyService);
  const data = TestBed.inject(DataService);
  // Each survey call here has a name and a value as arguments. A later call for the same name
  // overrides the earlier one, so this gives the value last sent for each parameter.
  const parameters = () => Object.fromEntries(callsOf('survey').map(({ args }) => args));

  userUUID.set('user-1');
  TestBed.inject(SignInWayService).store({ method: 'email' });
  data.selectedAccount.set({ businessUnit: 'mobile', msisdn: '50588', billingType: 'PRE', partyType: 'business' });
  survey.setMedaliaFormData();
  survey.set('transaction_result', 'SUCCESS');
  expect(window.quorvel?.nps).toMatchObject({ account_number: '50588', client_type: 'PREPAID', b2b_flag: '1' });
  expect(parameters()).toMatchObject({
    quorvel_nps_account_number: '50588',
    quorvel_nps_transaction_result: 'SUCCESS',
  });

  TestBed.inject(SessionState).end();
  // `toEqual` is strict on purpose: only the values that come from the app and its settings may
  // remain after the session.
  expect(window.quorvel?.nps).toEqual({ channel_type: 'APP', app_version: '9.1', country: 'NI' });
  // On the device, the parameters are overwritten with the text `null` instead of disappearing.
  expect(parameters()).toMatchObject({
    quorvel_nps_uuid: 'null',
    quorvel_nps_account_number: 'null',
    quorvel_nps_b2b_flag: 'null',
    quorvel_nps_transaction_result: 'null',
  });

  userUUID.set('user-2');
  survey.setMedaliaFormData();
  expect(window.quorvel?.nps).toMatchObject({ uuid: 'user-2' });
  // The second user has not selected an account, so a number here could only come from the first
  // user.
  expect(window.quorvel?.nps).not.toHaveProperty('account_number');
});

test.each([
  ['android', 'form-a'],
  ['ios', 'form-i'],
] as const)('opens the survey for %s with the form %s, after its parameters are set', (platformBuild, form) => {
  // The platform is changed before the survey service is first injected, so the service can't have
  // seen the default `android`.
  Object.assign(TestBed.inject(SETTINGS), { platformBuild });
  TestBed.inject(SurveyService).openForm();
  const calls = callsOf('survey');
  // The form has to be the last call, which proves that the parameter checked below was sent
  // before it.
  expect(calls.at(-1)).toMatchObject({ call: 'showForm', args: [form] });
  expect(calls).toContainEqual(expect.objectContaining({ args: ['quorvel_nps_channel_type', 'APP'] }));
});

test('the engagement profile comes from the account list, with its first number if the user has no phone', () => {
  // The flags compare exact words: `PRE` is not `prepaid`, so that flag stays false, while the
  // second account sets `home` and `hybrid`.
  TestBed.inject(DataService).accountList.set([
    { businessUnit: 'mobile', msisdn: '50588', billingType: 'PRE', partyType: 'individual' },
    { businessUnit: 'home', billingType: 'hybrid' },
  ]);
  TestBed.inject(EngagementService).setAppBoyData({ currentUserUUID: 'user-1', gender: 'Female' });
  expect(callsOf('engagement')[0].args[0]).toMatchObject({
    userId: 'user-1',
    gender: 'f',
    phoneNumber: '+50588',
    attributes: { home: true, prepaid: false, hybrid: true, b2c_customer: true, b2b_customer: false },
  });
});

test('counts unread cards only for the user that they belong to', async () => {
  const engagement = TestBed.inject(EngagementService);
  device.contentCards = [{ viewed: false }, { viewed: true }];
  // The stored id must match the profile's id. Otherwise the service neither marks the user as
  // known to the engagement service nor asks for the cards.
  userUUID.set('user-1');
  engagement.setAppBoyData({ currentUserUUID: 'user-1' });
  // The count arrives only after the profile promise has resolved, so the test has to wait for it.
  await vi.waitFor(() => expect(engagement.unviewedCardCount()).toBe(1));

  // A second instance imitates a reload. It sends no profile, but may count because the stored
  // mark still names `user-1`.
  const afterReload = TestBed.runInInjectionContext(() => new EngagementService());
  afterReload.getUnviewedCardCount();
  await vi.waitFor(() => expect(afterReload.unviewedCardCount()).toBe(1));

  userUUID.remove();
  TestBed.inject(SessionState).end();
  // Without a stored user id the cards are ignored. Afterwards `user-2` has an id, but no profile
  // was sent for them, so the cards may still be those of `user-1`.
  engagement.getUnviewedCardCount();
  userUUID.set('user-2');
  engagement.getUnviewedCardCount();
  expect(engagement.unviewedCardCount()).toBeUndefined();
});

test('reports the outcome of a bill payment only in that payment flow', () => {
  const engagement = TestBed.inject(EngagementService);
  // Dropped, because no bill payment is in progress yet. The top-up event isn't about an invoice
  // and passes regardless of the flow.
  engagement.callAppboyEvent('Braze Invoice Payment Failed');
  engagement.callAppboyEvent('Braze Topup Clicked');
  TestBed.inject(PurchaseStateService).setPaymentFlow('factura');
  engagement.callAppboyEvent('Braze Invoice Payment Succeeded');
  expect(callsOf('engagement').map(({ args }) => args[0])).toEqual([
    'Braze Topup Clicked',
    'Braze Invoice Payment Succeeded',
  ]);
});
