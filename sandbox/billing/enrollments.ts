/*
 * Lets a user have the bills of a line paid by card, look at that arrangement, change the card and
 * end it. The whole state is `automaticPaymentCard` on the line: the POST route sets it, the
 * DELETE route clears it, and the overview route reads it. There is no separate record of an
 * enrolment, so its id is worked out from the card each time. Each handler first has the call
 * check the line and its account type, before it reads or changes anything.
 */
import type { RemovalAnswer } from '@core/records/backend';
import type { AutoPayment, EnrollmentDetails } from '@core/payment/auto-payment';
import type { EnrollmentResult, PurchaseOrder } from '@core/records/orders';
import { countryRules } from '../../src/app/core/names/countries';
import type { BackEnds } from '../back-ends/back-ends';
import { button, shown, shownMoney } from '../back-ends/values';
import { startCardProcess } from '../payments/card-processor';
import { cardToPay, newCardForm, storedCard } from '../payments/cards';
import { askBank, brandOf, maskedCardNumber, type Card } from '../world/bank';
import { owed } from '../world/lines';

/**
 * Takes the last eight characters of the card's id, so `card-12345678` becomes `A-12345678`. The
 * same card gives the same enrolment id each time, which is how the DELETE route recognises it.
 */
const enrollmentId = ({ id }: Card): string => `A-${id.slice(-8)}`;

/** Declares the endpoints for enrolments: cards that pay the later bills of an account automatically. */
export function enrollmentRoutes({ app, world }: BackEnds): void {
  // The country is fixed for the whole sandbox, so this is decided once. The details and the card
  // form both depend on it and must agree on the kind of card.
  const usesProcessor = countryRules[world.country].cards.storedBy === 'processor';
  const enrollments = '/api/v2.0/recurringpayment/:accountType/invoices/:holder/:number/enrollments';

  app.get(`${enrollments}?_format=json`, (call): AutoPayment => {
    const line = call.ownLineCheckingType();
    const card = line.automaticPaymentCard;
    const title = shown('Pago automático');
    // This comes before the look at the card, so a line without a bill hides the section even if a
    // card is enrolled.
    if (!line.bill) return { data: { noData: { value: 'hide' } } };
    // `empty` differs from `hide`: the section stays visible and invites the user to enrol.
    if (!card) {
      return {
        data: { noData: { value: 'empty' } },
        config: {
          title,
          message: 'Paga tus facturas sin pensar en ellas.',
          actions: { addEnrollment: button('Afiliarme') },
        },
      };
    }
    return {
      data: {
        accountNumber: shown(line.account.displayId, 'Cuenta:'),
        cardType: shown(brandOf(card.number).name, 'Tarjeta:'),
        maskedCreditCardNumber: shown(maskedCardNumber(card)),
        expirationDate: shown(`${card.month}/${card.year}`, 'Vence:'),
        enrollmentId: shown(enrollmentId(card), 'Afiliación:'),
      },
      config: { title, actions: { editEnrollment: button('Cambiar tarjeta'), delete: button('Eliminar') } },
    };
  });

  // Doesn't look at the enrolled card, so it answers in the same way before and after an
  // enrolment. The amount is sent twice, as a bare number in `amount` and as text for display in
  // `invoiceAmount`.
  app.get(`${enrollments}/details?_format=json`, (call): EnrollmentDetails => {
    const line = call.ownLineCheckingType();
    return {
      amount: owed(line.bill),
      data: {
        transactionType: shown('Pago automático', 'Tipo:'),
        accountNumber: shown(line.account.displayId, 'Cuenta:'),
        invoiceAmount: shownMoney(line.country, owed(line.bill), 'Factura actual:'),
      },
      config: {
        title: shown('Detalles de la afiliación'),
        note: 'Cada mes cobraremos tu factura a esta tarjeta.',
        actions: {
          paymentMethods: [
            usesProcessor
              ? { bancard: { paymentMethodName: 'bancard', label: 'Tarjeta con Bancard', show: true } }
              : { creditCard: { paymentMethodName: 'creditCard', label: 'Tarjeta de crédito o débito', show: true } },
          ],
        },
      },
    };
  });

  app.delete(`${enrollments}/:id?_format=json`, (call): RemovalAnswer => {
    const line = call.ownLineCheckingType();
    // The test for `undefined` has to come first, because `enrollmentId` takes the card apart and
    // would throw without one.
    const isKnown =
      line.automaticPaymentCard !== undefined && enrollmentId(line.automaticPaymentCard) === call.path['id'];
    // Only the line lets go of the card. If the customer also stored it, it stays in
    // `customer.cards` and can be used again. A second removal finds no card and gets the status
    // `failed` in an ordinary answer.
    if (isKnown) line.automaticPaymentCard = undefined;
    const body = isKnown ? 'Tus facturas ya no se pagan solas.' : 'Esta afiliación ya terminó.';
    return { config: { status: isKnown ? 'success' : 'failed', message: { body } } };
  });

  app.get(`${enrollments}/newcardform?_format=json`, (call): PurchaseOrder => {
    // Called only for its checks; the form itself depends on the customer and the country, not on
    // the line.
    call.ownLineCheckingType();
    return {
      config: {
        tokenizedCards: call.customer.cards.map(storedCard),
        forms: usesProcessor
          ? { newBancardForm: startCardProcess(world, call.customer) }
          : { newCardForm: newCardForm(world.country) },
        actions: { submit: button('Afiliar'), cancel: button('Cancelar') },
      },
    };
  });

  app.post(`${enrollments}?_format=json`, (call): EnrollmentResult => {
    const line = call.ownLineCheckingType();
    const { card, code, keep } = cardToPay(call, world);
    // The bank is asked before anything is changed, so after a refusal an earlier card goes on
    // paying and the new one isn't stored.
    if (askBank(card, code) !== 'paid') {
      return { config: { status: 'failed', description: { title: 'Tu banco no autorizó la afiliación.' } } };
    }
    if (keep) call.customer.cards.push(card);
    // Replaces any earlier card, which is also how a user changes cards. The line holds the card
    // itself, so the enrolment works even if the user chose not to keep the card among the stored
    // ones.
    line.automaticPaymentCard = card;
    return {
      data: {
        invoice: { accountNumber: shown(line.account.displayId ?? '', 'Cuenta:') },
        enrollment: {
          enrollmentId: shown(enrollmentId(card), 'Afiliación:'),
          cardNumber: shown(maskedCardNumber(card), 'Tarjeta:'),
        },
      },
    };
  });
}
