import type { Disposable, Page } from '@playwright/test';
import type { Customer, ScreenName } from './customer';
import type { Mishap } from './mishaps';
import type { Way } from './ways';

type Request = NonNullable<Mishap['during']>;

/** Requests between the press that pays and the summary. Those in `charging` may charge the customer. */
const order: Request = { method: 'POST', path: '/purchaseorders' };
const payment: Request = { method: 'PUT', path: '/purchaseorders' };
const charging: Readonly<Record<string, Request>> = {
  'the payment': payment,
  'the confirmation': { ...payment, earlier: 1 },
  'the purchase': { method: 'POST', path: '/acquiredoffers' },
  'the transfer': { method: 'POST', path: '/securetransfer?' },
  'the additional package': { method: 'GET', path: '/A1?' },
  'the additional package in Guatemala': { method: 'POST', path: '/paquenorvos/compra?' },
};
const requests: Readonly<Record<string, Request>> = {
  'the order': order,
  ...charging,
  "the payment on the bank's page": { method: 'POST', path: '/processor/' },
  'the state': { method: 'GET', path: 'attempt=' },
};

/** Runs a command of the browser. A failure is ignored, because the command may be rejected while a page is loading. */
export const inBrowser =
  (move: (page: Page) => Promise<unknown>) =>
  ({ page }: Customer) =>
    move(page).catch(() => undefined);

const reload = inBrowser((page) => page.reload());

/** Ways in which customers lose sight of a payment. */
const interruptions: Readonly<Record<string, Pick<Mishap, 'happens' | 'endsBrowser'>>> = {
  'they reload': { happens: reload },
  'they reload twice': {
    happens: async (customer) => {
      await reload(customer);
      await customer.waitForMessage();
      await reload(customer);
    },
  },
  'they go back': { happens: inBrowser((page) => page.goBack()) },
  'they open another tab': { happens: continueInAnotherTab },
  'the phone ends the app': { happens: (customer) => customer.restartBrowser(), endsBrowser: true },
};

const during = (request: string, { drop, ...when }: Request, kinds = Object.keys(interruptions)) =>
  kinds.map((kind): [string, Mishap] => [
    `${kind} during ${request}${drop ? ', which is lost' : ''}, and buy again`,
    { during: { drop, ...when }, ...interruptions[kind] },
  ]);

/** Pages of a payment on which customers may stop. */
export const stops = [
  'choice',
  'cardStep',
  'accountStep',
  'bankForm',
  'verification',
  'code',
  'outside',
  'progress',
  'qr',
] as const satisfies readonly ScreenName[];

/**
 * Mishaps after which customers buy the same thing again, because they can't see that they have paid. The app has to
 * tell them before they pay twice, and must not hinder those who weren't charged.
 */
export const secondPurchases: Readonly<Record<string, Mishap>> = Object.fromEntries(
  [
    ...Object.entries(requests).flatMap(([name, request]) => during(name, request)),
    ...Object.entries(charging).flatMap(([name, request]) =>
      during(name, { ...request, drop: 'request' }, ['they reload', 'the phone ends the app']),
    ),
    ...stops.map((at): [string, Mishap] => [`they leave "${at}" without paying, and buy again`, { at }]),
    ['they leave "qr" after paying in the app of their bank, and buy again', { at: 'qr', happens: payQrCode }] as const,
  ].map(([name, mishap]) => [name, { moment: 'before', ...mishap, buysAgain: true, canOccurWith: canRepeat }]),
);

/** Whether a purchase can be made twice. Printed cards and the enrolment in automatic payment can't. */
function canRepeat({ errand }: Way): boolean {
  return !errand.received;
}

function payQrCode(customer: Customer): Promise<void> {
  return customer.payQrCode();
}

export async function continueInAnotherTab(customer: Customer): Promise<void> {
  const { context } = customer;
  await tellHidden(context.pages(), true);
  const other = await context.newPage();
  await other.goto('/');
  customer.useApp(other);
}

/** Scripts that tell browser tabs in the background that they are hidden, whichever page they load. */
const hidingScripts = new WeakMap<Page, Disposable>();

/** Tells pages whether they are in the background, because a headless browser doesn't do that. */
export async function tellHidden(pages: readonly Page[], isHidden: boolean): Promise<void> {
  const tell = (hidden: boolean) => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  const told = pages.map(async (page) => {
    await hidingScripts.get(page)?.dispose();
    if (isHidden) hidingScripts.set(page, await page.addInitScript(tell, true));
    await page.evaluate(tell, isHidden);
  });
  // Ignore pages that can't be told, because they are loading. Some answer only once they have loaded.
  const limit = new Promise((resolve) => setTimeout(resolve, 1000));
  await Promise.race([Promise.allSettled(told), limit]);
}
