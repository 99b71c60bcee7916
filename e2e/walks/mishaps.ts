import type { Locator, Page } from '@playwright/test';
import type { Fault } from '../../sandbox/http/faults';
import { signedInUrl, signInHere, signOut } from '../app';
import { Customer, type ScreenName } from './customer';
import { openAccount } from './errands';
import { inBrowser, secondPurchases, stops, tellHidden } from './second-purchases';
import { type Way, ways } from './ways';

/** Problem that a test provokes once during a simulated purchase (a "walk"). */
export interface Mishap {
  /** Failure that the test causes for one of the app's requests. */
  fault?: Fault;
  pressesTwice?: true;
  /**
   * Page on which the problem occurs. `moment` says whether that is before or right after the customer presses the
   * button to continue.
   */
  at?: ScreenName;
  moment?: 'before' | 'after';
  happens?: (customer: Customer) => Promise<unknown>;
  /**
   * Request during which the problem occurs. The back end has handled it by then, unless `drop` says that it is lost.
   * `earlier` is the number of such requests that come before it.
   */
  during?: Pick<Fault, 'method' | 'path' | 'drop'> & { earlier?: number };
  /**
   * True if the customer then buys the same thing again, with another payment method if there is one, in place of
   * following the first payment to its end.
   */
  buysAgain?: true;
  /** True if the test needs a browser of its own, because it ends the browser's process. */
  endsBrowser?: true;
  /** Tells whether the simulated problem can occur during a purchase. By default it can occur during every purchase. */
  canOccurWith?: (way: Way) => boolean;
}

/** Requests that the app sends during a payment. A test makes one of them fail in a way that `failures` lists. */
const requests = {
  'the details': { method: 'GET', path: '/orderdetails' },
  'the order': { method: 'POST', path: '/purchaseorders' },
  'the payment': { method: 'PUT', path: '/purchaseorders' },
  'the purchase': { method: 'POST', path: '/acquiredoffers' },
  'the code': { method: 'POST', path: '/otp/' },
  'the state': { method: 'GET', path: 'attempt=' },
  'the enrolment': { method: 'POST', path: '/enrollments?' },
  'the transfer': { method: 'POST', path: '/securetransfer?' },
  'the printed card': { method: 'POST', path: '/rechargeclaim?' },
  'the additional package': { path: '/A1?' },
  'the additional package in Guatemala': { method: 'POST', path: '/paquenorvos/compra?' },
} as const satisfies Record<string, Pick<Fault, 'method' | 'path'>>;

const refusal = { message: 'Hoy no es posible.' };
const failures: Record<string, Omit<Fault, 'path'>> = {
  'is lost before it was handled': { drop: true },
  'is lost after it was handled': { drop: 'answer' },
  'is sent again by the browser': { drop: 'connection' },
  'is slow': { delay: 1500 },
  'is refused': { status: 409, body: refusal },
  'is refused without a word': { status: 400, body: {} },
  fails: { status: 500, body: refusal },
  'fails without a word': { status: 502, body: {} },
  'fails after it was handled': { status: 504, body: {}, drop: 'answer' },
};

/** Actions that the simulated customer can take on any page of a payment, such as going back. */
const moves: Record<string, Pick<Mishap, 'happens' | 'canOccurWith'>> = {
  'go back': { happens: inBrowser((page) => page.goBack()) },
  'go back and forward': {
    happens: inBrowser(async (page) => {
      await page.goBack();
      await page.goForward();
    }),
  },
  reload: { happens: inBrowser((page) => page.reload()) },
  'buy something else in another tab': { happens: buyInAnotherTab, canOccurWith: (way) => Boolean(somethingElse(way)) },
  'open another account in another tab': {
    happens: openOtherAccount,
    canOccurWith: ({ errand }) => errand.user === 'elena',
  },
  'let somebody else in in another tab': { happens: signOtherCustomerIn },
  'sign out and in again in another tab': { happens: signInAgainInAnotherTab },
  'need a new token': { happens: async ({ sandbox }) => sandbox.expireTokens() },
  'lose their session': { happens: async ({ sandbox }) => sandbox.expireTokens({ sessions: true }) },
};

/**
 * Elements that impatient customers tap while a request of their payment has no answer yet, and the
 * pages that have them.
 */
const taps: Record<string, { target: (customer: Customer) => Locator; screens: readonly ScreenName[] }> = {
  'another method': {
    target: ({ page, way }) => page.locator('.leads-on:visible').filter({ hasNotText: way.label }).first(),
    screens: ['choice'],
  },
  'the way back': {
    target: ({ page }) => page.getByRole('button', { name: 'Volver' }).locator('visible=true').last(),
    screens: ['choice', 'cardStep', 'accountStep', 'bankForm', 'verification', 'qr'],
  },
  'the same button again': {
    target: ({ page }) => page.locator('ion-button:visible').last(),
    screens: ['cardStep', 'accountStep', 'bankForm', 'verification', 'code', 'progress', 'qr'],
  },
};

