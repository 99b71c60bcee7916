import { randomUUID } from 'node:crypto';
import type { PaymentMethodCode } from '@core/names/payments';
import type { CardPaymentRequest, OrderStatus, PurchaseOrder } from '@core/records/orders';
import type { BackEnds, CustomerCall } from './back-ends';
import { askBank, type Card, type Verdict } from './bank';
import { cardToPay } from './cards';
import { offers } from './catalogue';
import { price } from './countries';
import { refuse, Refusal } from './endpoints';
import { requireInvoiceData } from './invoice-data';
import type { Line } from './lines';
import { orderAnswer, statusAnswer } from './order-answers';
import { orderOfferId } from './payment-methods';
import {
  asOrdered,
  complete,
  numberOf,
  receiverOf,
  topUpAmount,
  type Payment,
  type Purchase,
  type PurchaseKind,
} from './purchases';
import { billPurchase } from './several-bills';
import { shown } from './values';
import type { World } from './world';

/** A purchase that is paid with a card, by an account or on a bank's page: once, however often it is confirmed. */
export interface Order extends Payment {
  purchase: Purchase;
  state: 'open' | 'pending' | 'late' | 'paid' | 'refused';
  /** How often its status was asked for, in all visits. */
  questions?: number;
  /** The phone in whose app it is accepted. */
  account?: string;
  /** Why it was refused. */
  reason?: string;
}

const processorMethods: readonly PaymentMethodCode[] = ['bancard', 'bancardAsync'];
const cardMethods: readonly PaymentMethodCode[] = ['creditCard', ...processorMethods];

/** The question at which a late order is decided. */
const DECIDED_AT = 3;

export function orderRoutes({ app, content, world }: BackEnds): void {
  const { country } = world;
  const purchaseTab =
    '/api/v2.0/payment/:accountType/:kind{packets|autopackets|topups}/subscribers/:number/purchaseorders';
  const bills = '/api/v2.0/payment/:accountType/:kind{invoices}/:holder/:number/purchaseorders';

  const open = (call: CustomerCall, purchase: Purchase): PurchaseOrder => {
    call.fields('deviceId');
    const field = country === 'PY' ? 'paymentMethodName' : 'paymentMethod';
    // Whatever renews itself is paid by card.
    const isRenewal = call.query['renew'] === 'true';
    const method = isRenewal ? 'creditCard' : (call.fields(field)[field] as PaymentMethodCode);
    if (!cardMethods.includes(method) || (processorMethods.includes(method) && country !== 'PY'))
      throw refuse(501, `The sandbox takes no order for "${method}"`);
    const order: Order = { id: randomUUID(), purchase: asOrdered(purchase, world), method, state: 'open' };
    world.orders.set(order.id, order);
    return orderAnswer(order, world, call.signIn);
  };

  app.post(`${purchaseTab}?[targetMsisdn]&_format=json&[renew=true]`, (call) => {
    const purchase = linePurchase(call, world);
    if (purchase.kind === 'topups') requireAccount(call, purchase.line);
    return open(call, purchase);
  });

  app.post(`${bills}?_format=json`, (call) => {
    const line = call.describedLine();
    requireAccount(call, line);
    return open(call, billPurchase(call, line));
  });

  const orderOf = (call: CustomerCall): Order => ownOrder(call, world);

  // Read again when a card was registered at the processor.
  content.get(`${purchaseTab}/:order?_format=json`, (call) => orderAnswer(orderOf(call), world, call.signIn));
  content.get(`${bills}/:order?_format=json`, (call) => orderAnswer(orderOf(call), world, call.signIn));

  const confirm = (call: CustomerCall) => {
    const order = orderOf(call);
    if (!cardMethods.includes(order.method)) throw refuse(400, `The order is to be paid with "${order.method}"`);
    if (order.state === 'refused') throw refuse(409, order.reason ?? '');
    if (order.state === 'open') pay(call, order);
    return { data: { purchaseOrderId: shown(order.id) } };
  };

  const pay = (call: CustomerCall, order: Order): void => {
    const { card, code, keep } = cardToPay(call, world);
    if (order.purchase.kind !== 'invoices') requireInvoiceData(country, (call.body as CardPaymentRequest).billingData);
    payWith(world, order, card, code);
    if (order.state === 'refused') return;
    if (keep && call.signIn.secure) call.customer.cards.push(card);
    if (call.body['enrollMe'] === true) order.purchase.line.paysAutomatically = card;
  };

  app.put(`${purchaseTab}/:order?[targetMsisdn]&_format=json`, confirm);
  app.put(`${bills}/:order?_format=json`, confirm);

  const status = (call: CustomerCall): OrderStatus => statusOf(call, orderOf(call), world);
  const question = 'attempt&[force=true]&_format=json&[paymentMethod=qr]';
  app.get(`${purchaseTab}/:order/status?[targetMsisdn]&${question}&[renew=true]`, status);
  app.get(`${bills}/:order/status?[targetMsisdn]&${question}`, status);
  const bitcoins = '/api/v2.0/payment/:accountType/:kind/:holder/:number/bitcoins/purchaseordersasync';
  app.get(`${bitcoins}/:order/status?[targetMsisdn]&${question}`, status);
}

