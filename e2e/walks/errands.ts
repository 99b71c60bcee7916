/*
 * Describes what customers can buy or pay in a browser walk: who goes, which purchase the sandbox
 * should expect, and which clicks lead to the payment. Small builders return functions of the
 * world, so that customers, prices and country rules are read only when a walk runs, and the table
 * of errands combines them, partly by spreading one errand into another. An errand has a sandbox
 * side and a page side that are written separately, so both must mean the same offer, line and
 * amount. Where an errand has a step that prepares the world, it changes the shared state and has
 * to run before the page steps.
 */
import type { Page } from '@playwright/test';
import type { PaymentMethodCode } from '@core/names/payments';
import type { PaymentMethodMap } from '@core/records/orders';
import { countryRules } from '../../src/app/core/names/countries';
import { factsOf, price } from '../../sandbox/countries';
import { additionalPurchase } from '../../sandbox/offers/additional-packages';
import { numberOf } from '../../sandbox/payments/purchases';
import { brandOf, maskedCardNumber } from '../../sandbox/world/bank';
import { offers } from '../../sandbox/world/catalogue';
import type { Line } from '../../sandbox/world/lines';
import type { Charge, Purchase } from '../../sandbox/world/purchase-types';
import type { WalletDemand, World } from '../../sandbox/world/world';
import { choosePackage, inView, openTab, openTopUps, startBillPayment } from '../purchases';

/** Something that a customer wants to buy or pay, with the way to the first step of its payment. */
export interface Errand {
  /**
   * Key of the customer in the world. The purchase builders get the same key as an argument of
   * their own, so change both together.
   */
  user: string;
  /**
   * Returns what the customer buys, so that the sandbox can list the payment methods for it. Undefined if the country
   * doesn't offer it.
   */
  purchase: (world: World) => Purchase | undefined;
  /** Selects the payment methods to try. By default, all that are offered are tried. */
  methods?: (offered: PaymentMethodMap) => PaymentMethodCode[];
  /** Changes the state of the sandbox before the customer begins. */
  prepare?: (world: World) => void;
  /**
   * Leads the page up to the payment. The result is unknown so that any helper fits, whatever its
   * promise resolves to.
   */
  begin: (page: Page, world: World) => Promise<unknown>;
  /** Selector of the button that pays at one tap, to press in place of a payment method. */
  oneTapButton?: string;
  optionToCheck?: string;
  /**
   * Returns what the customer has received, each thing as a charge of 0. Needed only if the app charges nothing, as for
   * a top-up with the code of a printed card.
   */
  received?: (world: World) => Charge[];
}

/**
 * Takes the first line to stand for the customer. An unknown user and a customer without lines
 * both end in the error, because the optional chaining gives undefined for either.
 */
const ownLine = (world: World, user: string): Line => {
  const line = world.customer(user)?.lines[0];
  if (!line) throw new Error(`${user} has no line`);
  return line;
};

const packageOf =
  (id: string, user: string, receiver = user, kind: Purchase['kind'] = 'packets') =>
  (world: World): Purchase | undefined => {
    // An id that isn't in the catalogue gives undefined, which reads the same as a country without
    // the offer, so a mistyped id raises no error here.
    const offer = offers.find((known) => known.id === id);
    const customer = world.customer(user);
    if (!offer || !customer) return undefined;
    // The results keep the order of the names: first the line of the buyer, then that of the
    // receiver, which are the same unless a receiver is given. A receiver without a line throws.
    const [line, target] = [user, receiver].map((name) => ownLine(world, name));
    return { kind, customer, line, receiver: target, amount: price(world.country, offer.dollars), offer };
  };

const topUpOf =
  (user: string, receiver = user) =>
  (world: World): Purchase | undefined => {
    const customer = world.customer(user);
    const [line, target] = [user, receiver].map((name) => ownLine(world, name));
    // An unknown user has already thrown in ownLine, so the check of customer here only satisfies
    // the type checker. The 2 goes with the first radio button, which chooseAmount selects.
    return customer && { kind: 'topups', customer, line, receiver: target, amount: price(world.country, 2) };
  };

