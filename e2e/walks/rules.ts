import { factsOf, moneyText } from '../../sandbox/countries';
import { offers } from '../../sandbox/world/catalogue';
import { roundToCents } from '../../sandbox/world/lines';
import type { Charge } from '../../sandbox/world/purchase-types';
import { mayHavePaid } from '../../src/app/core/payment/payment-facts';
import type { Customer } from './customer';
import { continueInAnotherTab } from './second-purchases';

/**
 * Rules that must hold at the end of every simulated purchase. Each function returns descriptions of the violations.
 */
export const rules: readonly ((customer: Customer) => string[])[] = [
  chargedAsShown,
  informedCorrectly,
  warnedWithCause,
  hasPurchase,
];

/** Checks that the customer was charged only once, and for what the pages showed: amount, package, line and card. */
function chargedAsShown(customer: Customer): string[] {
  const { charges, way } = customer;
  const { sign } = factsOf(way.country).money;
  const orders = [...new Set(charges.map(({ order }) => order))];
  return [
    ...(orders.length > 1 ? [`charged ${orders.length} times for one wish`] : []),
    ...charges.flatMap((charge, index) => {
      const presses = customer.presses.filter(({ charged }) => charged <= index);
      const isPaidOutside = presses.at(-1)?.screen === 'outside';
      const pages = presses
        .filter(({ screen: page }) => page !== 'outside')
        // Replace the non-breaking spaces that pages use in amounts.
        .map(({ text }) => text.replaceAll('\u00a0', ' '));
      /** Returns the text of the last page before the payment that contained one of the given words. */
      const shown = (...kind: string[]) => pages.findLast((text) => kind.some((one) => text.includes(one))) ?? '';
      // One order can pay several bills. The sandbox then records a separate amount for each bill, but the pages show
      // the sum.
      const paidTogether = charges.filter(({ order }) => order === charge.order);
      const amount = moneyText(way.country, roundToCents(paidTogether.reduce((sum, part) => sum + part.amount, 0)));
      return [
        charge.amount &&
          !shown(sign.trim()).includes(amount) &&
          `charged ${amount}, where the page said "${moneyIn(shown(sign.trim()) || pages.join('\n'))}"`,
        charge.offerId &&
          !shown(charge.product, ...offers.map(({ name }) => name)).includes(charge.product) &&
          `bought ${charge.product}, which the page didn't say`,
        !pages.some((text) => text.includes(shownNumber(charge, customer))) && `paid for ${charge.receiver}, unnamed`,
        !isPaidOutside &&
          charge.paidWith.includes('**') &&
          !shown('****').includes(charge.paidWith.slice(-4)) &&
          `paid with ${charge.paidWith}, unnamed`,
      ].filter((fault) => typeof fault === 'string');
    }),
  ];
}

const moneyIn = (text: string): string =>
  text
    .split('\n')
    .filter((line) => /\d[.,]\d|\d$/.test(line))
    .join(', ');

/** Returns the number of the line or account that received the purchase, in the form that pages show. */
function shownNumber({ receiver }: Charge, { sandbox }: Customer): string {
  const lines = sandbox.state.customers.flatMap(({ lines }) => lines);
  const line = lines.find(({ account }) => [account.msisdn, account.billingAccountId].includes(receiver));
  return line?.account.displayId ?? receiver;
}

/**
 * Checks that each outcome was true when the app showed it, and that the last one tells the customer how the payment
 * ended.
 */
function informedCorrectly({ told, charges, sandbox }: Customer): string[] {
  const lies = told.filter(({ outcome, charged }) =>
    outcome === 'success' ? !charged : outcome === 'failed' && charged,
  );
  const last = told.at(-1)?.outcome;
  // After a purchase without an order, accept a warning as the last outcome, because the app can't request the true
  // one.
  const isKnown = charges.some(({ order }) => sandbox.state.orders.has(order));
  const isTold = last === 'success' || (last === 'warning' && !isKnown);
  return [
    ...lies.map(
      ({ outcome, text, charged }) => `told "${outcome}" when ${charged} were charged: ${text.slice(0, 150)}`,
    ),
    ...(charges.length && !isTold ? [`charged, and told "${last ?? 'nothing'}"`] : []),
  ];
}

/**
 * Checks that customers who buy the same thing again are only warned about a payment that may have charged them. Back
 * ends don't tell whether somebody paid on the page of a bank or left it: a warning that begins with "Si" is true for
 * both.
 */
function warnedWithCause({ told, firstWay, mishap }: Customer): string[] {
  const { at, buysAgain, during, happens } = mishap;
  // A page that stays open in another tab goes on from the order to the payment.
  const onlyCreatesOrder =
    during?.method === 'POST' && during.path === '/purchaseorders' && happens !== continueInAnotherTab;
  const hasSentPayment = during ? !onlyCreatesOrder : at === 'outside' && mayHavePaid(firstWay.method);
  if (!buysAgain || hasSentPayment) return [];
  return told
    .filter(({ outcome, charged, text }) => outcome === 'warning' && !charged && !/Si terminaste el pago/.test(text))
    .map(({ text }) => `warned without cause: ${text.slice(0, 150)}`);
}

/** Checks that the customer has made the purchase in the end, in spite of the problem that the test caused. */
function hasPurchase({ charges }: Customer): string[] {
  return charges.length ? [] : ['never got what they wanted, though they could pay for it when they began'];
}