export function statusOf(call: CustomerCall, order: Order, world: World): OrderStatus {
  const attempt = Number(call.query['attempt']);
  if (!(Number.isInteger(attempt) && attempt > 0)) throw refuse(400, '"attempt" counts from 1');
  const isForced = call.query['force'] === 'true';
  order.questions = (order.questions ?? 0) + 1;
  if (order.state === 'late' && (isForced || order.questions >= DECIDED_AT)) settle(world, order);
  // A forced question settles the order: what was not paid by then is closed.
  if (order.state === 'open' && isForced) refuseOrder(order, 'No recibimos tu pago.');
  return statusAnswer(order);
}

/** The bank decides, unless it has done so. */
export function payWith(world: World, order: Order, card: Card, code?: string): void {
  if (order.state !== 'open') return;
  order.card = card;
  const verdict = verdictOn(order, card, code);
  if (verdict === 'paid') settle(world, order);
  else if (verdict === 'refused') refuseOrder(order, 'Tu banco no autorizó el pago.');
  else order.state = verdict;
}

/** A card that is declined at once ends the order, too. */
function verdictOn(order: Order, card: Card, code: string | undefined): Verdict {
  try {
    return askBank(card, code);
  } catch (failure) {
    if (failure instanceof Refusal) refuseOrder(order, (failure.body as { message: string }).message);
    throw failure;
  }
}

/** Money moves, and what was bought is delivered; of an order that is decided already nothing more. */
export function settle(world: World, order: Order): void {
  if (order.state === 'paid' || order.state === 'refused') return;
  if (complete(world, order.purchase, order)) order.state = 'paid';
  else refuseOrder(order, 'Ya no hay nada por pagar.');
}

/** What was paid stays paid: who goes back to the page of a wallet can't refuse it any more. */
export function refuseOrder(order: Order, reason: string): void {
  if (order.state === 'paid') return;
  order.state = 'refused';
  order.reason = reason;
}

/** The customer's order, which the address must describe as it is. */
export function ownOrder(call: CustomerCall, { orders }: World): Order {
  const line = call.describedLine();
  const order = orders.get(call.path['order']);
  if (order?.purchase.customer !== call.customer) throw refuse(404, 'The order is unknown');
  const { kind, line: payer, receiver } = order.purchase;
  const target = call.query['targetMsisdn'];
  if (kind !== call.path['kind'] || payer !== line) throw refuse(400, 'The order is one of another kind or line');
  // Of an order that is paid outside the app, the payer may be named for the one who gets it.
  const isPaidHere = order.method !== 'bancardAsync' && cardMethods.includes(order.method);
  const targets = isPaidHere ? [receiver] : [receiver, payer];
  if (kind !== 'invoices' && target !== undefined && !targets.map(numberOf).includes(target))
    throw refuse(400, 'The order is for another line');
  return order;
}

/** The package or top-up that an order asks for. */
export function linePurchase(call: CustomerCall, world: World): Purchase {
  const { country } = world;
  const { customer } = call;
  const line = call.describedLine();
  const isRenewal = call.query['renew'] === 'true';
  const receiver = isRenewal ? line : receiverOf(world, call.query['targetMsisdn']);
  const kind = call.path['kind'] as PurchaseKind;
  if (kind === 'topups') return { kind, customer, line, receiver, amount: topUpAmount(receiver, call.body['amount']) };
  const { offerId } = call.fields('offerId');
  const offer = offers.find(({ id }) => orderOfferId(country, id) === offerId);
  if (!offer) throw refuse(404, 'Este paquete ya no está disponible.');
  if (kind === 'autopackets' && !offer.renews) throw refuse(400, 'Este paquete no se renueva.');
  return { kind, customer, line, receiver, amount: price(country, offer.dollars), offer, isRenewal };
}

/** The account that the body names must be the one of the address. */
function requireAccount(call: CustomerCall, { account }: Line): void {
  const { accountNumber } = call.fields('accountNumber');
  if (![account.msisdn, account.billingAccountId, account.primarySubscriberId].includes(accountNumber))
    throw refuse(400, 'The field "accountNumber" names another account');
}
