/*
 * Adds payment accounts to a customer and supplies the forms and texts for doing so. An account
 * starts with `begin`, which parks it in `unconfirmedAccounts` under a token, and reaches
 * `customer.paymentAccounts` only when `finish` receives that token. For Nequi, the customer first
 * proves the number with a code and then sends the token in another PUT. For Wompi, the token
 * travels in the link to the simulated page, whose form leads to `finish`.
 */
import { randomUUID } from 'node:crypto';
import type { PaymentMethodCode } from '@core/names/payments';
import type { CardFormField } from '@core/records/cards';
import type { AccountForms, AsyncOrderAnswer, PendingActions } from '@core/records/orders';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, shown } from '../back-ends/values';
import { factsOf } from '../countries';
import { refuse } from '../http/endpoints';
import { htmlPage } from '../http/html-page';
import type { PaymentAccount } from '../world/bank';
import type { Customer } from '../world/customers';
import type { World } from '../world/world';

const required = (label: string, type: string, minLength: number, maxLength: number): CardFormField => ({
  show: true,
  label,
  type,
  placeholder: label,
  validations: { required: true, minLength, maxLength },
});
/**
 * The keys are also the names of the body fields that the PUT for Wompi requires, so both have to
 * change together.
 */
const documents = {
  documentType: {
    show: true,
    label: 'Tipo de documento',
    placeholder: 'Elige uno',
    options: [
      { value: 'CC', label: 'Cédula de ciudadanía' },
      { value: 'CE', label: 'Cédula de extranjería' },
    ],
  },
  documentNumber: required('Número de documento', 'tel', 5, 12),
  email: required('Correo electrónico', 'email', 5, 60),
};

/**
 * Returns the forms for a new account at a bank or wallet. In a session without a password they also ask for a new
 * password, which is needed to store the account.
 */
export function formsOf(method: PaymentMethodCode, { country }: World, isSecure: boolean): AccountForms {
  const { length } = factsOf(country).mobile;
  // With a `length` of 10, both limits are 10, so shorter and longer numbers are invalid.
  const phone = { showForm: true, numberSubscription: required('Número de celular', 'tel', length, length) };
  // The answer contains this form either way; in a secure session `showForm` is false, so the app
  // needn't ask for a password.
  const signUpForm = {
    showForm: !isSecure,
    title: {
      ...shown('¿Quieres guardar esta cuenta?', '¿Quieres guardar esta cuenta?'),
      options: { show: true, yes: { label: 'Sí' }, no: { label: 'No' }, default: { value: 'yes' } },
    },
    information: { show: true, label: 'Con esta contraseña también entrarás a la app.' },
    password: required('Contraseña', 'password', 8, 50),
  };
  if (method !== 'Async_Bancolombia') {
    const name = !isSecure && { nameSubscription: required('Nombre y apellido', 'text', 3, 60) };
    return { newSubscription: { ...phone, ...name }, signUpForm };
  }
  // The box for storing the account is visible only in a secure session; in others `signUpForm`
  // asks the same question.
  return {
    asyncForm: {
      ...documents,
      rememberSubscription: { show: isSecure, label: 'Guardar esta cuenta', defaultValue: 'true' },
      security: { title: 'Tus datos están protegidos', description: 'Solo tu banco ve los datos de tu cuenta.' },
    },
    signUpForm,
  };
}

export const bankTerms = (origin: string) => ({
  show: true,
  prefix: 'Al continuar aceptas los',
  label: 'Términos y Condiciones',
  externalUrl: `${origin}/backend/pages/terminos-de-tu-banco`,
});

/**
 * Returns the texts of the page that asks the customer to accept a request in Nequi's app, and then to confirm in Kelda
 * that they have accepted it.
 */
export function nequiAppTexts(origin: string, purpose: 'payment' | 'subscription'): PendingActions {
  const isPayment = purpose === 'payment';
  return {
    home: {
      show: true,
      label: isPayment ? '¿Quieres cancelar el pago?' : '¿Quieres salir?',
      description: isPayment ? 'Todavía no pagaste nada.' : 'Tu cuenta no quedará guardada.',
      options: { cancel: { label: 'Seguir aquí' }, continue: { label: 'Salir' } },
    },
    timerDuration: { value: 5, show: true },
    title: shown('Abre Nequi y acepta'),
    description: shown('Te enviamos una notificación. Cuando la hayas aceptado, vuelve y confirma.'),
    submit: button(isPayment ? 'Ya acepté, pagar' : 'Ya acepté'),
    redirect: { show: true, label: 'Abrir Nequi', url: `${origin}/backend/processor/nequi`, timerDuration: 10 },
  };
}

/**
 * Declares the endpoints that store an account at Nequi or Wompi, which then pays later bills. Customers confirm a
 * Nequi account with a one-time code and in Nequi's app, and add a Wompi account on Wompi's page.
 */
