/*
 * Lists and deletes the payment methods that a customer has stored for bills. Cards and accounts
 * live in two separate lists of the customer, which are merged into one for the answer. Deletion
 * therefore has to find out first which of the two holds the id. Both endpoints admit the call
 * before they touch these lists.
 */
import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import type {
  DeleteSubscriptionAnswer,
  PaymentSubscriptionsResponse,
  SubscriptionAccount,
} from '@core/records/subscriptions';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { maskedAccountNumber, type PaymentAccount } from '../world/bank';
import { storedCard } from './cards';

/** Payment methods that customers can store for their bills. */
const allowed: Partial<Record<CountryCode, [PaymentMethodCode, string][]>> = {
  CO: [
    ['creditCard', 'Tarjeta'],
    ['Async_Nequi', 'Nequi'],
    ['Async_Wompi', 'Bancolombia'],
  ],
  PY: [['bancard', 'Tarjeta con Bancard']],
};

/**
 * Every method other than Nequi gets the Bancolombia label, so a further kind of account needs its
 * own case here.
 */
function storedAccount(account: PaymentAccount): SubscriptionAccount {
  const isNequi = account.method === 'Async_Nequi';
  return {
    tokenId: { value: account.id },
    maskedAccountId: shown(maskedAccountNumber(account)),
    cardBrand: { value: account.method, formattedValue: isNequi ? 'Nequi' : 'BANCOLOMBIA' },
  };
}

/** Declares the endpoints for stored payment methods for bills: cards, and accounts at banks and wallets. */
export function subscriptionRoutes({ app, world }: BackEnds): void {
  const subscriptions = '/api/v2.0/payment/:accountType/invoices/uuid/:uuid/subscriptions';
  // Returns the customer only after the account type and the uuid in the path have been checked,
  // so the handlers get the lists through it.
  const admit = (call: CustomerCall) => {
    call.requirePathWord('accountType', ['mobile', 'home']);
    call.requireOwnUuid();
    return call.customer;
  };

  app.get(`${subscriptions}?_format=json&billingType`, (call): PaymentSubscriptionsResponse => {
    const { cards, paymentAccounts } = admit(call);
    const subscriptionAccounts = [...cards.map(storedCard), ...paymentAccounts.map(storedAccount)];
    // Countries without an entry, such as Bolivia, can store cards only.
    const methods = allowed[world.country] ?? [['creditCard', 'Tarjeta']];
    return {
      data: { subscriptionAccounts },
      config: {
        title: shown('Suscripciones de pago'),
        description: 'Guarda una tarjeta o una cuenta y paga tus facturas más rápido.',
        actions: { add: button('Agregar') },
        paymentMethodsTitle: { label: 'Nueva suscripción', description: 'Elige con qué pagar tus facturas' },
        allowedPaymentMethods: [
          Object.fromEntries(
            methods.map(([paymentMethodName, label]) => [paymentMethodName, { paymentMethodName, label, show: true }]),
          ),
        ],
        deleteConfirmation: {
          title: 'Eliminar suscripción',
          description: '¿Quieres eliminar',
          options: { cancel: { label: 'CANCELAR' }, confirm: { label: 'ELIMINAR' } },
        },
      },
    };
  });

  app.delete(`${subscriptions}/:id?_format=json`, (call): DeleteSubscriptionAnswer => {
    const { cards, paymentAccounts } = admit(call);
    // Finds the list itself, not a copy, so that the removal below changes what the customer has
    // stored. Cards are searched first.
    const list = [cards, paymentAccounts].find((some) => some.some(({ id }) => id === call.path['id']));
    // Without this refusal there would be no list to remove from. It also guarantees that
    // findIndex below doesn't return -1, with which splice would remove the last entry.
    if (!list) throw refuse(404, 'La suscripción ya no existe.');
    list.splice(
      list.findIndex(({ id }) => id === call.path['id']),
      1,
    );
    return { config: { message: 'Eliminamos la suscripción.' } };
  });
}
