/*
 * Plays the card processor's side of entering a card: it serves a script and a form page, and
 * receives what the form posts. A process ties these together. `startCardProcess` stores the
 * customer, and the order if there is one, in `world.cardProcesses` under a random id. The script
 * puts that id into the address of a frame, the page in the frame posts it back with the card, and
 * the handler looks it up to choose between paying and registering.
 */
import { randomUUID } from 'node:crypto';
import type { ProcessorCardForm } from '@core/records/cards';
import type { BackEnds } from '../back-ends/back-ends';
import { isCardNumber } from '../world/bank';
import type { Customer } from '../world/customers';
import type { Order } from '../world/purchase-types';
import type { World } from '../world/world';
import { payByCard } from './settlement';

/**
 * Declares the page of the card processor in Paraguay, which the app opens in a window. Customers register new cards or
 * pay orders there.
 */
export function cardProcessorRoutes({ outside, world }: BackEnds): void {
  // Serves the same script for each file name ending in `.js` in this folder, so the name that
  // `startCardProcess` returns as `library` can change without a change here.
  outside.get('/assets/bancard/:library{.+\\.js}', () => file('text/javascript', library));
  outside.get('/backend/processor/card?process', () => file('text/html', page));

  // Reports failures as ordinary answers with a `message` instead of refusing the request, because
  // the page passes the parsed answer on to the window around the frame.
  outside.post('/backend/processor/card', (call) => {
    const { process, number, month, year } = call.requireFields('process', 'number', 'month', 'year');
    const cardProcess = world.cardProcesses.get(process);
    if (!cardProcess) return { message: 'add_new_card_fail', details: 'El proceso terminó. Vuelve a intentarlo.' };
    if (!isCardNumber(number)) return { message: 'add_new_card_fail', details: 'El número de tarjeta no es válido.' };
    // The process ends only once the number has been accepted. A mistyped number thus leaves it
    // open for another try, while a second submission after success finds no process.
    world.cardProcesses.delete(process);
    const card = { id: randomUUID(), number, month: Number(month), year: Number(year), needsCode: false };
    // A card that pays an order isn't added to the customer's cards here. The result of
    // `payByCard` isn't read either, so `payment_end` says that the attempt is over, not that the
    // order is paid.
    if (cardProcess.order) {
      payByCard(world, cardProcess.order, card);
      return { message: 'payment_end' };
    }
    cardProcess.customer.cards.push(card);
    return { message: 'add_new_card_success' };
  });
}

/** Starts a process at the card processor, in which the customer registers a card or pays `order`. */
export function startCardProcess({ cardProcesses }: World, customer: Customer, order?: Order): ProcessorCardForm {
  // Without `order`, the stored process registers a card.
  const processId = randomUUID();
  cardProcesses.set(processId, { customer, order });
  return { processId, library: 'bancard-checkout-2.1.0-sandbox' };
}

/**
 * Names the character set because the page contains accented letters.
 */
const file = (type: string, text: string): Response =>
  new Response(text, { headers: { 'content-type': `${type}; charset=utf-8` } });

/** Script that shows the processor's form in a frame, as the real library does. */
const library = `
const createForm = (place, process) => {
  const frame = document.createElement('iframe');
  frame.src = '/backend/processor/card?process=' + encodeURIComponent(process);
  frame.style = 'width:100%;height:480px;border:0';
  document.getElementById(place).append(frame);
};
window.Bancard = { Cards: { createForm }, Checkout: { createForm } };
`;

/**
 * Built once when the module loads, so the suggested year is two years after that moment. The
 * answer is posted to the page's own origin, so a surrounding window of another origin doesn't
 * receive it.
 */
const page = `<!doctype html><html lang="es"><meta charset="utf-8"><title>Registrar tarjeta</title>
<form style="font:16px sans-serif;display:grid;gap:1rem">
<label>Número de tarjeta <input name="number" inputmode="numeric" value="4111111111111111" required></label>
<label>Mes <input name="month" inputmode="numeric" value="12" required></label>
<label>Año <input name="year" inputmode="numeric" value="${new Date().getFullYear() + 2}" required></label>
<button>Registrar</button></form>
<script>
document.forms[0].addEventListener('submit', async (event) => {
  event.preventDefault();
  const process = new URLSearchParams(location.search).get('process');
  const body = JSON.stringify({ process, ...Object.fromEntries(new FormData(event.target)) });
  const headers = { 'content-type': 'application/json' };
  const answer = await fetch('/backend/processor/card', { method: 'POST', headers, body });
  parent.postMessage(await answer.json(), location.origin);
});
</script>`;
