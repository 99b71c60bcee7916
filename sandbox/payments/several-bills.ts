/*
 * Offers a customer's open bills for payment in one go, and turns the chosen ones into a single
 * purchase. The two GET endpoints tell whether there is enough to offer and which bills are open.
 * The summary endpoint and the purchase for an order both pass through the same check of the
 * chosen bills, so they accept the same lists and amounts. Nothing is kept between calls: bills
 * are read from the customer's lines each time, so one that was paid in the meantime is no longer
 * accepted.
 */
import type { OpenBills, SeveralBillsCard } from '@core/records/billing';
import type { InvoiceOrderDetails } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, dateText, shown, shownMoney } from '../back-ends/values';
import { factsOf } from '../countries';
import { refuse } from '../http/endpoints';
import type { Customer } from '../world/customers';
import { dueDateOf, isMobile, owed, type Line } from '../world/lines';
import type { PaidBill, Purchase } from '../world/purchase-types';
import { billRows, parsePartialPayment } from './order-details';
import { methodsFor } from './payment-methods';
import { parseAmount, billAmount } from './purchases';

/** Declares the endpoints for paying the bills of several accounts together, which is only possible in Colombia. */
export function severalBillsRoutes({ app, world }: BackEnds): void {
  if (world.country !== 'CO') return;

  app.get('/api/v2.0/mobile/billing/uuid/:uuid/muliple/balances?_format=json', (call): SeveralBillsCard => {
    call.requireOwnUuid();
    // Bills with automatic payment don't count. With three open bills, two of them paid by card
    // automatically, one is left and the offer stays hidden.
    if (openLines(call.customer).filter(isOffered).length < 2) return { data: { noData: { value: 'hide' } } };
    return {
      config: {
        title: shown('Paga todas tus facturas'),
        bannerTitle: { label: 'Nuevo', show: true },
        description: shown('Tienes varias facturas pendientes. Págalas en un solo paso.'),
        action: shown('VER FACTURAS'),
      },
    };
  });

  app.get('/api/v2.0/mobile/billing/uuid/:uuid/muliple/details?_format=json', (call): OpenBills => {
    call.requireOwnUuid();
    // Unlike the count for the offer, this list includes bills with automatic payment, which
    // appear deselected.
    const lines = openLines(call.customer);
    return {
      data: {
        home: lines
          .filter((line) => !isMobile(line))
          .map((line) => ({
            ...openBill(line),
            address: shown(factsOf(line.country).address),
            billingAccountId: shown(line.account.billingAccountId ?? ''),
          })),
        mobile: lines.filter(isMobile).map((line) => ({
          ...openBill(line),
          billingType: shown(line.account.planName ?? ''),
          targetMsisdn: { ...shown(line.account.displayId), value: line.account.msisdn },
        })),
      },
      config: {
        title: shown('Pagar varias facturas'),
        description: 'Elige las facturas que quieres pagar.',
        homeTitle: shown('Hogar'),
        mobileTitle: shown('Móvil'),
        totalTitle: shown('Total a pagar'),
        actions: { payment: button('Continuar') },
      },
    };
  });

  app.post(
    '/api/v2.0/payment/:accountType/invoices/:holder/:number/orderdetails?dueamount&_format=json',
    (call): InvoiceOrderDetails => {
      // The amount comes from the query here and from the body in an order, so it is passed on
      // unparsed.
      const purchase = severalBillsPurchase(call, call.ownLineCheckingType(), call.query['dueamount']);
      return { data: billRows(purchase), config: { actions: { paymentMethods: [methodsFor(purchase, world)] } } };
    },
  );
}

/** Returns the purchase for a bill order: the line's own bill, or those that the body lists. */
export function billPurchase(call: CustomerCall, line: Line): Purchase {
  const { amount, invoices, isPartialPayment } = call.body;
  const isPart = parsePartialPayment(isPartialPayment);
  // Without a list the order is for the bill of the line in the path, and only then can it be a
  // partial payment.
  if (invoices === undefined) {
    const due = billAmount(line, amount, isPart);
    return { kind: 'invoices', customer: call.customer, line, receiver: line, amount: due };
  }
  // The check of several bills compares the amount with full sums, so a part could not be matched
  // to a bill.
  if (isPart) throw refuse(400, 'Several bills are paid in full');
  return severalBillsPurchase(call, line, amount);
}

