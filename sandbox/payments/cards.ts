/*
 * Keeps the customer's stored cards, describes the form for new ones, and turns the card data of a
 * request into a `Card`. Card numbers and codes arrive encrypted: the app fetches the public key
 * here, and `world.cardKeys` decrypts what comes back. Both the endpoint that adds a card and
 * `cardToPay` then build the card with `newCard`, so the same checks apply whether a card is
 * stored or pays at once. Answers show cards through `storedCard` or a masked number, never with
 * the full number.
 */
import { randomUUID } from 'node:crypto';
import type { CountryCode } from '@core/names/countries';
import type {
  PublicKeyAnswer,
  AddCardAnswer,
  AddCardRequest,
  CardForms,
  CardFormField,
  DeleteCardAnswer,
  NewCardForm,
  StoredCard,
  StoredCards,
} from '@core/records/cards';
import type { CardPaymentRequest, PurchaseOrder, PurchaseOrderConfig } from '@core/records/orders';
import { countryRules } from '../../src/app/core/names/countries';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { button, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { askBank, brandOf, isCardNumber, maskedCardNumber, type Card } from '../world/bank';
import type { World } from '../world/world';
import { startCardProcess } from './card-processor';

/**
 * Declares the endpoints for the customer's stored cards, the forms for new ones, and the key that encrypts card data.
 */
export function cardRoutes({ app, world }: BackEnds): void {
  const { country } = world;
  const cards = '/api/v2.0/payment/:accountType/invoices/uuid/:uuid/cards';
  // Checks the path before handing out the cards. It returns the customer's array itself, not a
  // copy, so `push` and `splice` in the handlers below change what is stored.
  const own = (call: CustomerCall): Card[] => {
    call.requirePathWord('accountType', ['mobile', 'home']);
    call.requireOwnUuid();
    return call.customer.cards;
  };

  app.get(`${cards}?_format=json`, (call): StoredCards => {
    const tokenizedCards = own(call).map(storedCard);
    return { data: { tokenizedCards }, config: { title: shown('Mis tarjetas'), actions: [button('Agregar tarjeta')] } };
  });

  // The card joins the list only after `newCard` and `askBank` have returned. If either throws,
  // the stored cards stay as they were.
  app.post(`${cards}?_format=json`, (call): AddCardAnswer => {
    const stored = own(call);
    call.requireFields('deviceId');
    const details = (call.body as unknown as AddCardRequest).creditCardDetails;
    const { creditCardNumber, cvv } = world.cardKeys.decryptCardData(details);
    // Passes the whole body, not only the details, so that `newCard` can look for an unencrypted
    // number anywhere in the request. Only the number and the code come from the decrypted data;
    // the expiry is read as sent.
    const card = newCard(country, call.body, creditCardNumber, details.expirationMonth, details.expirationYear);
    askBank(card, cvv);
    stored.push(card);
    return { data: { tokenizedCard: shown(maskedCardNumber(card)) } };
  });

  app.delete(`${cards}/:card?_format=json`, (call): DeleteCardAnswer => {
    const stored = own(call);
    const place = stored.findIndex(({ id }) => id === call.path['card']);
    // This check must come before `splice`: with a place of -1, `splice` would remove the
    // customer's last card instead of none.
    if (place < 0) throw refuse(404, 'La tarjeta ya no está guardada.');
    stored.splice(place, 1);
    return { data: {}, config: { message: 'Eliminamos tu tarjeta.' } };
  });

  // The key must come from the same `world.cardKeys` that later decrypts, or the app's card data
  // couldn't be opened.
  app.get('/api/v2.0/payment/:accountType/uuid/:uuid/code?_format=json', (call): PublicKeyAnswer => {
    call.requirePathWord('accountType', ['mobile', 'home']);
    call.requireOwnUuid();
    return { body: { publicKey: world.cardKeys.publicKey } };
  });

  const form = '/api/v2.0/payment/:accountType/:holder{uuid|subscribers|billingaccounts}';
  const config: PurchaseOrderConfig = {
    actions: { submit: button('Agregar'), cancel: button('Cancelar') },
    termsAndConditions: { show: true, prefix: 'Al continuar aceptas los', label: 'Términos y Condiciones' },
  };
  // Depends on nothing but the country, so the call is ignored and no line is checked.
  app.get(`${form}/me/cards/newcardform?_format=json`, (): PurchaseOrder => ({
    // Put the fields of the card form directly into `forms`, as the real endpoint does. Other endpoints put them into
    // `forms.newCardForm`.
    config: { ...config, forms: newCardForm(country) as CardForms },
  }));

  // Form for a card that will pay the bills of an account.
  app.get(`${form}/:number/cards/newcardform?_format=json`, (call): PurchaseOrder => {
    // Called only for its check of the line in the path; the result isn't needed.
    call.ownLine();
    // Each request in Paraguay starts a new process. It is started without an order, so completing
    // it registers the card for this customer.
    const newBancardForm = country === 'PY' ? startCardProcess(world, call.customer) : undefined;
    return { config: { ...config, forms: { newCardForm: newCardForm(country), newBancardForm } } };
  });
}

/**
 * Converts a card to the form in which the app lists it. For 4111111111111111 with month 3, the
 * masked value is 411111******1111 and the month is "03". `number` itself must not be added to the
 * result.
 */
export function storedCard(card: Card): StoredCard {
  const { id, number, month, year, needsCode } = card;
  return {
    tokenizedCardId: { value: id },
    maskedCreditCardNumber: {
      value: `${number.slice(0, 6)}******${number.slice(-4)}`,
      formattedValue: maskedCardNumber(card),
      show: true,
    },
    expirationMonth: shown(String(month).padStart(2, '0')),
    expirationYear: shown(String(year)),
    cardBrand: shown(brandOf(number).name),
    extraValidationRequired: { value: needsCode },
  };
}

/** Returns the card with which a request pays: a stored one of the customer, or a new one. */
export function cardToPay(
  call: CustomerCall,
  { country, cardKeys }: World,
): { card: Card; code?: string; keep: boolean } {
  const body = call.body as CardPaymentRequest;
  // Decrypts before the kind of card is known, because a payment with a stored card can bring an
  // encrypted code too.
  const opened = cardKeys.decryptCardData(body);
  const code = opened.cvv;
  if (body.tokenizedCardId) {
    call.requireFields('deviceId');
    // Searches only the cards of the calling customer, so the id of someone else's card is refused
    // just like an unknown one.
    const card = call.customer.cards.find(({ id }) => id === body.tokenizedCardId);
    if (!card) throw refuse(403, "The card is not the customer's");
    // A stored card needs the code only if it is marked with `needsCode`. A new card needs it in
    // any case, as the required fields below show.
    if (card.needsCode && !code) throw refuse(400, 'The field "cvv" is missing');
    // `keep` is false because the card is already in the customer's list; storing it again would
    // duplicate it.
    return { card, code, keep: false };
  }
  call.requireFields('numberCard', 'expirationMonth', 'expirationYear', 'cvv', 'name');
  const card = newCard(country, body, opened['numberCard'], body['expirationMonth'], body['expirationYear']);
  // Only the boolean `true` asks to keep the card. The string "true" or a missing field gives
  // false.
  return { card, code, keep: body['createPaymentToken'] === true };
}

/**
 * Validates in a fixed order and throws at the first failure, so the caller gets either a complete
 * card or an exception. The first check also narrows `number` to a string, on which the search in
 * the body and the brand lookup rely. Each call gives a new id, even for a number that is already
 * stored.
 */
function newCard(country: CountryCode, body: object, number: unknown, month: unknown, year: unknown): Card {
  if (typeof number !== 'string' || !isCardNumber(number)) throw refuse(400, 'El número de tarjeta no es válido.');
  // Refuses a request that carries the decrypted number as plain text in any of its fields, which
  // would defeat the encryption.
  if (JSON.stringify(body).includes(number)) throw refuse(400, 'The card number stands in the clear');
  if (!countryRules[country].cards.brands.includes(brandOf(number).word))
    throw refuse(400, 'No aceptamos esta tarjeta.');
  // Accepts "01" to "12". "1", "00" and "13" are refused, and so is the number 1, because it
  // becomes "1" as text.
  if (!/^(0[1-9]|1[0-2])$/.test(String(month))) throw refuse(400, 'The month of expiry needs two digits');
  if (!/^20\d\d$/.test(String(year))) throw refuse(400, 'The year of expiry needs four digits');
  return { id: randomUUID(), number, month: Number(month), year: Number(year), needsCode: false };
}

/** Returns the form for a new card. Its fields differ between countries. */
export function newCardForm(country: CountryCode, asksToEnroll = false): NewCardForm {
  // Describes a required input. The length limits count characters as typed, including separators.
  const field = (
    label: string,
    placeholder: string,
    minLength: number,
    maxLength: number,
    type = 'text',
  ): CardFormField => ({
    show: true,
    label,
    placeholder,
    type,
    validations: { required: true, minLength, maxLength },
  });
  // Describes a required selection, in which each value is also its own label.
  const choice = (label: string, values: string[]): CardFormField => ({
    show: true,
    label,
    placeholder: label,
    validations: { required: true },
    options: values.map((value) => ({ value, label: value })),
  });
  // The limits fit 16 digits without spaces as well as the 19 characters of four groups with three
  // spaces between them.
  const number = field('Número de tarjeta', '0000 0000 0000 0000', 16, 19, 'tel');
  // The brands offered come from the same rules that `newCard` checks, so form and check agree.
  // Where a condition below is false, spreading it adds no field at all, so the app doesn't
  // receive hidden or empty ones.
  return {
    numberCard: {
      ...number,
      validations: { ...number.validations, allowedCreditCards: countryRules[country].cards.brands },
    },
    expirationDate: field('Vencimiento', 'MM / AA', 5, 5, 'tel'),
    cvv: field('CVV', '000', 3, 4, 'tel'),
    nameCard: field('Nombre como aparece en la tarjeta', 'Nombre y apellido', 3, 40),
    ...(country === 'CO' && {
      numberQuotas: choice('Cuotas', ['1', '3', '6', '12']),
      identificationType: choice('Tipo de documento', ['CC', 'CE', 'PA']),
      identificationNumber: field('Número de documento', '0000000', 5, 12),
    }),
    ...(country === 'GT' && { address: field('Dirección', 'Dirección de cobro', 4, 60) }),
    rememberCard: {
      show: true,
      label: 'Guardar esta tarjeta',
      defaultValue: 'false',
      validations: { required: false },
    },
    ...(asksToEnroll && {
      enrollMe: { show: true, label: 'Pagar mis facturas automáticamente', validations: { required: false } },
    }),
  };
}
