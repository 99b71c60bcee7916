/*
 * Answers what a package, a top-up or a bill costs and how it can be paid. Each handler checks the
 * line, works out the amount and builds a `Purchase`, from which the rows, the payment methods and
 * the one-tap offer are derived. `productRows` and `billRows` depend on the purchase alone, so the
 * answers about orders reuse them. Although these are GET requests, they can add an order to the
 * world, because `oneClickOffer` opens one.
 */
import type { InvoiceOrderDetails, OrderDetails } from '@core/records/orders';
import type { BackEnds } from '../back-ends/back-ends';
import { dateText, shown, shownMoney, validityOf } from '../back-ends/values';
import { codeComponent } from '../content/remote-components';
import { factsOf, moneyText, price } from '../countries';
import { refuse } from '../http/endpoints';
import { offers } from '../world/catalogue';
import { dueDateOf, owed, periodOf } from '../world/lines';
import type { Purchase } from '../world/purchase-types';
import { oneClickOffer } from './one-click';
import { methodsFor } from './payment-methods';
import { billAmount, productOf, requireMobileLine, topUpAmount } from './purchases';

/** Declares the endpoints for order details: what a purchase costs and how it can be paid, before there is an order. */
export function orderDetailsRoutes({ app, cms, world }: BackEnds): void {
  app.get(
    '/api/v2.0/:accountType/upselling/:holder/:number/packets/orderdetails' +
      '?targetMsisdn&packetId&deviceId&[paymentMethod]&_format=json',
    (call): OrderDetails => {
      const line = call.ownLineCheckingType();
      const offer = offers.find(({ id }) => id === call.query['packetId']);
      if (!offer) throw refuse(404, 'Este paquete ya no está disponible.');
      // The receiver may differ from the line in the path. That line determines the price and
      // pays, and the receiver gets the package.
      const receiver = requireMobileLine(world, call.query['targetMsisdn']);
      const amount = price(line.country, offer.dollars);
      return details({ kind: 'packets', customer: call.customer, line, receiver, amount, offer }, call.origin);
    },
  );

  app.get(
    '/api/v2.0/:accountType/upselling/:holder/:number/recharge/orderdetails' +
      '?amount&targetMsisdn&[paymentMethod]&_format=json',
    (call): OrderDetails => {
      const line = call.ownLineCheckingType();
      const receiver = requireMobileLine(world, call.query['targetMsisdn']);
      // The requested amount is judged for the receiver, not for the paying line, because
      // `topUpAmount` gets the receiver.
      const amount = topUpAmount(receiver, call.query['amount']);
      return details({ kind: 'topups', customer: call.customer, line, receiver, amount }, call.origin);
    },
  );

  // In Guatemala the app still requests the details of a bill from the content back end.
  (world.country === 'GT' ? cms : app).get(
    '/api/v2.0/payment/:accountType/invoices/:holder/:number/orderdetails' +
      '?dueamount&isPartialPayment&[paymentMethod]&_format=json',
    (call): InvoiceOrderDetails => {
      // A bill has no separate receiver, so the line stands in both places of the purchase.
      // `billAmount` needs to know whether the payment is partial to judge the requested amount.
      const line = call.ownLineCheckingType();
      const isPart = parsePartialPayment(call.query['isPartialPayment']);
      const amount = billAmount(line, call.query['dueamount'], isPart);
      const purchase: Purchase = { kind: 'invoices', customer: call.customer, line, receiver: line, amount };
      return {
        data: billRows(purchase),
        config: {
          oneClickPayment: oneClickOffer(purchase, world),
          actions: { paymentMethods: [methodsFor(purchase, world)] },
        },
      };
    },
  );

  // Shared by packages and top-ups. A top-up has no `offer`, so it gets no apps and no choice of
  // frequency. Bills don't pass through here, since their rows and configuration differ.
  const details = (purchase: Purchase, origin: string): OrderDetails => {
    const { offer } = purchase;
    // Collects the apps from all contents of the package into one list. Contents without apps add
    // nothing, and if the list stays empty, the row "Incluye:" is sent but hidden.
    const apps = offer?.contents.flatMap((contents) => contents.apps ?? []) ?? [];
    return {
      data: {
        ...productRows(purchase),
        include: { label: 'Incluye:', show: apps.length > 0, tags: { imageName: apps } },
      },
      config: {
        imagePath: '/assets/tab-view',
        otpTemplateId: 'COMPRA',
        actions: {
          paymentMethods: [methodsFor(purchase, world)],
          ...(offer?.renews && {
            purchaseFrecuency: {
              ...shown('', '¿Con qué frecuencia quieres comprarlo?'),
              description: 'Tu paquete se renovará solo al vencer.',
              options: {
                once: { value: true, label: 'Una sola vez', show: true },
                recurrent: { value: false, label: 'Renovación automática', show: true },
              },
            },
          }),
          changeMsisdn: { show: true, label: 'Cambiar número' },
        },
        oneClickPayment: oneClickOffer(purchase, world),
        ...(world.balanceCode && { otpWc: codeComponent(origin, world.country) }),
      },
    };
  };
}