/** Returns the rows of the summary for bills that were paid together. */
export function severalBillsRows(bills: readonly PaidBill[]) {
  const listed = (wanted: boolean) => bills.filter(({ line }) => isMobile(line) === wanted);
  const paid = ({ line, amount }: PaidBill) => shownMoney(line.country, amount, 'Monto:');
  return {
    invoicesPayment: shown(`${bills.length} facturas`, 'Pagaste:'),
    multiplePaymentInvoices: {
      home: listed(false).map((bill) => ({
        billingAccountId: shown(bill.line.account.billingAccountId ?? '', 'Cuenta:'),
        amount: paid(bill),
      })),
      mobile: listed(true).map((bill) => ({
        msisdn: shown(bill.line.account.displayId, 'Número de línea:'),
        amount: paid(bill),
      })),
    },
  };
}

/**
 * A line whose bill has nothing left to pay drops out here, which is how paid bills disappear from
 * the offer, the list and the check.
 */
const openLines = ({ lines }: Customer): Line[] => lines.filter(({ bill }) => owed(bill) > 0);

/** Whether a bill can be paid together with others. Bills that a card pays automatically can't. */
const isOffered = ({ automaticPaymentCard }: Line): boolean => !automaticPaymentCard;

/** Whether the customer can deselect the bill. Overdue bills have to be paid. */
const isOptional = ({ bill }: Line): boolean => !bill?.overdue;

/**
 * The two flags are independent: "value" is the initial selection, "show" is whether the customer
 * can change it. An overdue bill without automatic payment gets true and false, a current one with
 * automatic payment gets false and true.
 */
function openBill(line: Line) {
  const { bill, country } = line;
  return {
    invoiceId: shown(bill?.invoiceId ?? ''),
    selected: { value: isOffered(line), show: isOptional(line) },
    dueAmount: shownMoney(country, owed(bill)),
    dueDate: shown(bill ? dateText(dueDateOf(bill)) : '', 'Vence el'),
  };
}

/**
 * Checks the chosen bills against those on offer and builds the purchase. The given line only
 * identifies who holds the order; the bills can belong to other lines of the customer.
 */
function severalBillsPurchase(call: CustomerCall, line: Line, text: unknown): Purchase {
  const { customer } = call;
  const { body } = call.within('invoices');
  // The ids stay unchecked values from the body. They are compared strictly with the invoice ids,
  // so a number or an object matches no bill and is refused below.
  const chosen = [...idsOf(body['home']), ...idsOf(body['mobile'])];
  const offered = openLines(customer).filter(isOffered);
  const bills = chosen.map((id): PaidBill => {
    const payable = offered.find(({ bill }) => bill?.invoiceId === id);
    if (!payable) throw refuse(409, 'Una de estas facturas ya está pagada.');
    // An id in both lists passes this test, but then occurs twice in "chosen" and fails the test
    // for duplicates.
    if (!idsOf(body[isMobile(payable) ? 'mobile' : 'home']).includes(id))
      throw refuse(400, `The bill "${String(id)}" is one of the other kind`);
    // Bills that are paid together are rounded down to whole pesos.
    return { line: payable, amount: Math.trunc(owed(payable.bill)) };
  });
  if (!bills.length || new Set(chosen).size < chosen.length) throw refuse(400, 'Each bill is listed once');
  // Only bills on offer are examined, so an overdue bill with automatic payment doesn't block the
  // others.
  if (offered.some((line) => !isOptional(line) && !chosen.includes(line.bill?.invoiceId)))
    throw refuse(400, 'An overdue bill is missing');
  const total = bills.reduce((sum, { amount }) => sum + amount, 0);
  // Collects the totals that the customer may have seen, by combining the present or a former
  // amount of each bill. With one bill of 100 that was formerly 120 and another of 50, the sums
  // grow from [0] to [100, 120] to [150, 170]. Inside the callback, "owed" is a plain amount and
  // hides the imported function.
  const formerTotals = bills.reduce<number[]>(
    (sums, { line: { bill }, amount }) =>
      sums.flatMap((sum) => [amount, ...(bill?.formerlyOwed ?? [])].map((owed) => sum + Math.trunc(owed))),
    [0],
  );
  // An amount based on former debts is accepted, but the purchase uses the present total: a
  // customer who sends 170 in that example pays 150.
  if (!formerTotals.includes(parseAmount(line.country, text))) throw refuse(400, `The bills come to ${total}`);
  return { kind: 'invoices', customer, line, receiver: line, amount: total, bills };
}

/**
 * Both lists must be present, even if one is empty, because a missing one is refused as well.
 */
function idsOf(list: unknown): unknown[] {
  if (!Array.isArray(list)) throw refuse(400, '"invoices" has two lists, "home" and "mobile"');
  return list;
}
