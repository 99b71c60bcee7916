import { FormControl, FormGroup, type ValidationErrors, type ValidatorFn, Validators } from '@angular/forms';
import { customEmailValidator } from '@core/format/validators';
import { listOf } from '@core/format/values';
import type { CardFormField, NewCardForm } from '@core/records/cards';
import { CreditCardInfoPipe } from '@shared/cards/credit-card-info.pipe';
import { askedField, emailMessage, lengthMessage, validatorsOf } from '@shared/forms/configured-field';
import type { TypedForm } from '@shared/forms/typed-as.directive';
import { digitsOf, upTo } from '@shared/forms/typed-digits';
import { expiryOf, expiryValidator, formatExpiry } from './card-expiry';
import { acceptedBrandValidator, cardNumberValidator, formatCardNumber, securityCodeValidator } from './card-number';

/** What was typed of a card. A field that was left alone is absent. */
export interface TypedCard {
  numberCard: string;
  expirationMonth: string;
  expirationYear: string;
  cvv?: string;
  /** The brand's name. */
  cardType?: string;
  name?: string;
  address?: string;
  documentId?: string;
  documentType?: string;
  email?: string;
  phone?: string;
  quotasNumber?: string;
  createPaymentToken: boolean;
  /** Only where the form asks for it. */
  enrollMe?: boolean;
}

interface FieldRow {
  /** The field's entry in the back end's form. */
  entry: keyof NewCardForm;
  id: string;
  autocomplete?: string;
  typedAs?: TypedForm;
  /** Characters that the form in which it is shown adds. */
  maskLength?: number;
  checks?: readonly ValidatorFn[];
  hint?: string;
  error: (errors: ValidationErrors) => string | undefined;
}

const nameCharacters = /^[\dA-Za-záéíóúÁÉÍÓÚÜüñÑ .#@&',-]+$/;

/** The fields with a text, in the order in which they are shown. */
const textFields = {
  creditCard: {
    entry: 'numberCard',
    id: 'cardNumber',
    autocomplete: 'cc-number',
    typedAs: formatCardNumber,
    checks: [cardNumberValidator],
    error: ({ incorrect }) => (incorrect ? 'Tarjeta no aceptada' : 'Número de tarjeta incorrecto'),
  },
  expDate: {
    entry: 'expirationDate',
    id: 'expDate',
    autocomplete: 'cc-exp',
    typedAs: formatExpiry,
    maskLength: 2,
    checks: [expiryValidator],
    hint: 'Búscala en el frente',
    error: () => 'Fecha inválida',
  },
  cvc: {
    entry: 'cvv',
    id: 'cvc',
    autocomplete: 'cc-csc',
    typedAs: upTo(4),
    hint: 'Búscala al reverso',
    error: () => 'CVV incorrecto',
  },
  nameOnCard: {
    entry: 'nameCard',
    id: 'nameOnCard',
    autocomplete: 'cc-name',
    checks: [Validators.pattern(nameCharacters)],
    error: (errors) => lengthMessage(errors) ?? 'Por favor ingresa tu nombre como sale en la tarjeta',
  },
  numberQuotas: { entry: 'numberQuotas', id: 'numberQuotas', error: () => 'Cuotas incorrecto' },
  address: {
    entry: 'address',
    id: 'address',
    autocomplete: 'billing street-address',
    error: ({ maxlength, minlength }) => {
      if (maxlength) return `La dirección debe tener un máximo de ${maxlength.requiredLength} caracteres.`;
      return minlength && `La dirección debe tener al menos ${minlength.requiredLength} caracteres.`;
    },
  },
  documentType: { entry: 'identificationType', id: 'documentType', error: () => 'Documento incorrecto' },
  documentNumber: { entry: 'identificationNumber', id: 'documentNumber', error: () => 'Número incorrecto' },
  email: {
    entry: 'email',
    id: 'email',
    autocomplete: 'email',
    checks: [customEmailValidator],
    error: emailMessage,
  },
  phoneNumber: { entry: 'phone', id: 'phoneNumber', autocomplete: 'tel-national', error: lengthMessage },
} as const satisfies Record<string, FieldRow>;

export type TextFieldName = keyof typeof textFields;
export const textFieldNames = Object.keys(textFields) as TextFieldName[];
export const rowOf = (name: TextFieldName): FieldRow => textFields[name];

/** The form as it is shown. No card can be told without number and expiry: both are asked for unless they are hidden. */
export function askedOf(form: NewCardForm): NewCardForm {
  return {
    ...form,
    numberCard: askedField(form.numberCard, 'Número de tarjeta'),
    expirationDate: askedField(form.expirationDate, 'Vencimiento'),
  };
}

export type CardForm = ReturnType<typeof cardFormOf>;

/** `allowedCards`: words of the brands that are taken. */
export function cardFormOf(config: NewCardForm, allowedCards: readonly string[]) {
  const text = (name: TextFieldName, ...added: ValidatorFn[]) => {
    const { entry, checks = [], maskLength } = rowOf(name);
    return new FormControl<string | null>(
      null,
      validatorsOf(config[entry], { checks: [...checks, ...added], maskLength }),
    );
  };
  const box = (entry: CardFormField | null | undefined, isTicked = false) =>
    new FormControl(isTicked, {
      nonNullable: true,
      validators: validatorsOf(entry, { kind: 'checkbox' }),
    });
  return new FormGroup({
    creditCard: text('creditCard', acceptedBrandValidator(allowedCards)),
    expDate: text('expDate'),
    // The brand says how long a code is, whatever the back end's lengths.
    cvc: new FormControl<string | null>(null, config.cvv?.show ? securityCodeValidator('creditCard') : []),
    nameOnCard: text('nameOnCard'),
    numberQuotas: new FormControl(firstChoice(config.numberQuotas)),
    address: text('address'),
    documentType: new FormControl(
      firstChoice(config.identificationType),
      validatorsOf(config.identificationType, { kind: 'select' }),
    ),
    documentNumber: text('documentNumber'),
    email: text('email'),
    phoneNumber: text('phoneNumber'),
    createPaymentToken: box(config.rememberCard, String(config.rememberCard?.defaultValue) === 'true'),
    // Nobody is enrolled without having asked for it.
    setFlagForAutopayment: box(config.enrollMe),
  });
}

export function typedCardOf(form: CardForm, config: NewCardForm): TypedCard {
  const typed = form.getRawValue();
  const numberCard = digitsOf(typed.creditCard);
  const { month, year } = expiryOf(typed.expDate);
  return {
    numberCard,
    expirationMonth: month,
    expirationYear: year,
    cvv: typed.cvc || undefined,
    cardType: new CreditCardInfoPipe().transform(numberCard, 'name'),
    name: typed.nameOnCard?.trim(),
    address: typed.address?.trim(),
    documentId: typed.documentNumber?.trim(),
    documentType: typed.documentType ?? undefined,
    email: typed.email?.trim(),
    phone: typed.phoneNumber?.trim(),
    quotasNumber: typed.numberQuotas ?? undefined,
    createPaymentToken: typed.createPaymentToken,
    enrollMe: config.enrollMe?.show ? typed.setFlagForAutopayment : undefined,
  };
}

const firstChoice = (field: CardFormField | null | undefined) =>
  (field?.show && listOf(field.options)[0]?.value) || null;
