/*
 * Registers the requests by which the app orders packages, top-ups and bill payments, pays the
 * orders by card and asks for their state. A POST checks the purchase and stores an order in
 * `world.orders` in the state "open", a PUT pays it, and the GET routes read it back. Requests for
 * an existing order find it through `ownOrder`, which compares it with the customer, kind and line
 * of the request. Asking for the status is not a mere read: `statusOf` counts the requests,
 * settles late orders and closes unpaid ones.
 */
import { randomUUID } from 'node:crypto';
import type { PaymentMethodCode } from '@core/names/payments';
import type { CardPaymentRequest, OrderStatus, PurchaseOrder } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { shown } from '../back-ends/values';
import { price } from '../countries';
import { refuse } from '../http/endpoints';
import { offers } from '../world/catalogue';
import type { Line } from '../world/lines';
import type { Order, Purchase, PurchaseKind } from '../world/purchase-types';
import type { World } from '../world/world';
import { cardToPay } from './cards';
import { requireInvoiceData } from './invoice-data';
import { orderAnswer, statusAnswer } from './order-answers';
import { orderOfferId } from './payment-methods';
import { withOrderAmount, numberOf, requireMobileLine, topUpAmount } from './purchases';
import { payByCard, refuseOrder, settle } from './settlement';
import { billPurchase } from './several-bills';

/**
 * `open` accepts these two methods in Paraguay only and answers 501 for them in other countries.
 */
const processorMethods: readonly PaymentMethodCode[] = ['bancard', 'bancardAsync'];
const cardMethods: readonly PaymentMethodCode[] = ['creditCard', ...processorMethods];

/** Number of the status request at which an order in the state "late" is paid. */
const DECIDED_AT = 3;

export function orderRoutes({ app, content, world }: BackEnds): void {
  const { country } = world;
  const purchaseTab =
    '/api/v2.0/payment/:accountType/:kind{packets|autopackets|topups}/subscribers/:number/purchaseorders';
  const bills = '/api/v2.0/payment/:accountType/:kind{invoices}/:holder/:number/purchaseorders';

  // Stores the new order and returns its answer. No money moves here; that happens when `confirm`
  // gets the PUT request for the order.
  const open = (call: CustomerCall, purchase: Purchase): PurchaseOrder => {
    call.requireFields('deviceId');
    const field = country === 'PY' ? 'paymentMethodName' : 'paymentMethod';
    // Renewals of packages are always paid by card, so their requests name no payment method.
    const isRenewal = call.query['renew'] === 'true';
    const method = isRenewal ? 'creditCard' : (call.requireFields(field)[field] as PaymentMethodCode);
    // The cast above checks nothing at run time, so this test is what keeps unknown method names
    // out of the stored orders.
    if (!cardMethods.includes(method) || (processorMethods.includes(method) && country !== 'PY'))
      throw refuse(501, `The sandbox takes no order for "${method}"`);
    // For a single bill, `withOrderAmount` can also raise the bill itself. It must therefore run
    // after the method is accepted, or a refused request would change the bill.
    const order: Order = { id: randomUUID(), purchase: withOrderAmount(purchase, world), method, state: 'open' };
    world.orders.set(order.id, order);
    return orderAnswer(order, world, call.signIn);
  };

  app.post(`${purchaseTab}?[targetMsisdn]&_format=json&[renew=true]`, (call) => {
    const purchase = linePurchase(call, world);
    if (purchase.kind === 'topups') requireAccount(call, purchase.line);
    return open(call, purchase);
  });

  app.post(`${bills}?_format=json`, (call) => {
    const line = call.ownLineCheckingType();
    requireAccount(call, line);
    return open(call, billPurchase(call, line));
  });

  // In a session without a password, customers can pay on the card processor's page, but have no cards there.
  const openAtProcessor = (call: CustomerCall, purchase: Purchase): PurchaseOrder => {
    // The purchase is an argument, so it has already been checked at this point: an unknown offer
    // is refused before the kind of session is.
    if (call.signIn.secure) throw refuse(400, 'Sessions with a password use "purchaseorders"');
    // "bancard" means paying with registered cards, which needs the password. The app gets a
    // message to show instead of an order, and nothing is stored.
    return call.body['paymentMethodName'] === 'bancard'
      ? { config: { message: 'Ingresa con tu contraseña para pagar con tus tarjetas.' } }
      : open(call, purchase);
  };
  // The pattern matches only at the end of the path, so this must be applied before a query is
  // appended.
  const atProcessor = (path: string) => path.replace(/purchaseorders$/, 'bancard/purchaseordersasync');
  app.post(`${atProcessor(purchaseTab)}?targetMsisdn&_format=json`, (call) =>
    openAtProcessor(call, linePurchase(call, world)),
  );
  app.post(`${atProcessor(bills)}?_format=json`, (call) =>
    openAtProcessor(call, billPurchase(call, call.ownLineCheckingType())),
  );

  const orderOf = (call: CustomerCall): Order => ownOrder(call, world);

  // The app reads an order again after the customer has registered a card at the processor.
  content.get(`${purchaseTab}/:order?_format=json`, (call) => orderAnswer(orderOf(call), world, call.signIn));
  content.get(`${bills}/:order?_format=json`, (call) => orderAnswer(orderOf(call), world, call.signIn));

  // Sending the same confirmation twice is harmless: only an order in the state "open" is paid,
  // and later requests just get the id again. A refused order answers 409 with its reason.
  const confirm = (call: CustomerCall) => {
    const order = orderOf(call);
    if (!cardMethods.includes(order.method)) throw refuse(400, `The order is to be paid with "${order.method}"`);
    if (order.state === 'refused') throw refuse(409, order.reason ?? '');
    if (order.state === 'open') pay(call, order);
    return { data: { purchaseOrderId: shown(order.id) } };
  };

  const pay = (call: CustomerCall, order: Order): void => {
    const { card, code, keep } = cardToPay(call, world);
    // Missing invoice data has to stop the request before the card is charged. Bills need none.
    if (order.purchase.kind !== 'invoices') requireInvoiceData(country, (call.body as CardPaymentRequest).billingData);
    payByCard(world, order, card, code);
    // `payByCard` records its result in `order.state`. A refusal found here raises no error, so
    // the app learns of it from the status request; the card is then neither kept nor enrolled.
    if (order.state === 'refused') return;
    if (keep && call.signIn.secure) call.customer.cards.push(card);
    if (call.body['enrollMe'] === true) order.purchase.line.automaticPaymentCard = card;
  };

  app.put(`${purchaseTab}/:order?[targetMsisdn]&_format=json`, confirm);
  app.put(`${bills}/:order?_format=json`, confirm);

  const status = (call: CustomerCall): OrderStatus => statusOf(call, orderOf(call), world);
  const question = 'attempt&[force=true]&_format=json&[paymentMethod=qr]';
  app.get(`${purchaseTab}/:order/status?[targetMsisdn]&${question}&[renew=true]`, status);
  app.get(`${bills}/:order/status?[targetMsisdn]&${question}`, status);
  // This path leaves the kind open, but `ownOrder` still compares it with the kind of the order.
  const bitcoins = '/api/v2.0/payment/:accountType/:kind/:holder/:number/bitcoins/purchaseordersasync';
  app.get(`${bitcoins}/:order/status?[targetMsisdn]&${question}`, status);
}