export function paymentAccountRoutes({ app, outside, world }: BackEnds): void {
  const { messages } = world;
  const path = '/api/v2.0/payment/:accountType/invoices/me/subscription/newsubscription?_format=json&billingType';
  /** Accounts that a customer is adding but has not confirmed yet, by their token. */
  const unconfirmedAccounts = new Map<unknown, { customer: Customer; account: PaymentAccount }>();

  // The account's own id doubles as the token. Nothing is added to the customer yet. `number` is
  // the phone number for Nequi and the document number for Wompi.
  const begin = (customer: Customer, method: PaymentMethodCode, number: string): string => {
    const account = { id: randomUUID(), method, number };
    unconfirmedAccounts.set(account.id, { customer, account });
    return account.id;
  };
  const finish = (id: unknown): void => {
    // The empty object lets an unknown token reach the refusal below instead of failing while it
    // is unpacked.
    const { customer, account } = unconfirmedAccounts.get(id) ?? {};
    if (!customer || !account) throw refuse(409, 'Esta afiliación ya terminó. Vuelve a empezar.');
    // The token is removed before the account is stored, so it works once: a second request with
    // it gets the 409 and can't store the account twice.
    unconfirmedAccounts.delete(id);
    customer.paymentAccounts.push(account);
  };
  const methodOf = (call: CustomerCall): 'Async_Nequi' | 'Async_Wompi' => {
    call.requirePathWord('accountType', ['mobile', 'home']);
    const { paymentMethod } = call.requireFields('deviceId', 'paymentMethod');
    if (paymentMethod !== 'Async_Nequi' && paymentMethod !== 'Async_Wompi')
      throw refuse(400, `No account of "${paymentMethod}" can be added`);
    return paymentMethod;
  };

  app.post(path, (call): AsyncOrderAnswer => {
    // For Nequi, `formsOf` is told that the session is secure, so the form asks for the phone
    // number but not for a name, and the sign-up form is switched off.
    const method = methodOf(call);
    return {
      config: {
        forms: method === 'Async_Nequi' ? formsOf(method, world, true) : { newSubscription: documents },
        termsAndConditions: bankTerms(call.origin),
        actions: { cancel: button('Cancelar'), submit: button('Continuar') },
      },
    };
  });

  // Wompi needs one PUT, Nequi three, told apart by the body: the number alone sends a code,
  // `verificationCode` returns a `tokenId`, and `confirmSubscription` with that `tokenId` stores
  // the account. Nequi's number is required each time.
  app.put(path, (call): AsyncOrderAnswer => {
    const { body, customer, origin } = call;
    if (methodOf(call) === 'Async_Wompi') {
      const { documentNumber } = call.requireFields('documentType', 'documentNumber', 'email');
      const process = begin(customer, 'Async_Wompi', documentNumber);
      return {
        data: { redirectUrl: shown(`${origin}/backend/processor/wompi?process=${process}`) },
        config: {
          pending: {
            show: true,
            actions: {
              title: shown('Afilia tu cuenta en la página de Bancolombia'),
              description: shown('Cuando termines, vuelve a esta página.'),
              submit: button('Listo'),
            },
          },
        },
      };
    }
    const { numberSubscription } = call.requireFields('numberSubscription');
    // This comes before the code is looked at because the last request needs no
    // `verificationCode`; in the opposite order it would trigger a new code.
    if (body['confirmSubscription'] === true) {
      finish(body['tokenId']);
      return { config: { message: 'Tu cuenta Nequi ha sido agregada.' } };
    }
    // Only a missing code sends a message. An empty one counts as an attempt and goes to
    // `useCode`.
    if (body['verificationCode'] === undefined) {
      messages.sendCode('payment account', numberSubscription);
      return { config: { forms: { otpForm: codeForm(numberSubscription) }, actions: { cancel: button('Salir') } } };
    }
    // The token is created after this check, so a wrong code leaves nothing in
    // `unconfirmedAccounts`.
    if (!messages.useCode('payment account', numberSubscription, body['verificationCode']))
      throw refuse(400, 'El código no es correcto.');
    return {
      data: { tokenId: shown(begin(customer, 'Async_Nequi', numberSubscription)) },
      config: { pending: { show: true, actions: nequiAppTexts(origin, 'subscription') } },
    };
  });

  // This page changes nothing; the account is stored by the PUT with `confirmSubscription`.
  outside.get('/backend/processor/nequi', () => htmlPage('Nequi', 'Aceptaste la notificación. Vuelve a la app.'));
  outside.get('/backend/processor/wompi?process', ({ query }) => {
    // Encoding leaves a UUID as it is, so the posted value still matches the key in the map, while
    // a double quote in another value can't end the attribute.
    const process = `<input type="hidden" name="process" value="${encodeURIComponent(query['process'])}">`;
    const buttons =
      '<button name="choice" value="add">Afiliar</button> <button name="choice" value="leave">Volver</button>';
    // The form has no `action`, so the browser posts to the page's own address with its query,
    // which is why the POST route allows `process` there.
    return htmlPage('Bancolombia', `¿Afilias tu cuenta?</p><form method="post">${process}${buttons}</form><p>`);
  });
  outside.post('/backend/processor/wompi?[process]', (call) => {
    const { process, choice } = call.requireFields('process', 'choice');
    // Another choice skips this and keeps the token, so the customer can still add the account
    // from the same page later.
    if (choice === 'add') finish(process);
    // Return to the app by a general link, which contains neither an account number nor an order id.
    return new Response(undefined, { status: 303, headers: { location: '/status/mobile/invoices/subscribers/me' } });
  });
}

/** Returns the form for the one-time code that proves that the phone number belongs to the customer. */
const codeForm = (number: string) => ({
  ...required('Código', 'tel', 6, 6),
  title: shown('Confirma tu cuenta Nequi'),
  description: shown(`Escribe el código que enviamos al ${number}.`),
  timerDuration: { value: 3, show: true },
  timerMessage: shown('El código venció. Vuelve a empezar.'),
});
