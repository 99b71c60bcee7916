import { randomUUID } from 'node:crypto';
import type { CardPaymentRequest, OrderStatus, PurchaseOrder } from '@core/records/orders';
import type { BackEnds, CustomerCall } from './back-ends';
import { askBank, brandOf, masked, type Card, type Verdict } from './bank';
import { cardToPay, newCardForm, storedCard } from './cards';
import { offers } from './catalogue';
import { moneyText, price } from './countries';
import { refuse, Refusal } from './endpoints';
import { invoiceForm, requireInvoiceData } from './invoice-data';
import type { Line } from './lines';
import { validityOf } from './offers';
import { billRows, isPartOf, payingLine, productRows } from './order-details';
import { cardOfferId } from './payment-methods';
import {
  billAmount,
  complete,
  numberOf,
  productOf,
  receiverOf,
  topUpAmount,
  type Purchase,
  type PurchaseKind,
} from './purchases';
import { button, shown } from './values';

/** A purchase that a card pays. It is charged once, however often it is confirmed. */
export interface Order {
  id: string;
  purchase: Purchase;
  state: 'open' | 'pending' | 'late' | 'paid' | 'refused';
  card?: Card;
  /** Why it was refused. */
  reason?: string;
}

const states = {
  open: 'PAYMENT_PENDING',
  pending: 'PAYMENT_PENDING',
  late: 'PAYMENT_PENDING',
  paid: 'FULFILLMENT_COMPLETE',
  refused: 'PAYMENT_NON_COMPLETE',
} as const;

/** The question at which a late order is decided. */
const LATE_ATTEMPT = 3;

export function orderRoutes({ app, world }: BackEnds): void {
  const { country } = world;
  const purchaseTab =
    '/api/v2.0/payment/:accountType/:kind{packets|autopackets|topups}/subscribers/:number/purchaseorders';
  const bills = '/api/v2.0/payment/:accountType/:kind{invoices}/:holder/:number/purchaseorders';

  const open = (call: CustomerCall, purchase: Purchase): PurchaseOrder => {
    call.fields('deviceId');
    const method = country === 'PY' ? 'paymentMethodName' : 'paymentMethod';
    if (call.fields(method)[method] !== 'creditCard') throw refuse(501, 'The sandbox takes orders for cards alone');
    const order: Order = { id: randomUUID(), purchase, state: 'open' };
    world.orders.set(order.id, order);
    return orderAnswer(order);
  };

  app.post(`${purchaseTab}?targetMsisdn&_format=json`, (call) => {
    const line = payingLine(call);
    const receiver = receiverOf(world, call.query['targetMsisdn']);
    const kind = call.path['kind'] as PurchaseKind;
    const { customer } = call;
    if (kind === 'topups') {
      requireAccount(call, line);
      return open(call, { kind, customer, line, receiver, amount: topUpAmount(receiver, call.body['amount']) });
    }
    const { offerId } = call.fields('offerId');
    const offer = offers.find(({ id }) => cardOfferId(country, id) === offerId);
    if (!offer) throw refuse(404, 'Este paquete ya no está disponible.');
    if (kind === 'autopackets' && !offer.renews) throw refuse(400, 'Este paquete no se renueva.');
    return open(call, { kind, customer, line, receiver, amount: price(country, offer.dollars), offer });
  });

  app.post(`${bills}?_format=json`, (call) => {
    const line = payingLine(call);
    requireAccount(call, line);
    const amount = billAmount(line, call.body['amount'], isPartOf(call.body['isPartialPayment']));
    return open(call, { kind: 'invoices', customer: call.customer, line, receiver: line, amount });
  });

  /** The customer's order, which the address must describe as it is. */
  const orderOf = (call: CustomerCall): Order => {
    const line = payingLine(call);
    const order = world.orders.get(call.path['order']);
    if (order?.purchase.customer !== call.customer) throw refuse(404, 'The order is unknown');
    const { kind, line: payer, receiver } = order.purchase;
    const target = call.query['targetMsisdn'];
    if (kind !== call.path['kind'] || payer !== line) throw refuse(400, 'The order is one of another kind or line');
    if (kind !== 'invoices' && target !== numberOf(receiver)) throw refuse(400, 'The order is for another line');
    return order;
  };

  const confirm = (call: CustomerCall) => {
    const order = orderOf(call);
    if (order.state === 'refused') throw refuse(409, order.reason ?? '');
    if (order.state === 'open') pay(call, order);
    return { data: { purchaseOrderId: shown(order.id) } };
  };

  const pay = (call: CustomerCall, order: Order): void => {
    const { card, code, keep } = cardToPay(call, world);
    if (order.purchase.kind !== 'invoices') requireInvoiceData(country, (call.body as CardPaymentRequest).billingData);
    order.card = card;
    const verdict = verdictOn(order, card, code);
    if (verdict === 'paid') settle(order);
    else if (verdict === 'refused') end(order, 'Tu banco no autorizó el pago.');
    else order.state = verdict;
    if (order.state === 'refused') return;
    if (keep) call.customer.cards.push(card);
    if (call.body['enrollMe'] === true) order.purchase.line.paysAutomatically = true;
  };

  const settle = (order: Order): void => {
    if (order.card && complete(world, order.purchase, order.card, order.id)) order.state = 'paid';
    else end(order, 'Ya no hay nada por pagar.');
  };

  app.put(`${purchaseTab}/:order?targetMsisdn&_format=json`, confirm);
  app.put(`${bills}/:order?_format=json`, confirm);

  const status = (call: CustomerCall): OrderStatus => {
    const order = orderOf(call);
    const attempt = Number(call.query['attempt']);
    if (!(Number.isInteger(attempt) && attempt > 0)) throw refuse(400, '"attempt" counts from 1');
    const isForced = call.query['force'] === 'true';
    if (order.state === 'late' && (isForced || attempt >= LATE_ATTEMPT)) settle(order);
    // A forced question settles the order: what was not paid by then is closed.
    if (order.state === 'open' && isForced) end(order, 'No recibimos tu pago.');
    return statusAnswer(order);
  };
  app.get(`${purchaseTab}/:order/status?targetMsisdn&attempt&[force=true]&_format=json`, status);
  app.get(`${bills}/:order/status?[targetMsisdn]&attempt&[force=true]&_format=json`, status);

  const orderAnswer = ({ id, purchase }: Order): PurchaseOrder => {
    const { kind, customer, line } = purchase;
    const isBill = kind === 'invoices';
    const asksToEnroll = isBill && line.account.businessUnit === 'home' && !line.paysAutomatically;
    const card = { newCardForm: newCardForm(country, asksToEnroll) };
    const invoice = isBill ? undefined : invoiceForm(country, customer);
    const tokenizedCards = customer.cards.map(storedCard);
    // The older back ends shape their answer in their own way.
    const isUnified = country !== 'CO' && country !== 'GT';
    // The line has another name here than in the order's details.
    const { msisdn, ...rows } = productRows(purchase);
    return {
      data: isBill ? billRows(line, purchase.amount) : { ...rows, accountNumber: msisdn },
      config: {
        params: { purchaseorderId: id },
        ...(isUnified ? { tokenizedCards } : { cards: { tokenizedCards } }),
        forms: isUnified
          ? [card, ...(invoice ? [{ billingDataForm: invoice }] : [])]
          : { ...card, billingDataForm: invoice },
        actions: { submit: button('Pagar'), cancel: button('Cancelar') },
        termsAndConditions: { show: true, prefix: 'Al continuar aceptas los', label: 'Términos y Condiciones' },
        ...(asksToEnroll && {
          popupEnrollment: {
            show: true,
            title: 'Paga tus facturas automáticamente',
            description: 'Cada mes cobraremos tu factura a esta tarjeta.',
            actions: { enableEnrollment: button('Activar'), cancel: button('Ahora no') },
          },
        }),
      },
    };
  };
}

