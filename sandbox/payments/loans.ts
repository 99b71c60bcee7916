/*
 * Offers loans of balance or of a package and carries them out. The list and `borrow` build their
 * offers with the same functions, so the price that the app was shown is the price it must send
 * back. A loan is recorded as an ordinary purchase whose `amount` includes the fee, and
 * `completePurchase` decides whether it goes through. The ids in `sums` tell balance loans from
 * packages, whose ids come from the catalogue.
 */
import { randomUUID } from 'node:crypto';
import type { PaymentMethodCode } from '@core/names/payments';
import type { AvailableLoans, LoanOffer } from '@core/records/loans';
import type { BalancePurchase, BalancePurchaseRequest } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, shown, validityOf } from '../back-ends/values';
import { factsOf, moneyText, price } from '../countries';
import { refuse } from '../http/endpoints';
import { offers, type Offer } from '../world/catalogue';
import { roundToCents, type Line } from '../world/lines';
import type { Purchase } from '../world/purchase-types';
import type { World } from '../world/world';
import { completePurchase, moneySources, productOf, requireMobileLine } from './purchases';

/** Amounts that a line can borrow, in dollars, by the id of the loan. */
const sums = { 'P-2': 2, 'P-5': 5, 'P-10': 10 } as const;
/**
 * Looks the method up in `moneySources`; an unknown or missing name gives false.
 */
const isLoanMethod = (method: unknown): boolean => moneySources[method as PaymentMethodCode] === 'loan';

/** Adds the fee of a loan to its amount. */
export const withFee = (amount: number): number => roundToCents(amount * 1.1);

/** Declares the endpoints for loans: balance or a package that the customer pays back with the next top-ups. */
export function loanRoutes({ app }: BackEnds): void {
  const subscriber = '/api/v2.0/mobile/upselling/subscribers/:number';

  app.get(`${subscriber}/availableloans?[packageId]&paymentMethodName&_format=json`, (call): AvailableLoans => {
    const { query } = call;
    if (!isLoanMethod(query['paymentMethodName'])) throw refuse(400, `"${query['paymentMethodName']}" is no loan`);
    const line = call.ownLine();
    // Only `Loan_Packets` reads `packageId`. For other loan methods `offer` stays undefined, and
    // the fixed sums are listed.
    const offer = query['paymentMethodName'] === 'Loan_Packets' ? offerOf(query['packageId']) : undefined;
    // Each entry of `sums` is an id with its dollars, such as "P-5" and 5, and is spread into the
    // last two parameters of `balanceLoan`.
    const products = offer ? [packageLoan(line, offer)] : Object.entries(sums).map((sum) => balanceLoan(line, ...sum));
    // Keeps the loans whose total, fee included, fits into the credit that is left; an exact fit
    // is allowed. With 10 left, a loan of 10 costs 11 and drops out, while one of 5 costs 5.50 and
    // stays. Rounding keeps floating-point remainders from excluding an exact fit. The list can
    // end up empty.
    return {
      data: {
        products: products.filter((loan) => costOf(loan) <= roundToCents(line.creditLimit - line.debt)),
        // A package can be borrowed in only one way, so the app skips the choice between loans.
        skipOffer: { value: offer !== undefined },
        confirmation: confirmationOf('Se descontará de tus próximas recargas:'),
      },
      config: {
        title: shown('Norvo te presta'),
        loanLabel: { show: true, label: 'Elige cuánto necesitas' },
        imagePath: '/assets/tab-view',
        actions: { purchase: button('Aceptar'), cancel: button('Cancelar') },
      },
    };
  });
}

/**
 * Reads the method from the body, where a purchase names it, while the list of loans above takes
 * it from the query.
 */
export const isLoan = ({ body }: CustomerCall): boolean => isLoanMethod(body['paymentMethodName']);

/**
 * Returns the labels of the rows that the app shows before the customer confirms a loan. The app takes the values of
 * these rows from the loan itself.
 */
export const confirmationOf = (message: string) => ({
  message: { label: message, show: true },
  purchaseDetail: { label: 'Detalle:', show: true },
  targetAccountNumber: { label: 'Número de línea:', show: true },
  feeAmount: { label: 'Comisión:', show: true },
  loanAmount: { label: 'Total del préstamo:', show: true },
  paymentMethod: shown('Norvo te presta', 'Método de pago:'),
});

/**
 * Checks the request against a freshly computed offer, completes the purchase and describes the
 * outcome. Invalid requests throw, but a loan that isn't granted is a normal answer whose
 * `result.value` is false.
 */
