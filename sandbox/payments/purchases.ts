import { randomUUID } from 'node:crypto';
import type { PaymentFlowName, PaymentMethodCode } from '@core/names/payments';
import { factsOf, price } from '../countries';
import { refuse } from '../http/endpoints';
import { brandOf, maskedCardNumber, type Card } from '../world/bank';
import {
  addPackage,
  roundToCents,
  chargeToBill,
  growBill,
  inDays,
  isMobile,
  lend,
  owed,
  payBill,
  planOf,
  spend,
  topUp,
  type Bill,
  type Line,
} from '../world/lines';
import type { MethodsOf, PaidBill, Payment, Purchase, PurchaseKind } from '../world/purchase-types';
import type { World } from '../world/world';

type MoneySource = 'balance' | 'bill' | 'loan' | 'nothing';

/** Source of the money, such as the line's balance, for each payment method that uses no card, bank or wallet. */
export const moneySources: Partial<Record<PaymentMethodCode, MoneySource>> = {
  coreBalance: 'balance',
  freePacket: 'nothing',
  invoiceCharge: 'bill',
  invoiceChargeSecurity: 'bill',
  Loan_Balance: 'loan',
  Loan_Packets: 'loan',
  emergencyLoan: 'loan',
} satisfies Record<MethodsOf<'balance' | 'bill' | 'loan' | 'free'>, MoneySource>;

const flows: Record<PurchaseKind, PaymentFlowName> = {
  packets: 'compras',
  autopackets: 'compras',
  topups: 'recargas',
  invoices: 'factura',
  transfers: 'saldoTransfer',
  addons: 'compras',
};

/**
 * Delivers and charges a purchase. Returns false and does neither if there is too little money or the bill is already
 * paid.
 */
export function completePurchase(world: World, purchase: Purchase, { id, method, card, payer }: Payment): boolean {
  const { kind, customer, line, amount, offer } = purchase;
  const paidFrom = moneySources[method];
  if (paidFrom === 'balance' && !spend(line, amount)) return false;
  if (paidFrom === 'bill' && !chargeToBill(line, amount)) return false;
  if (paidFrom === 'loan' && !lend(line, amount)) return false;
  if (!deliver(purchase)) return false;
  if (kind === 'autopackets' && card) renewWith(purchase, card);
  for (const part of partsOf(purchase)) {
    world.charges.push({
      order: id,
      customer: customer.email ?? customer.user,
      kind,
      flow: purchase.isRenewal ? 'autoPacks' : flows[kind],
      product: productOf(purchase),
      ...(offer && { offerId: offer.id }),
      receiver: numberOf(part.line),
      amount: part.amount,
      currency: factsOf(world.country).money.currencyId,
      payer: payer ?? numberOf(line),
      method,
      paidWith: card ? `${brandOf(card.number).name} ${maskedCardNumber(card)}` : (paidFrom ?? method),
    });
  }
  return true;
}

const partsOf = ({ bills, receiver, amount }: Purchase): readonly PaidBill[] => bills ?? [{ line: receiver, amount }];

function deliver(purchase: Purchase): boolean {
  const { kind, receiver, amount, offer } = purchase;
  if (kind === 'invoices') {
    const bills = partsOf(purchase);
    // Compare all amounts with the bills before paying the first one, so that either all bills are paid or none.
    return (
      bills.every(({ line, amount }) => amount <= owed(line.bill)) &&
      bills.every(({ line, amount }) => payBill(line, amount))
    );
  }
  if (offer) for (const contents of offer.contents) addPackage(receiver, { ...contents, days: offer.days });
  else topUp(receiver, (purchase.credited ?? amount) * (kind === 'topups' ? takeDouble(receiver) : 1));
  return true;
}

/** Returns 2 if a double top-up is active for the line, and uses it up. Otherwise returns 1. */
function takeDouble(receiver: Line): number {
  if (receiver.doubleTopUp !== 'active') return 1;
  receiver.doubleTopUp = undefined;
  return 2;
}

