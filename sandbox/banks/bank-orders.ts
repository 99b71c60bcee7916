/*
 * Builds the forms of bank payments and checks what the customer sends back. `forms` is the
 * centre: `bankMethod` sends a form when an order opens, `showsForm` decides from it whether the
 * app displays it, and `requireFormFields` builds it again at confirmation to check the request
 * against it. After that check, orders go to the bank's page, while DaviPlata orders first get a
 * code and are settled by a second request that contains it.
 */
import type { PaymentMethodCode } from '@core/names/payments';
import type { CardFormField } from '@core/records/cards';
import type { BankForms, AsyncOrderAnswer, BankFormField } from '@core/records/orders';
import { listOf } from '../../src/app/core/format/values';
import type { CustomerCall } from '../back-ends/back-ends';
import { button, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { orderOfferId } from '../payments/payment-methods';
import { settle } from '../payments/settlement';
import { canHaveAnswerForm } from '../world/answer-forms';
import type { Customer } from '../world/customers';
import { CODE } from '../world/messages';
import type { MethodsOf, Order } from '../world/purchase-types';
import type { World } from '../world/world';
import type { AsyncMethod } from './async-method';

/** Returns the address of the bank's page, where the customer pays or refuses the order. */
export const bankPageUrl = (origin: string, { id }: Order): string => `${origin}/backend/processor/bank?order=${id}`;

/**
 * Returns the answer that leads to the bank's page. If the sandbox simulates answers without `redirectUrl`, the
 * customer accepts the payment on the phone instead, and the order is paid later.
 */
export function bankPageAnswer(origin: string, order: Order, { answerForm }: World): AsyncOrderAnswer['data'] {
  if (answerForm !== 'no redirectUrl' || !canHaveAnswerForm({ ...order.purchase, ...order }, answerForm))
    return { redirectUrl: shown(bankPageUrl(origin, order)) };
  // Repeating the confirmation leaves a paid or late order as it is.
  if (order.state === 'open') order.state = 'late';
  return {};
}

const banks = ['BANCO DE PRUEBAS', 'BANCAMÍA', 'BANCO ANDINO', 'BANCO CARIBE', 'ITAÚ', 'BANCO DEL PACÍFICO'];

/**
 * An undefined `value` becomes an empty string through the default, and `showsForm` counts that as
 * missing data.
 */
const text = (label: string, value = '', minLength = 3, maxLength = 60): CardFormField => ({
  show: true,
  label,
  placeholder: label,
  value,
  validations: { required: true, minLength, maxLength },
});
const choice = (label: string, options: CardFormField['options'], value?: string): CardFormField => ({
  show: true,
  label,
  placeholder: 'Elige una opción',
  value,
  options,
});

/** Returns the form fields that the back end fills in with the customer's data. */
function payerFields({ givenName, familyName, email, phone, documents }: Customer) {
  // The document number keeps only its digits, so "1.020.304" becomes "1020304", and the phone
  // keeps its last ten characters, so "573001234567" becomes "3001234567". A customer without a
  // document or phone gets an empty field.
  return {
    customerName: text('Nombre completo', `${givenName} ${familyName}`),
    documentType: choice(
      'Tipo',
      [
        { value: 'CC', label: 'Cédula de ciudadanía' },
        { value: 'CE', label: 'Cédula de extranjería' },
        { value: 'NIT', label: 'Número de identificación tributaria' },
      ],
      'CC',
    ),
    documentNumber: text(
      'Número de documento',
      String(documents[0]?.['documentNumber'] ?? '').replace(/\D/g, ''),
      6,
      12,
    ),
    email: text('Correo electrónico', email),
    phoneNumber: text('Celular', phone?.slice(-10), 8, 10),
  };
}

type Form = (customer: Customer) => BankForms['asyncForm'];

/** Forms that the customer fills in before paying, by payment method. */
const forms: Partial<Record<PaymentMethodCode, Form>> = {
  // Bank codes come from the position in `banks`: "101" for the first and "106" for the sixth.
  // Code "0" is just the prompt, which `requireFormFields` rejects. The address is hidden but
  // filled in, and the request must still contain it.
  Async_PSE: (customer) => ({
    ...payerFields(customer),
    bankList: choice('Banco', [
      { value: '0', label: 'Selecciona tu banco' },
      ...banks.map((label, i) => ({ value: `10${i + 1}`, label })),
    ]),
    customerType: choice('Tipo de persona', [
      { value: 'N', label: 'Natural' },
      { value: 'J', label: 'Jurídica' },
    ]),
    address: { ...text('Dirección', 'Calle 72 # 10-34'), show: false },
  }),
  Async_ClaveCard: (customer) => ({ email: payerFields(customer).email }),
  Async_bitcoins: (customer) => ({ email: payerFields(customer).email }),
  Async_Nequi: payerFields,
  Async_Daviplata: (customer) => {
    const { documentType, documentNumber, phoneNumber } = payerFields(customer);
    return { documentType, documentNumber, phoneNumber };
  },
} satisfies Record<MethodsOf<'bank'> | 'Async_Nequi', Form>;

/**
 * Whether the app asks for the payer's data. For Nequi, and for purchases with bitcoin or DaviPlata, it does so only if
 * the back end lacks some of them, such as the e-mail address.
 */
function showsForm({ method, purchase }: Order): boolean {
  const fields = Object.values(forms[method]?.(purchase.customer) ?? {});
  // Missing data comes first: a visible field without a value shows the form for any method.
  // Async_PSE ends here, since its bank list starts without a choice.
  if (fields.some((field) => field?.show && !field.value)) return true;
  if (method === 'Async_bitcoins' || method === 'Async_Daviplata') return purchase.kind === 'invoices';
  return method !== 'Async_Nequi';
}

/**
 * The names in the request can differ from those in the form, for example `phoneNumber` is sent as
 * `phone`. The type demands an entry for every form field, so a new field can't be forgotten here.
 */
const requestFields: Record<BankFormField, string> = {
  bankList: 'bankCode',
  customerType: 'customerType',
  customerName: 'customerName',
  documentType: 'documentType',
  documentNumber: 'documentNumber',
  email: 'email',
  address: 'address',
  phoneNumber: 'phone',
};

/**
 * The spread comes first so that the placeholder below replaces the label that `text` puts there.
 * Equal limits ask for a code of exactly `CODE.length` characters.
 */
const codeForm: BankForms['otpForm'] = {
  ...text('Código', undefined, CODE.length, CODE.length),
  placeholder: '000000',
  type: 'tel',
  title: shown('Escribe el código que te envió DaviPlata'),
  description: shown('Con él autorizas el pago desde tu DaviPlata.'),
  timerDuration: { show: true, value: 5 },
  timerLabelDuration: { show: true, value: 'El código vence en' },
  timerMessage: { show: true, value: 'El código venció. Pide uno nuevo.' },
};

export const bankMethod: AsyncMethod = {
  orderConfig: (order) => ({
    forms: {
      showForm: showsForm(order),
      asyncForm: forms[order.method]?.(order.purchase.customer),
      ...(order.method === 'Async_Daviplata' && { otpForm: codeForm }),
    },
    actions: {
      submit: button('Continuar'),
      cancel: button('Cancelar'),
      resend: button('Reenviar código'),
      ...(order.method === 'Async_bitcoins' && {
        help: { show: true, label: '¿Cómo pago con bitcoin?', url: '/backend/pages/pagar-con-bitcoin' },
      }),
    },
    ...(order.method === 'Async_bitcoins' && {
      confirmationTitle: { show: true, label: 'Confirma tu correo electrónico' },
      termsAndConditions: {
        show: true,
        prefix: 'Al continuar aceptas los',
        label: 'términos de la billetera',
        suffix: 'de bitcoin.',
        externalUrl: '/backend/pages/pagar-con-bitcoin',
      },
    }),
  }),

  confirm: (call, order, world) => {
    // DaviPlata confirms in two requests. The one without a code has its fields checked and
    // triggers the message; the one with a code branches off here, before the form is checked, so
    // it needn't repeat the fields.
    if (order.method === 'Async_Daviplata' && call.body['code'] !== undefined) return payWithCode(call, order, world);
    requireFormFields(call, order);
    if (order.method !== 'Async_Daviplata') return { data: bankPageAnswer(call.origin, order, world) };
    world.messages.sendCode('pay an order', phoneOf(order));
    return { data: {} };
  },
};

/**
 * Sending and checking a code must use the same number, so both take it from here.
 */
const phoneOf = ({ purchase }: Order): string => purchase.customer.phone ?? purchase.customer.user;

function payWithCode(call: CustomerCall, order: Order, world: World): AsyncOrderAnswer {
  // A paid order skips the check, so a repeated request isn't refused over its code.
  if (order.state !== 'paid' && !world.messages.useCode('pay an order', phoneOf(order), call.body['code'])) {
    throw refuse(402, 'El código no es correcto.');
  }
  settle(world, order);
  return { data: {} };
}

/**
 * Refuses to confirm an order if the request lacks a field of the form, even a hidden one, or names another purchase.
 */
function requireFormFields(call: CustomerCall, order: Order): void {
  const { method, purchase } = order;
  call.requireFields('deviceId');
  for (const [name, field] of Object.entries(forms[method]?.(purchase.customer) ?? {})) {
    const bodyField = requestFields[name as BankFormField];
    const sent = call.requireFields(bodyField)[bodyField];
    // Choices have no `validations`, so their limits become 0 and infinity and the length check
    // lets them pass.
    const { minLength = 0, maxLength = Infinity } = field?.validations ?? {};
    // A choice must be one of the offered values: for the bank, "103" passes, "0" and "999" don't.
    // Text fields have no options and depend on their length alone, so a document number of five
    // digits is refused.
    const isKnown = field?.options ? listOf(field.options).some(({ value }) => value === sent && value !== '0') : true;
    if (!isKnown || sent.length < Number(minLength) || sent.length > Number(maxLength))
      throw refuse(400, `El campo "${field?.label}" no es válido.`);
  }
  requireSamePurchase(call, order);
}

/** Refuses to confirm an order if the request names another package or amount. */
export function requireSamePurchase(call: CustomerCall, { purchase }: Order): void {
  const { kind, line, amount, offer } = purchase;
  // Packages with an offer are compared by offer id, everything else by amount. The comparison is
  // between strings, so an amount of 25000 must arrive as "25000", not as "25000.00".
  const [subject, ordered] =
    kind === 'packets' && offer ? ['offerId', orderOfferId(line.country, offer.id)] : ['amount', String(amount)];
  if (call.requireFields(subject)[subject] !== ordered)
    throw refuse(400, `The field "${subject}" is not what was ordered`);
}

export const bankMethods: Record<MethodsOf<'bank'>, AsyncMethod> = {
  Async_PSE: bankMethod,
  Async_ClaveCard: bankMethod,
  Async_bitcoins: bankMethod,
  Async_Daviplata: bankMethod,
};