export const noMishap: Mishap = {};

export const mishaps: Readonly<Record<string, Mishap>> = {
  'they press twice': { pressesTwice: true },
  'scripts come late': { fault: { path: '.js', delay: 300 } },
  ...Object.fromEntries(
    Object.entries(requests).flatMap(([request, address]) =>
      Object.entries(failures).map(([fails, how]) => [
        `${request} ${fails}`,
        { fault: { ...address, ...how, times: 1 } },
      ]),
    ),
  ),
  ...Object.fromEntries(
    stops.flatMap((at) =>
      Object.entries(moves).flatMap(([move, how]) => [
        [`they ${move} at "${at}"`, { at, moment: 'before', ...how }],
        [`they ${move} right after pressing at "${at}"`, { at, moment: 'after', ...how }],
      ]),
    ),
  ),
  ...Object.fromEntries(
    Object.entries(taps).flatMap(([what, { target, screens }]) =>
      screens.map((at): [string, Mishap] => [
        `they tap ${what} while a request is out at "${at}"`,
        { at, moment: 'after', happens: (customer) => tapOn(customer, target(customer)) },
      ]),
    ),
  ),
  ...secondPurchases,
};

/**
 * Whether the problem can occur during a simulated purchase. `met` contains the pages and requests of that purchase.
 */
export function canOccur({ at, fault, during = fault }: Mishap, met: readonly string[]): boolean {
  if (at) return met.includes(at);
  return !during || met.some((one) => one.startsWith(during.method ?? '') && one.includes(during.path));
}

/**
 * Taps where an element is until all requests are answered, and once more after that. Like a finger, the taps hit any
 * element that is there by then, such as an overlay or the next page.
 */
async function tapOn(customer: Customer, target: Locator): Promise<void> {
  const box = await target.boundingBox({ timeout: 500 }).catch(() => null);
  if (!box) return;
  const tap = () => customer.page.mouse.click(box.x + box.width / 2, box.y + box.height / 2);
  const pause = (time: number) => new Promise((done) => setTimeout(done, time));
  for (let taps = 0; taps < 30 && customer.isWaiting; taps++) {
    await tap();
    await pause(100);
  }
  // Wait until the next page is opening.
  await pause(400);
  await tap();
}

/** Runs `work` in a second browser tab. */
async function inAnotherTab({ context }: Customer, work: (other: Page) => Promise<unknown>): Promise<void> {
  const theirs = context.pages();
  await tellHidden(theirs, true);
  const other = await context.newPage();
  await other.goto('/');
  await work(other);
  await other.close();
  await tellHidden(theirs, false);
}

function openOtherAccount(customer: Customer): Promise<void> {
  return inAnotherTab(customer, (page) => openAccount(page, 'Hogar Triple'));
}

/** Signs another customer in, using a second browser tab. */
async function signOtherCustomerIn(customer: Customer): Promise<void> {
  const other = customer.way.errand.user === 'diego' ? 'ana' : 'diego';
  await inAnotherTab(customer, (page) => changeSession(page, other));
  customer.isSignedOut = true;
}

function signInAgainInAnotherTab(customer: Customer): Promise<void> {
  return inAnotherTab(customer, async (page) => {
    await changeSession(page, customer.way.errand.user);
    // Read the second browser tab, because it may show the outcome of the payment.
    await customer.readTab(page);
  });
}

async function changeSession(page: Page, user: string): Promise<void> {
  await signOut(page);
  await signInHere(page, `${user}@kelda.test`);
  await page.waitForURL(signedInUrl);
}

/** Buys something else in a second browser tab. */
async function buyInAnotherTab(customer: Customer): Promise<void> {
  const { way, sandbox } = customer;
  const other = somethingElse(way);
  if (!other) return;
  await inAnotherTab(customer, async (page) => {
    await new Customer(page.context(), page, sandbox, other, {}).getIt();
    // Let the customer read the outcome there. Otherwise the first tab would tell it again.
    await page.waitForTimeout(2000);
  });
}

/** Chooses what the same customer can buy next in the test: another kind of purchase, with another payment method. */
const somethingElse = ({ country, errand, kind, method }: Way): Way | undefined =>
  ways.find(
    (other) =>
      other.country === country && other.errand.user === errand.user && other.kind !== kind && other.method !== method,
  );
