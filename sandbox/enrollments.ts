/*
 * Sets up automatic payment of an account's bills by card. The first endpoint offers the stored
 * cards and a form for a new one; the second asks the bank about the chosen card and then marks
 * the line.
 */
import type { EnrollmentResult, PurchaseOrder } from '@core/records/orders';
import type { BackEnds } from './back-ends';
import { askBank, masked } from './bank';
import { cardToPay, newCardForm, storedCard } from './cards';
import { payingLine } from './order-details';
import { button, shown } from './values';

/** A card that pays the bills of an account from now on. */
export function enrollmentRoutes({ app, world }: BackEnds): void {
  const enrollments = '/api/v2.0/recurringpayment/:accountType/invoices/:holder/:number/enrollments';

  app.get(`${enrollments}/newcardform?_format=json`, (call): PurchaseOrder => {
    // The result isn't needed, but an error thrown here ends the request before the form is built.
    payingLine(call);
    return {
      config: {
        tokenizedCards: call.customer.cards.map(storedCard),
        forms: { newCardForm: newCardForm(world.country) },
        actions: { submit: button('Afiliar'), cancel: button('Cancelar') },
      },
    };
  });

  app.post(`${enrollments}?_format=json`, (call): EnrollmentResult => {
    const line = payingLine(call);
    const { card, code, keep } = cardToPay(call, world);
    // Any answer but `paid` returns before the changes below, so a failed attempt neither stores
    // the card nor changes the line.
    if (askBank(card, code) !== 'paid') {
      return { config: { status: 'failed', description: { title: 'Tu banco no autorizó la afiliación.' } } };
    }
    if (keep) call.customer.cards.push(card);
    line.paysAutomatically = true;
    return {
      data: {
        invoice: { accountNumber: shown(line.account.displayId ?? '', 'Cuenta:') },
        enrollment: { enrollmentId: shown(`A-${card.id.slice(0, 8)}`), cardNumber: shown(masked(card), 'Tarjeta:') },
      },
    };
  });
}
