import { Refusal } from '../http/endpoints';
import { askBank, type Card, type Verdict } from '../world/bank';
import type { Order } from '../world/purchase-types';
import type { World } from '../world/world';
import { complete } from './purchases';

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