const billOf =
  (user: string) =>
  (world: World): Purchase | undefined => {
    const customer = world.customer(user);
    const line = ownLine(world, user);
    // A line without a bill gives an amount of 0, not undefined, so the errand still counts as
    // offered.
    return customer && { kind: 'invoices', customer, line, receiver: line, amount: line.bill?.total ?? 0 };
  };

/** Limits a purchase to the countries that have it. */
const ifAvailable =
  (has: (world: World) => boolean, purchase: Errand['purchase']): Errand['purchase'] =>
  (world) =>
    has(world) ? purchase(world) : undefined;

/**
 * The rules come from the source of the app itself, so the errands depend on the same table as the
 * app.
 */
const rulesOf = ({ country }: World) => countryRules[country];

/**
 * Ignores what is offered: the wanted names come back even where the country doesn't list them.
 */
const onlyMethods =
  (...wanted: PaymentMethodCode[]): Errand['methods'] =>
  () =>
    wanted;

/**
 * The number is always that of carla, so an errand that uses this step must name carla as the
 * receiver of its purchase.
 */
async function enterOtherNumber(page: Page, world: World): Promise<void> {
  await inView(page, '#phoneNo').fill(ownLine(world, 'carla').account.displayId ?? '');
  await inView(page, '#thirdPartyContinueBtn').click();
}

/**
 * The label has to belong to offer 1001, which the errands that begin this way expect.
 */
const chooseSmallPackage = (page: Page) => choosePackage(page, 'Internet 1 GB');

async function chooseAmount(page: Page): Promise<void> {
  await inView(page, '#radioItemValue0').check();
  await inView(page, '#moveTopayment').click();
}

/** Opens one of several accounts, from their list or from the header of another account. */
export async function openAccount(page: Page, name: string): Promise<void> {
  const header = inView(page, '#openAccountsNoHeaderTitle');
  // Waits for whichever of the two screens appears, because count() below answers at once without
  // waiting. Taking the first match avoids the error of strict mode if both are there.
  await header.or(inView(page, '#openAccounts0')).first().waitFor();
  // Without a header the page shows the list, where one click opens the account.
  if (!(await header.count())) return page.getByRole('button', { name }).click();
  // The wanted account is already open, so there is nothing to switch.
  if ((await header.innerText()).includes(name)) return;
  await header.click();
  await page.locator('ion-modal').getByRole('button', { name }).click();
  // The next step must not start while the dialog is still closing over the page.
  await page.locator('ion-modal').waitFor({ state: 'detached' });
}

/**
 * The overrides stand after the spread, so they replace any methods and preparation of the given
 * errand.
 */
const walletErrand = (demand: WalletDemand, errand: Errand): Errand => ({
  ...errand,
  // Ignoring case matches names such as norvoMoney and Async_NorvoMoney_Inv alike. The list is
  // empty where the country offers none of them.
  methods: (offered) => methodsIn(offered).filter((method) => /norvoMoney/i.test(method)),
  prepare: (world) => (world.wallet = demand),
});

const oneTapErrand = (oneClick: World['oneClick'], method: PaymentMethodCode, errand: Errand): Errand => ({
  ...errand,
  methods: onlyMethods(method),
  prepare: (world) => (world.oneClick = oneClick),
  oneTapButton: '#oneClickPay',
});

/**
 * Lists the names of the offered methods. Entries without a value add nothing: a map with
 * creditCard and an undefined coreBalance gives just creditCard.
 */
export const methodsIn = (offered: PaymentMethodMap): PaymentMethodCode[] =>
  Object.values(offered).flatMap((method) => method?.paymentMethodName ?? []);

/**
 * This errand and the next two are shared: the table spreads them into variants while it is being
 * built, so they must stand above it, and a change here reaches those variants too.
 */
const buyPackage: Errand = { user: 'ana', purchase: packageOf('1001', 'ana'), begin: chooseSmallPackage };
const buyOnPlan: Errand = { user: 'bruno', purchase: packageOf('1001', 'bruno'), begin: chooseSmallPackage };
const payOwnBill: Errand = { user: 'bruno', purchase: billOf('bruno'), begin: startBillPayment };

/**
 * The keys are parts of the names in fixed-walks.ts, so rename them in both places. The spread at
 * the end adds six errands: three demands of the wallet, each for a package and for a bill.
 */
