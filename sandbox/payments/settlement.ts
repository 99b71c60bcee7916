import { Refusal } from '../http/endpoints';
import { askBank, type Card, type Verdict } from '../world/bank';
import type { Order } from '../world/purchase-types';
import type { World } from '../world/world';
import { completePurchase } from './purchases';

/** Pays an open order with a card. The card number determines the outcome. */
export function payByCard(world: World, order: Order, card: Card, code?: string): void {
  if (order.state !== 'open') return;
  order.card = card;
  const verdict = verdictOn(order, card, code);
  if (verdict === 'paid') settle(world, order);
  else if (verdict === 'refused') refuseOrder(order, 'Tu banco no autorizó el pago.');
  else order.state = verdict;
}

/** Returns the bank's verdict. If the bank declines the card at once, the order is refused and the call fails. */
function verdictOn(order: Order, card: Card, code: string | undefined): Verdict {
  try {
    return askBank(card, code);
  } catch (failure) {
    if (failure instanceof Refusal) refuseOrder(order, (failure.body as { message: string }).message);
    throw failure;
  }
}

/** Charges and delivers an order, unless it is already paid or refused. */
export function settle(world: World, order: Order): void {
  if (order.state === 'paid' || order.state === 'refused') return;
  if (completePurchase(world, order.purchase, order)) order.state = 'paid';
  else refuseOrder(order, 'Ya no hay nada por pagar.');
}

/** Refuses an order. A paid one stays paid, even if the customer returns to the wallet's page and refuses it there. */
export function refuseOrder(order: Order, reason: string): void {
  if (order.state === 'paid') return;
  order.state = 'refused';
  order.reason = reason;
}
