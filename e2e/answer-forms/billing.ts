/*
 * Lists bill, subscription and automatic payment answers in forms that differ from the sandbox's
 * own. The runner registers each entry of `answers` before it signs the customer in, then clicks
 * the tab named by `page`, runs any `steps`, and compares the text of `where`. All rows leave out
 * `country`, so they run in Panama.
 */
import { button, link, shown } from '../../sandbox/back-ends/values';
import type { AnswerFormRow } from './row';

/**
 * A string in `reads` has to match the whole text of the part, which is why a title that is
 * rendered twice also stands twice in the expected text.
 */
export const billingRows: AnswerFormRow[] = [
  {
    form: 'automatic payment is only mentioned in `config`',
    user: 'bruno@kelda.test',
    page: 'Facturación',
    answers: {
      '/enrollments?': {
        config: {
          title: shown('Pago automático'),
          data: { noData: { value: 'empty' } },
          actions: { addEnrollment: button('Agregar tarjeta') },
        },
      },
    },
    where: 'kelda-auto-payment',
    reads: 'Pago automático Aún no tienes afiliaciones a pago automático AGREGAR TARJETA Pago automático',
  },
  {
    form: 'the message about missing subscriptions is a record and the title is beside it',
    user: 'carla@kelda.test',
    page: 'Servicios',
    answers: {
      '/activesubscription': {
        data: {
          noData: {
            value: 'empty',
            message: { label: 'No tienes suscripciones.' },
            title: shown('Mis suscripciones'),
            comprarBtn: { show: true, name: 'Ver paquetes', value: 'internet' },
          },
        },
        config: { title: shown('Suscripciones activas') },
      },
    },
    where: 'kelda-active-subscription',
    reads: 'Mis suscripciones No tienes suscripciones. Ver paquetes Mis suscripciones',
  },
  {
    form: 'a subscription was cancelled, but stays until the end of its cycle',
    user: 'carla@kelda.test',
    page: 'Servicios',
    answers: { 'DELETE /unsubscribeoffers': { data: { result: { formattedValue: 'Termina el 30/06.', show: true } } } },
    // The key `DELETE /unsubscribeoffers` is split into a path and a method, so the runner waits
    // for the answer to a DELETE. These two clicks have to trigger that request, or the wait never
    // ends.
    steps: async (page) => {
      await page.locator('#unsubscribe0').click();
      await page.getByRole('button', { name: 'ELIMINAR' }).click();
    },
    where: '.kelda-success-alert',
    reads: 'Termina el 30/06.',
  },
  {
    form: 'the bill is missing, and the reason is beside `data`',
    user: 'bruno@kelda.test',
    page: 'Facturación',
    answers: {
      '/balance?': {
        noData: { value: 'is_convergent' },
        error: {
          title: 'Tu factura',
          message: 'Pagas esta línea con tu hogar.',
          actions: { convergent: link('Ver mi hogar') },
        },
      },
    },
    where: 'kelda-billing-card',
    reads: 'Tu factura Pagas esta línea con tu hogar. Ver mi hogar Tu factura',
  },
];