export const errands: Readonly<Record<string, Errand>> = {
  'a package': buyPackage,
  'a package on a plan': buyOnPlan,
  'a package on a hybrid line': { user: 'carla', purchase: packageOf('1001', 'carla'), begin: chooseSmallPackage },
  'a free package': {
    user: 'ana',
    purchase: packageOf('1006', 'ana'),
    begin: (page) => choosePackage(page, 'Regalo 500 MB'),
  },
  'a package for another line': {
    user: 'ana',
    purchase: packageOf('1001', 'ana', 'carla'),
    begin: async (page, world) => {
      await openTab(page, 'Consumos');
      await inView(page, '#thirdPartyStartBtn').click();
      await enterOtherNumber(page, world);
      await page.getByRole('button', { name: /^Internet 1 GB/ }).click();
    },
  },
  'a package on one of several accounts': {
    user: 'elena',
    purchase: packageOf('1001', 'elena'),
    methods: onlyMethods('creditCard', 'coreBalance'),
    begin: async (page) => {
      // The purchase expects the first line of elena, so the account opened here has to be the one
      // with that line.
      await openAccount(page, 'Prepago');
      await chooseSmallPackage(page);
    },
  },
  'a package that shall renew itself': {
    user: 'ana',
    purchase: packageOf('1004', 'ana', 'ana', 'autopackets'),
    // Keeps the methods that can be charged again. Each name is looked up as a key of the map, so
    // this relies on keys and names being equal.
    methods: (offered) => methodsIn(offered).filter((method) => offered[method]?.isRecurrent),
    begin: async (page) => {
      await openTab(page, 'Compras');
      await inView(page, 'kelda-recharge-type').getByRole('button', { name: 'Paquetes semanales y mensuales' }).click();
      await page.getByRole('button', { name: /Internet 12 GB/ }).click();
    },
    optionToCheck: 'Renovación automática',
  },
  'the renewal of a package': {
    user: 'carla',
    purchase: packageOf('1005', 'carla', 'carla', 'autopackets'),
    methods: onlyMethods('creditCard'),
    begin: async (page) => {
      await openTab(page, 'Servicios');
      await page.getByRole('button', { name: /^Internet 40 GB/ }).click();
      await inView(page, '#editAutoPackEnrollment').click();
    },
  },
  'an additional package': {
    user: 'carla',
    purchase: ifAvailable(
      (world) => rulesOf(world).additionalPackages !== 'none',
      (world) => {
        const customer = world.customer('carla');
        return customer && additionalPurchase(customer, customer.lines[0], 'A1');
      },
    ),
    methods: onlyMethods('coreBalance'),
    begin: async (page) => {
      await openTab(page, 'Consumos');
      await openTab(page, 'Servicios');
      await inView(page, 'kelda-internet-packages')
        .getByRole('button', { name: /^Internet adicional 1 GB/ })
        .click();
    },
  },
  'a top-up': {
    user: 'ana',
    purchase: topUpOf('ana'),
    begin: async (page) => {
      await openTopUps(page);
      await chooseAmount(page);
    },
  },
  'a top-up for another line': {
    user: 'ana',
    purchase: topUpOf('ana', 'carla'),
    begin: async (page, world) => {
      await openTopUps(page);
      await inView(page, '#thirdPartyRecharge').click();
      await enterOtherNumber(page, world);
      await chooseAmount(page);
    },
  },
  'a top-up by a printed card': {
    user: 'ana',
    purchase: ifAvailable((world) => rulesOf(world).features.includes('scratchCards'), topUpOf('ana')),
    // Try only the payment method that charges nothing, because the customer has paid for the top-up card in a shop.
    methods: onlyMethods('freePacket'),
    begin: async (page) => {
      await openTopUps(page);
      await inView(page, '#barcodeInput').fill('0012345678');
      await inView(page, '#moveToVerificationScreen').click();
    },
    // Each used code becomes one free charge with the code as its order. No used code means
    // nothing was received.
    received: (world) => [...world.usedCodes].map((code) => freeCharge(world, String(code), ownLine(world, 'ana'))),
  },
  'a loan': {
    user: 'ana',
    purchase: ifAvailable((world) => rulesOf(world).features.includes('loanRequests'), topUpOf('ana')),
    methods: onlyMethods('Loan_Balance'),
    begin: (page) => inView(page, '#solicitarPrestamo0').click(),
  },
  'balance for another line': {
    user: 'ana',
    purchase: ifAvailable(
      (world) => rulesOf(world).features.includes('balanceTransfers'),
      (world) => {
        const purchase = topUpOf('ana', 'carla')(world);
        // Copies the top-up under another kind. An undefined purchase passes through unchanged.
        return purchase && { ...purchase, kind: 'transfers' };
      },
    ),
    methods: onlyMethods('coreBalance'),
    begin: (page) => inView(page, '#transferLabel').click(),
  },
  'a bill': payOwnBill,
  'a home bill': { user: 'diego', purchase: billOf('diego'), begin: startBillPayment },
  'a part of a bill': {
    ...payOwnBill,
    begin: async (page, world) => {
      await openTab(page, 'Facturación');
      await inView(page, '#payPartial').check();
      // Only the page gets the partial amount, converted for the country. The purchase remains
      // that of the whole bill.
      await inView(page, '#partialAmount').fill(String(price(world.country, 10)));
      await inView(page, '#payBill').click();
    },
  },
  'several bills': {
    user: 'elena',
    purchase: ifAvailable(
      ({ country }) => country === 'CO',
      (world) => {
        const customer = world.customer('elena');
        // Leaves out lines without a bill and those paid automatically by card. With bills of 30,
        // 45 and 20, the last one paid automatically, two lines remain and the amount is 75.
        const lines = customer?.lines.filter(({ bill, automaticPaymentCard }) => bill && !automaticPaymentCard) ?? [];
        const bills = lines.map((line) => ({ line, amount: line.bill?.total ?? 0 }));
        const amount = bills.reduce((sum, bill) => sum + bill.amount, 0);
        return customer && { kind: 'invoices', customer, line: lines[0], receiver: lines[0], amount, bills };
      },
    ),
    begin: async (page) => {
      await openAccount(page, 'Pospago Plus');
      await openTab(page, 'Facturación');
      await inView(page, '#openMultiplePayment').click();
    },
  },
  'automatic payment of bills': {
    ...payOwnBill,
    // Tests for the key in the map, and falls back to creditCard without checking that it is
    // offered.
    methods: (offered) => ['bancard' in offered ? 'bancard' : 'creditCard'],
    begin: async (page) => {
      await openTab(page, 'Facturación');
      // The button has one of two labels, for signing up or for changing the card.
      await inView(page, 'kelda-auto-payment')
        .getByRole('button', { name: /Afiliarme|Cambiar tarjeta/i })
        .click();
    },
    received: (world) => {
      const line = ownLine(world, 'bruno');
      const card = line.automaticPaymentCard;
      // The card stored on the line proves the success, as no money moves. Its brand and masked
      // number replace the default of freeCharge; without a card the list is empty.
      return card
        ? [{ ...freeCharge(world, card.id, line), paidWith: `${brandOf(card.number).name} ${maskedCardNumber(card)}` }]
        : [];
    },
  },
  'a package at one tap': oneTapErrand('card', 'creditCard', buyPackage),
  'a package at one tap with a code': oneTapErrand('card with code', 'creditCard', buyPackage),
  'a bill at one tap': oneTapErrand('card', 'creditCard', payOwnBill),
  'a package at one tap from an account': oneTapErrand('account', 'Async_Bancolombia', {
    ...buyOnPlan,
    purchase: ifAvailable(({ country }) => country === 'CO', buyOnPlan.purchase),
  }),
  ...Object.fromEntries(
    (['code', 'both', 'nothing'] as const).flatMap((demand) => [
      [`a package while the wallet wants ${demand}`, walletErrand(demand, buyPackage)],
      [`a bill while the wallet wants ${demand}`, walletErrand(demand, payOwnBill)],
    ]),
  ),
};

/**
 * Builds the record of something received without payment, with the same line as payer and
 * receiver. It can stand below the table because it is called only when a received function runs.
 */
const freeCharge = (world: World, order: string, line: Line): Charge => ({
  order,
  customer: '',
  kind: 'topups',
  flow: 'recargas',
  product: '',
  receiver: numberOf(line),
  amount: 0,
  currency: factsOf(world.country).money.currencyId,
  payer: numberOf(line),
  method: 'freePacket',
  paidWith: 'nothing',
});
