/*
 * Checks how the back end's field descriptions become a form, and how the filled form becomes the
 * card data for requests. Most tests start from one valid, filled form and change a single thing,
 * so a failure points to that change.
 */
import type { CardFormField, NewCardForm } from '@core/records/cards';
import { beforeEach, expect, test } from 'vitest';
import { type CardForm, cardFormOf, typedCardOf, withRequiredFields } from './new-card-form';

/**
 * Without an argument the field is required; an empty object makes it optional, as for the e-mail
 * address below.
 */
const field = (validations: CardFormField['validations'] = { required: true }): CardFormField => ({
  show: true,
  validations,
});
/**
 * The expiry limit of 5 fits "12 / 40", which has 7 characters, because 2 characters of the
 * separator aren't counted. `enrollMe` asks for a ticked box, but the form starts it unticked, so
 * the expected card has false.
 */
const config: NewCardForm = {
  numberCard: field({ required: true, minLength: 16, maxLength: 19 }),
  expirationDate: field({ required: true, minLength: 5, maxLength: 5 }),
  cvv: field(),
  nameCard: field(),
  identificationType: { ...field(), options: [{ value: 'CC', label: 'Cédula' }] },
  email: field({}),
  rememberCard: { show: true, defaultValue: 'true' },
  enrollMe: { show: true, defaultValue: 'true' },
};
const filled = {
  creditCard: '4111 1111 1111 1111',
  expDate: '12 / 40',
  cvc: '123',
  nameOnCard: ' José Ñandú ',
};

let form: CardForm;
// A new form for each test keeps changes from leaking into the next. `patchValue` leaves the other
// controls at their initial values, such as the first document type, "CC".
beforeEach(() => {
  form = cardFormOf(config, ['visa']);
  form.patchValue(filled);
});

test('returns the card as requests need it, without fields that the user did not fill in', () => {
  expect(form.valid).toBe(true);
  // The JSON round trip drops keys whose value is undefined, as happens in a request body. The
  // untouched e-mail address disappears this way.
  expect(JSON.parse(JSON.stringify(typedCardOf(form, config)))).toEqual({
    numberCard: '4111111111111111',
    expirationMonth: '12',
    expirationYear: '2040',
    cvv: '123',
    cardType: 'VISA',
    name: 'José Ñandú',
    documentType: 'CC',
    createPaymentToken: true,
    enrollMe: false,
  });
});

test.each([
  ['a brand that is not accepted', { creditCard: '5555 5555 5555 4444' }],
  ['a name with invalid characters', { nameOnCard: 'José!' }],
  ['an invalid e-mail address', { email: 'jose@' }],
  ['no security code', { cvc: '' }],
])('the card form is invalid with %s', (_, change) => {
  form.patchValue(change);
  expect(form.valid).toBe(false);
});

test('the card form does not require fields that the back end does not ask for', () => {
  // The hidden security code gets no validator, and the fields missing here add no requirement, so
  // the number alone is enough.
  const short = cardFormOf({ numberCard: config.numberCard, cvv: { show: false } }, ['visa']);
  short.patchValue({ creditCard: filled.creditCard });
  expect(short.valid).toBe(true);
  expect(typedCardOf(short, {})).toMatchObject({ cvv: undefined, enrollMe: undefined });
});

// A `show` of null counts as left out, not as hidden, so the field is added all the same.
test.each([{ numberCard: null, expirationDate: null }, { numberCard: { show: null } }, {}])(
  'the card form asks for number and expiry date even if the back end only sends %o',
  (form) => {
    const asked = withRequiredFields(form);
    expect(asked).toMatchObject({ numberCard: { show: true }, expirationDate: { show: true, label: 'Vencimiento' } });
    // Nothing has been typed yet, so the form is invalid only if the added fields are really
    // required.
    expect(cardFormOf(asked, ['visa']).valid).toBe(false);
  },
);