/**
 * Accepts the texts "true" and "false" and the matching booleans. Anything else, including a
 * missing value, is refused rather than taken as false, so a full payment is never assumed
 * silently.
 */
export function parsePartialPayment(value: unknown): boolean {
  if (!['true', 'false'].includes(String(value))) throw refuse(400, `"isPartialPayment" can't be "${String(value)}"`);
  return String(value) === 'true';
}

/** Returns the rows that describe a package or top-up. */
export function productRows(purchase: Purchase) {
  // The number shown is the receiver's, while the currency and the format of the amount follow the
  // paying line.
  const { line, receiver, amount, offer } = purchase;
  const { country } = line;
  const { currencyId } = factsOf(country).money;
  // The amount is a list with one entry per currency, here a single one. `offerName` goes along
  // hidden, and top-ups have neither it nor a validity. `orderAnswer` takes `msisdn` out of this
  // result to rename it, so the key must stay.
  return {
    detail: shown(productOf(purchase), 'Detalle:'),
    ...(offer && { offerName: { ...shown(offer.name, 'Paquete:'), show: false }, validity: validityOf(offer) }),
    msisdn: shown(receiver.account.displayId ?? '', 'Número de línea:'),
    amount: {
      label: 'Total:',
      value: [{ amount, currencyId }],
      formattedValue: moneyText(country, amount),
      show: true,
    },
  };
}

/**
 * Returns one of two shapes: a short one for several bills paid together, and a detailed one for a
 * single bill. Callers must not expect the account or the period in the short one.
 */
export function billRows(purchase: Purchase) {
  const { line, amount, bills } = purchase;
  const { account, country, bill } = line;
  const productType = shown(productOf(purchase), 'Tipo de producto:');
  if (bills) {
    // The inner `line` is that of each listed bill and hides the purchase's own. Two bills A and B
    // give "A, B"; a line without a bill leaves an empty place between the commas.
    const invoices = bills.map(({ line }) => line.bill?.invoiceId).join(', ');
    return {
      productType,
      dueAmount: shownMoney(country, amount, 'Monto a pagar:'),
      invoiceId: shown(invoices, 'Facturas:'),
    };
  }
  // `dueAmount` is what this purchase pays and `invoiceAmount` what is owed, so the two differ in
  // a partial payment. A line without a bill still gets all rows, with empty texts for the number,
  // period and due date.
  return {
    productType,
    accountId: shown(account.displayId ?? '', 'Cuenta:'),
    dueAmount: shownMoney(country, amount, 'Monto a pagar:'),
    invoiceAmount: shownMoney(country, owed(bill), 'Total de la factura:'),
    invoiceId: shown(bill?.invoiceId ?? '', 'Factura:'),
    period: shown(bill ? periodOf(bill) : '', 'Periodo:'),
    validity: shown(bill ? dateText(dueDateOf(bill)) : '', 'Vence el:'),
  };
}
