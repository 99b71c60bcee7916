import { button, shown } from '../../sandbox/back-ends/values';
import type { AnswerFormRow } from './row';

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
];