/** Makes the package renew itself: whenever it expires, the card buys it again. */
function renewWith({ receiver, offer }: Purchase, card: Card): void {
  if (!offer) return;
  const others = receiver.renewals.filter(({ offerId }) => offerId !== offer.id);
  const known = receiver.renewals.find(({ offerId }) => offerId === offer.id);
  const renewal = { id: known?.id ?? randomUUID(), offerId: offer.id, card, next: inDays(offer.days) };
  receiver.renewals = [...others, renewal];
}

/**
 * Returns the purchase with the amount of its order. This is higher than the requested amount if the sandbox simulates
 * a back end that changes amounts (`answerForm`).
 */
export function withOrderAmount(purchase: Purchase, { answerForm, country }: World): Purchase {
  const { kind, line, amount, bills } = purchase;
  if (answerForm !== 'order for another amount' || bills) return purchase;
  const more = price(country, 0.5);
  if (kind === 'invoices') growBill(line.bill, more);
  return { ...purchase, amount: roundToCents(amount + more) };
}

export function productOf({ kind, offer, bills }: Purchase): string {
  if (kind === 'invoices') return bills ? 'Pago de varias facturas' : 'Pago de factura';
  if (kind === 'transfers') return 'Transferencia de saldo';
  return offer?.name ?? 'Recarga';
}

/**
 * Returns the number by which addresses and charges name an account: the MSISDN of a mobile line, the billing account
 * of a home account.
 */
export const numberOf = ({ account }: Line): string => account.msisdn ?? account.billingAccountId ?? '';

/** Finds the mobile line that gets a purchase, which can be another customer's. Refuses unknown numbers. */
export function requireMobileLine(world: World, msisdn: string): Line {
  const line = world.mobileLine(msisdn);
  if (!line) throw refuse(404, 'El número ingresado no pertenece a Norvo.');
  return line;
}

/** Refuses a one-time code that wasn't sent to the paying line. */
export function requireCode({ messages }: World, payer: string, code: unknown): void {
  if (!messages.useCode('pay from a line', payer, code)) throw refuse(400, 'El código no es correcto.');
}

export const takesTopUps = (line: Line): boolean =>
  isMobile(line) && !line.account.maintenanceMode && ['prepaid', 'hybrid'].includes(planOf(line.account));

/** Returns the smallest and the largest amount of a top-up. */
export const topUpLimits = ({ country }: Line) => ({ min: price(country, 1), max: price(country, 50) });

/** Returns the smallest and the largest part payment of a bill. */
export function partPaymentLimits({ country }: Line, bill: Bill): { min: number; max: number } {
  if (bill.overdue) return { min: bill.overdue, max: bill.overdue };
  return { min: Math.min(price(country, 2), owed(bill)), max: owed(bill) };
}

/**
 * Reads an amount that the app sent. Refuses invalid ones, and cents in countries whose money has none, except for
 * bills.
 */
export function parseAmount(country: Line['country'], text: unknown, hasCents = false): number {
  const amount = text === '' || text === undefined ? NaN : Number(text);
  const { decimals } = factsOf(country).money;
  if (!(amount > 0) || roundToCents(amount) !== amount || (decimals === 0 && !hasCents && !Number.isInteger(amount)))
    throw refuse(400, `"${String(text)}" is no amount`);
  return amount;
}

export function topUpAmount(receiver: Line, text: unknown): number {
  if (!takesTopUps(receiver)) throw refuse(400, 'Esta línea no admite recargas.');
  const amount = parseAmount(receiver.country, text);
  const { min, max } = topUpLimits(receiver);
  if (amount < min || amount > max) throw refuse(400, `La recarga debe estar entre ${min} y ${max}.`);
  return amount;
}

export function billAmount(line: Line, text: unknown, isPart: boolean): number {
  if (!line.bill || !owed(line.bill)) throw refuse(409, 'No tienes facturas pendientes de pago.');
  const amount = parseAmount(line.country, text, true);
  if (!isPart && line.bill.formerlyOwed?.includes(amount)) return owed(line.bill);
  const { min, max } = isPart ? partPaymentLimits(line, line.bill) : { min: owed(line.bill), max: owed(line.bill) };
  if (amount < min || amount > max)
    throw refuse(400, isPart ? `El pago parcial debe estar entre ${min} y ${max}.` : `La factura es de ${max}.`);
  return amount;
}
