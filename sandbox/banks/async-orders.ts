/*
 * Opens and confirms orders through a table of payment methods, where each entry supplies its own
 * config and confirmation. A POST turns the request into a purchase, checks it and stores an open
 * order in `world.orders`; the answer carries the order's id. A later PUT finds that order through
 * `ownOrder` and hands it to the `confirm` of the same entry. Bills that name a QR method leave
 * this path and go to `qrBill`.
 */
import { randomUUID } from 'node:crypto';
import type { PaymentMethodCode } from '@core/names/payments';
import type { AsyncOrderAnswer } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { refuse, type Call } from '../http/endpoints';
import { linePurchase, ownOrder } from '../payments/orders';
import { isNativeNequi, methodsFor } from '../payments/payment-methods';
import { withOrderAmount } from '../payments/purchases';
import { billPurchase } from '../payments/several-bills';
import type { MethodsOf, Order, Purchase } from '../world/purchase-types';
import { accountMethods } from './account-orders';
import type { AsyncMethod } from './async-method';
import { bankMethods } from './bank-orders';
import { paypal } from './paypal';
import { isQr, qrBill } from './qr-codes';

/** Payment methods whose orders are paid from an account at a bank or wallet, or on its page. */
const methods: Partial<Record<PaymentMethodCode, AsyncMethod>> = {
  ...bankMethods,
  ...accountMethods,
  Async_Paypal: paypal,
} satisfies Record<MethodsOf<'bank' | 'account' | 'paypal'>, AsyncMethod>;

/** Declares the endpoints for orders that are paid from an account at a bank or wallet, or on its page. */
export function asyncOrderRoutes({ app, world }: BackEnds): void {
  const open = (call: CustomerCall, purchase: Purchase): AsyncOrderAnswer => {
    const { deviceId, paymentMethod } = call.requireFields('deviceId', 'paymentMethod');
    const method = paymentMethod as PaymentMethodCode;
    const asyncMethod = methods[method];
    // The table is partial, so an unknown name gives undefined and ends here. A method in the
    // table is refused too if `methodsFor` doesn't offer it for this purchase.
    if (!deviceId || !asyncMethod || !methodsFor(purchase, world)[method])
      throw refuse(400, `"${method}" can't pay this`);
    requireMethodPath(call, method);
    if (method === 'Async_Nequi' && call.body['isNative'] !== isNativeNequi(purchase))
      throw refuse(400, 'The field "isNative" is not the one of the method');
    // The changed purchase is what the order stores, so `orderData` and later readers of
    // `order.purchase` see the same amount.
    const ordered = asyncMethod.orderData ? withOrderAmount(purchase, world) : purchase;
    const order: Order = { id: randomUUID(), purchase: ordered, method, state: 'open' };
    world.orders.set(order.id, order);
    return {
      data: asyncMethod.orderData?.(order),
      config: { params: { purchaseorderId: order.id }, ...asyncMethod.orderConfig(order, world, call) },
    };
  };

  const confirm = (call: CustomerCall): AsyncOrderAnswer => {
    const order = ownOrder(call, world);
    const { method } = order;
    const asyncMethod = methods[method];
    if (!asyncMethod) throw refuse(501, `The sandbox confirms no order for "${method}"`);
    // Requests that confirm a PayPal order have no query parameter "_format", and no payment method in the body.
    const isPaypal = method === 'Async_Paypal';
    // Both sides are booleans, so this refuses a PayPal request with "_format" (false against
    // true) and a request for another method without it (true against false).
    if ((call.query['_format'] === undefined) !== isPaypal) throw refuse(400, '"_format" is missing, or too much');
    if (!isPaypal && call.requireFields('paymentMethod').paymentMethod !== method)
      throw refuse(400, 'The order has another method');
    requireMethodPath(call, method);
    // Only a refused order stops here. Paid and late ones go on, so the method's `confirm` has to
    // cope with repeated requests.
    if (order.state === 'refused') throw refuse(409, order.reason ?? '');
    return asyncMethod.confirm(call, order, world);
  };

  for (const resource of ['purchaseordersasync', 'bitcoins/purchaseordersasync']) {
    const purchases = `/api/v2.0/payment/:accountType/:kind{packets|topups}/:holder/:number/${resource}`;
    const bills = `/api/v2.0/payment/:accountType/:kind{invoices}/:holder/:number/${resource}`;
    app.post(`${purchases}?targetMsisdn&_format=json`, (call) => open(call, linePurchase(call, world)));
    app.post(`${bills}?_format=json`, (call) => {
      const purchase = billPurchase(call, call.ownLineCheckingType());
      return isQr(call) ? qrBill(call, purchase, world) : open(call, purchase);
    });
    // `_format` is optional here because PayPal's confirmation comes without it; `confirm` then
    // does the check by method.
    app.put(`${purchases}/:order?targetMsisdn&[_format=json]`, confirm);
    app.put(`${bills}/:order?_format=json`, confirm);
  }
}

/** Refuses a request at the wrong address: bitcoin orders, and only these, use the one that contains "bitcoins". */
function requireMethodPath({ request }: Call, method: PaymentMethodCode): void {
  // Only the path counts, not the query. For "Async_PSE" at a bitcoin address the two sides are
  // true and false, which gives a 404.
  if (new URL(request.url).pathname.includes('/bitcoins/') !== (method === 'Async_bitcoins'))
    throw refuse(404, `"${method}" has another address`);
}