/** A card that is declined at once ends the order, too. */
function verdictOn(order: Order, card: Card, code: string | undefined): Verdict {
  try {
    return askBank(card, code);
  } catch (failure) {
    if (failure instanceof Refusal) end(order, (failure.body as { message: string }).message);
    throw failure;
  }
}

function end(order: Order, reason: string): void {
  order.state = 'refused';
  order.reason = reason;
}

/** The account that the body names must be the one of the address. */
function requireAccount(call: CustomerCall, { account }: Line): void {
  const { accountNumber } = call.fields('accountNumber');
  if (![account.msisdn, account.billingAccountId, account.primarySubscriberId].includes(accountNumber))
    throw refuse(400, 'The field "accountNumber" names another account');
}

function statusAnswer({ id, purchase, state, card, reason }: Order): OrderStatus {
  const { kind, line, receiver, amount, offer } = purchase;
  const isBill = kind === 'invoices';
  const reference = id.slice(0, 8).toUpperCase();
  return {
    data: {
      stateOrder: { value: states[state] },
      orderId: shown(reference, 'Orden:'),
      ...(state === 'paid' && {
        transactionId: shown(`T-${reference}`, 'Transacción:'),
        numberReference: shown(`R-${reference}`, 'Referencia:'),
        product: shown(productOf(purchase), 'Producto:'),
        ...(isBill && { accountId: shown(line.account.displayId ?? '', 'Cuenta:') }),
        ...(!isBill && { accountNumber: shown(receiver.account.displayId ?? '', 'Número de línea:') }),
        ...(offer && { validity: validityOf(offer) }),
        amount: { label: 'Monto:', value: amount, formattedValue: moneyText(line.country, amount), show: true },
        ...(card && {
          cardBrand: shown(brandOf(card.number).name, 'Tarjeta:'),
          maskedAccountId: shown(masked(card), 'Número de tarjeta:'),
        }),
      }),
    },
    config: {
      // Only packages have texts of their own for a success.
      ...(state === 'paid' && offer && { message: { title: '¡Compra exitosa!', body: `Ya tienes ${offer.name}.` } }),
      ...(state === 'refused' && { message: { title: 'No pudimos completar tu pago', body: reason } }),
      options: { retries: { value: 4 }, retryTime: { value: 4 } },
    },
  };
}