/**
 * Moves the order on before answering. A late order stays unpaid at requests 1 and 2 and is
 * settled at request 3, or at once with "force".
 */
export function statusOf(call: CustomerCall, order: Order, world: World): OrderStatus {
  const attempt = Number(call.query['attempt']);
  // A missing `attempt` becomes NaN and is refused, as are "0" and "1.5".
  if (!(Number.isInteger(attempt) && attempt > 0)) throw refuse(400, '"attempt" counts from 1');
  const isForced = call.query['force'] === 'true';
  // The sandbox relies on its own count, not on `attempt`. Requests made while the order is still
  // open count too.
  order.statusRequests = (order.statusRequests ?? 0) + 1;
  if (order.state === 'late' && (isForced || order.statusRequests >= DECIDED_AT)) settle(world, order);
  // A status request with "force" closes an order that has not been paid.
  if (order.state === 'open' && isForced) refuseOrder(order, 'No recibimos tu pago.');
  return statusAnswer(order);
}

/**
 * Returns the order whose id is in the request's path. Refuses the request if the order belongs to another customer or
 * line, or if the path names another kind of purchase.
 */
export function ownOrder(call: CustomerCall, { orders }: World): Order {
  const line = call.ownLineCheckingType();
  const order = orders.get(call.path['order']);
  // An unknown id gives `undefined` here, so it gets the same 404 as another customer's order.
  if (order?.purchase.customer !== call.customer) throw refuse(404, 'The order is unknown');
  const { kind, line: payer, receiver } = order.purchase;
  const target = call.query['targetMsisdn'];
  if (kind !== call.path['kind'] || payer !== line) throw refuse(400, 'The order is one of another kind or line');
  // If an order is paid outside the app, requests may name the paying line as the target instead of the receiving one.
  const isPaidHere = order.method !== 'bancardAsync' && cardMethods.includes(order.method);
  // If Ana orders a top-up for Carla with "creditCard", only Carla's number is accepted as the
  // target; with "bancardAsync", Ana's is too.
  const targets = isPaidHere ? [receiver] : [receiver, payer];
  if (kind !== 'invoices' && target !== undefined && !targets.map(numberOf).includes(target))
    throw refuse(400, 'The order is for another line');
  return order;
}

/** Returns the package or top-up that a request orders. */
export function linePurchase(call: CustomerCall, world: World): Purchase {
  const { country } = world;
  const { customer } = call;
  const line = call.ownLineCheckingType();
  const isRenewal = call.query['renew'] === 'true';
  // A renewal is for the paying line itself, so `targetMsisdn` is not read.
  const receiver = isRenewal ? line : requireMobileLine(world, call.query['targetMsisdn']);
  const kind = call.path['kind'] as PurchaseKind;
  if (kind === 'topups') return { kind, customer, line, receiver, amount: topUpAmount(receiver, call.body['amount']) };
  const { offerId } = call.requireFields('offerId');
  // Compares ids in the form used in orders: in Colombia "1001-TC" finds the offer "1001", while
  // plain "1001" is refused with 404.
  const offer = offers.find(({ id }) => orderOfferId(country, id) === offerId);
  if (!offer) throw refuse(404, 'Este paquete ya no está disponible.');
  if (kind === 'autopackets' && !offer.renews) throw refuse(400, 'Este paquete no se renueva.');
  // The price comes from the catalogue; an amount in the request's body has no effect on packages.
  return { kind, customer, line, receiver, amount: price(country, offer.dollars), offer, isRenewal };
}

/** Refuses a request whose body and path name different accounts. */
function requireAccount(call: CustomerCall, { account }: Line): void {
  const { accountNumber } = call.requireFields('accountNumber');
  if (![account.msisdn, account.billingAccountId, account.primarySubscriberId].includes(accountNumber))
    throw refuse(400, 'The field "accountNumber" names another account');
}