export function borrow(call: CustomerCall, world: World): BalancePurchase {
  const line = call.ownLine();
  const { country } = line;
  const { packageId, paymentAmount, paymentCurrencyId } = call.body as unknown as BalancePurchaseRequest;
  const { paymentMethodName } = call.requireFields('packageId', 'paymentAmount', 'paymentMethodName');
  if (paymentMethodName === 'Loan_Balance' && call.query['type'] !== 'loan') throw refuse(400, '"type" is missing');
  if (paymentCurrencyId !== factsOf(country).money.currencyId) throw refuse(400, 'The currency is another');
  // Decides the kind of loan. A known id gives `sum`; any other id must be a package, or `offerOf`
  // refuses with 404. After the next line exactly one of `sum` and `offer` is set, so the fallback
  // `sum ?? 0` never determines a balance loan.
  const sum = sums[packageId as keyof typeof sums] as number | undefined;
  const offer = sum === undefined ? offerOf(packageId) : undefined;
  // The app has to send the total with the fee. A sum that `price` converts to 5 must arrive as
  // 5.50, not as 5.
  const amount = costOf(offer ? packageLoan(line, offer) : balanceLoan(line, String(packageId), sum ?? 0));
  if (Number(paymentAmount) !== amount) throw refuse(400, `El préstamo es de ${moneyText(country, amount)}.`);
  const receiver = requireMobileLine(world, call.query['targetMsisdn']);
  const credited = price(country, sum ?? 0);
  const { customer } = call;
  // `line` owes the loan, while `receiver` gets the package or balance and can be another line.
  // For balance, `amount` includes the fee and `credited` doesn't.
  const purchase: Purchase = offer
    ? { kind: 'packets', customer, line, receiver, amount, offer }
    : { kind: 'topups', customer, line, receiver, amount, credited };
  const transactionId = randomUUID();
  const isLent = completePurchase(world, purchase, {
    id: transactionId,
    method: paymentMethodName as PaymentMethodCode,
  });
  const text = isLent ? `${productOf(purchase)} para el ${receiver.account.displayId}` : 'Tu crédito no alcanza.';
  return {
    data: {
      result: { value: isLent, label: isLent ? '¡Listo!' : 'No pudimos prestarte', formattedValue: text, show: true },
      transactionId,
      transactionDetails: {
        detail: shown(productOf(purchase), 'Detalle:'),
        ...(offer && { validity: validityOf(offer) }),
        targetMSISDN: shown(receiver.account.displayId ?? '', 'Número de línea:'),
        price: shown(moneyText(country, amount), 'Total del préstamo:'),
      },
    },
  };
}

/**
 * Compares ids as text, so a missing id ends in the same 404 as an unknown one.
 */
function offerOf(id: unknown): Offer {
  const offer = offers.find((known) => known.id === String(id));
  if (!offer) throw refuse(404, 'Este paquete ya no está disponible.');
  return offer;
}

/**
 * Works only for offers built by `loan`, which puts an amount into the price. An offer without a
 * price would throw here.
 */
const costOf = ({ price }: LoanOffer): number => (price?.value as { amount: number }).amount;

/**
 * Builds the part that both kinds of loan share. If `price` gives 10 for the dollars, the total is
 * 11 and the fee is shown as 1. The fee is the difference from the rounded total, so the rows add
 * up.
 */
const loan = (line: Line, id: string, dollars: number): LoanOffer => {
  const amount = price(line.country, dollars);
  const total = withFee(amount);
  const { currencyId } = factsOf(line.country).money;
  return {
    offerId: { value: id, formattedValue: id },
    price: { value: { amount: total, currencyId }, formattedValue: moneyText(line.country, total), show: true },
    fee: shown(moneyText(line.country, roundToCents(total - amount))),
  };
};

/**
 * The name states the sum without the fee, whereas the price taken over from `loan` is the total
 * to pay back.
 */
const balanceLoan = (line: Line, id: string, dollars: number): LoanOffer => ({
  ...loan(line, id, dollars),
  offerName: shown(`Saldo de ${moneyText(line.country, price(line.country, dollars))}`),
  description: shown('Se cobrará en tu próxima recarga'),
  validity: shown('Válido por 7 días'),
});

const packageLoan = (line: Line, offer: Offer): LoanOffer => ({
  ...loan(line, offer.id, offer.dollars),
  offerName: shown(offer.name),
  validity: validityOf(offer),
});
