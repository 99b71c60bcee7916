/*
 * Lists what a customer's line renews or subscribes to and removes entries on request. The
 * handlers take the line from call.ownLine() and read or replace the arrays on that Line object,
 * so a later listing reflects a removal. Renewals pass through enrollmentOf, which joins them with
 * the catalogue, while subscriptions are mapped in their own handler. An empty list is answered
 * with a noData message. Removing an unknown renewal gives a normal answer with the status
 * "failed", but ending an unknown subscription is refused with 404.
 */
import type { RemovalAnswer } from '@core/records/backend';
import type { ActiveSubscriptions, RenewedPackages, SubscriptionEnd } from '@core/records/renewals';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, dateText, shown } from '../back-ends/values';
import { moneyText, price } from '../countries';
import { refuse } from '../http/endpoints';
import { renewalRows } from '../payments/order-answers';
import { orderOfferId } from '../payments/payment-methods';
import { brandOf, maskedCardNumber } from '../world/bank';
import { offers } from '../world/catalogue';
import type { Line, Renewal } from '../world/lines';

/**
 * Declares the endpoints for packages that renew themselves, and for subscriptions that continue until the customer
 * cancels them.
 */
export function renewalRoutes({ app }: BackEnds): void {
  const enrollments = '/api/v2.0/recurringpayment/mobile/packets/subscribers/:number/enrollments';
  const subscriber = '/api/v2.0/mobile/upselling/subscribers/:number';

  app.get(`${enrollments}?_format=json`, (call): RenewedPackages => {
    const line = call.ownLine();
    // Built before the list is examined because both answers carry it, so the buttons are sent
    // with an empty list too.
    const config = {
      title: shown('Paquetes que se renuevan'),
      actions: {
        editEnrollment: button('Renovar ahora'),
        delete: button('Eliminar'),
        addEnrollment: button('Comprar'),
      },
    };
    if (line.renewals.length)
      return { data: { enrollments: line.renewals.map((one) => enrollmentOf(line, one)) }, config };
    return { data: { noData: { value: 'empty', message: 'Aún no tienes paquetes que se renuevan solos.' } }, config };
  });

  app.delete(`${enrollments}/:id?_format=json`, (call): RemovalAnswer => {
    const line = call.ownLine();
    const left = line.renewals.filter(({ id }) => id !== call.path['id']);
    // The lengths tell whether the id matched: with three renewals, a known id leaves two, and 2 <
    // 3 means success; an unknown id leaves three and reports "failed". Deleting the same id again
    // therefore ends in "failed".
    const isKnown = left.length < line.renewals.length;
    line.renewals = left;
    return {
      config: {
        status: isKnown ? 'success' : 'failed',
        message: { body: isKnown ? 'Tu paquete ya no se renovará.' : 'Este paquete ya no se renueva.' },
      },
    };
  });

  app.get(`${subscriber}/activesubscription?_format=json`, (call): ActiveSubscriptions => {
    const { subscriptions } = call.ownLine();
    const config = {
      title: shown('Suscripciones activas'),
      actions: { unsubscribe: button('Cancelar'), purchase: button('Comprar') },
    };
    if (!subscriptions.length) {
      return { data: { noData: { value: 'empty', message: 'Aún no tienes suscripciones activas.' } }, config };
    }
    // The packageUUID is derived from the id, so the id "12" gives "uuid-12".
    const products = subscriptions.map(({ id, name, until }) => ({
      offerId: shown(id),
      offerName: shown(name),
      validity: shown(dateText(until), 'Vence el'),
      packageUUID: shown(`uuid-${id}`),
    }));
    return { data: { products }, config };
  });

  app.delete(`${subscriber}/unsubscribeoffers?_format=json`, (call: CustomerCall): SubscriptionEnd => {
    const line = call.ownLine();
    const { offerId } = call.requireFields('offerId');
    // Colombia needs a second field here, yet the subscription is looked up by offerId alone.
    if (line.country === 'CO') call.requireFields('packageUUID');
    const ended = line.subscriptions.find(({ id }) => id === offerId);
    if (!ended) throw refuse(404, 'Esta suscripción ya terminó.');
    // Compares the object itself instead of its id, so exactly the entry found above goes.
    line.subscriptions = line.subscriptions.filter((one) => one !== ended);
    // The spread must come first, because value and formattedValue replace those that shown('')
    // provides.
    return { data: { result: { ...shown(''), value: true, formattedValue: `${ended.name} ha sido cancelada.` } } };
  });
}

/**
 * Joins a renewal with its catalogue offer. If the offer is not found, the name is empty and the
 * price and days are computed from 0. The offerId is converted with orderOfferId, the same
 * conversion that linePurchase compares with when an order is placed.
 */
function enrollmentOf({ country, account }: Line, { id, offerId, card, next }: Renewal) {
  const offer = offers.find((known) => known.id === offerId);
  const cost = moneyText(country, price(country, offer?.dollars ?? 0));
  return {
    id: { value: id },
    offerId: { value: orderOfferId(country, offerId) },
    offerName: shown(offer?.name ?? ''),
    expirationDate: shown(dateText(next), 'Se renueva el'),
    paymentMethod: { value: 'creditCard' as const, formattedValue: 'Tarjeta', label: 'Forma de pago:', show: true },
    cardType: shown(brandOf(card.number).name, 'Tarjeta:'),
    maskedCreditCardNumber: shown(maskedCardNumber(card), 'Número de tarjeta:'),
    msisdn: shown(account.displayId, 'Número de línea:'),
    amount: shown(cost, 'Monto:'),
    ...renewalRows(offer?.days ?? 0, next),
  };
}
