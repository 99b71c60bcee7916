/*
 * Plays the part of a bank's or wallet's page. GET shows the purchase with a button for each entry
 * of `choices`; the form posts the order's id and the chosen entry back, and POST applies that
 * entry to the order in `world.orders`. The browser then goes to `returnLink`, which names the
 * order but not the outcome, so the outcome is found in the order's state.
 */
import type { PaymentMethodCode } from '@core/names/payments';
import type { BackEnds } from '../back-ends/back-ends';
import { refuse } from '../http/endpoints';
import { htmlPage } from '../http/html-page';
import { numberOf, productOf } from '../payments/purchases';
import { refuseOrder, settle } from '../payments/settlement';
import { isMobile } from '../world/lines';
import type { Order } from '../world/purchase-types';

/**
 * Declares the page of a bank or wallet, where the customer pays or refuses an order. It leads back to the app like the
 * real pages do.
 */
export function bankPageRoutes({ outside, world }: BackEnds): void {
  const orderOf = (id: string): Order => {
    const order = world.orders.get(id);
    if (!order) throw refuse(404, 'The order is unknown');
    return order;
  };

  outside.get('/backend/processor/bank?order', ({ query }) => {
    const { purchase, id } = orderOf(query['order']);
    // `choices` is declared further down, which works because this handler runs on a request,
    // after the whole function has finished.
    const buttons = Object.entries(choices).map(
      ([name, { label }]) => `<button name="choice" value="${name}">${label}</button>`,
    );
    return htmlPage(
      'Banco de pruebas',
      `${productOf(purchase)}: ${purchase.amount}</p><form method="post" action="/backend/processor/bank" style="display:grid;gap:1rem">
<input type="hidden" name="order" value="${id}">${buttons.join('')}</form><p>`,
    );
  });

  outside.post('/backend/processor/bank', (call) => {
    const { order: id, choice } = call.requireFields('order', 'choice');
    const order = orderOf(id);
    // Only an open order can change, so sending the form twice, or after "wait" made it late, just
    // leads back to the app. An unknown choice changes nothing either.
    if (order.state === 'open') choices[choice]?.decide(order);
    // Status 303 makes the browser load the link with GET instead of posting again.
    return new Response(undefined, { status: 303, headers: { location: returnLink(order) } });
  });

  const choices: Record<string, { label: string; decide: (order: Order) => void }> = {
    pay: { label: 'Pagar', decide: (order) => settle(world, order) },
    refuse: { label: 'Rechazar', decide: (order) => refuseOrder(order, 'Rechazaste el pago en tu banco.') },
    wait: { label: 'Dejar en proceso', decide: (order) => (order.state = 'late') },
    leave: { label: 'Volver al comercio', decide: () => undefined },
  };
}

const returnPaths: Partial<Record<PaymentMethodCode, string>> = {
  Async_Yappy: 'yappy',
  Async_Paypal: 'paypal',
  Async_bitcoins: 'bitcoins',
  Async_ClaveCard: 'status_clave',
  Async_NorvoMoney: 'status_nm',
  Async_NorvoMoney_Inv: 'status_nm',
};

/** Returns the link that opens the order in the app. */
export function returnLink({ id, method, purchase: { kind, line } }: Order): string {
  const holder = isMobile(line) ? 'mobile' : 'home';
  const word = isMobile(line) ? 'subscribers' : 'billingaccounts';
  // A PayPal package for a mobile line gives a path that starts with
  // "/paypal/mobile/packets/subscribers/". A method without an entry in `returnPaths`, such as
  // Async_PSE, starts with "/status".
  return `/${returnPaths[method] ?? 'status'}/${holder}/${kind}/${word}/${numberOf(line)}/po/${id}`;
}
