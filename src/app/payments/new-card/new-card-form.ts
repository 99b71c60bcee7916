import { FormControl, FormGroup, type ValidationErrors, type ValidatorFn, Validators } from '@angular/forms';
import { customEmailValidator } from '@core/format/validators';
import { listOf } from '@core/format/values';
import type { CardFormField, NewCardForm } from '@core/records/cards';
import { CreditCardInfoPipe } from '@shared/cards/credit-card-info.pipe';
import { emailMessage, lengthMessage, requiredField, validatorsOf } from '@shared/forms/configured-field';
import type { TextFormat } from '@shared/forms/typed-as.directive';
import { digitsOf, upTo } from '@shared/forms/typed-digits';
import { expiryOf, expiryValidator, formatExpiry } from './card-expiry';
import { acceptedBrandValidator, cardNumberValidator, formatCardNumber, securityCodeValidator } from './card-number';

/** Data of a card as the user typed it. Fields that the user didn't fill in are absent. */
export interface TypedCard {
  numberCard: string;
  expirationMonth: string;
  expirationYear: string;
  cvv?: string;
  /** Name of the card brand. */
  cardType?: string;
  name?: string;
  address?: string;
  documentId?: string;
  documentType?: string;
  email?: string;
  phone?: string;
  quotasNumber?: string;
  createPaymentToken: boolean;
  /** Whether to pay later bills automatically. Absent if the form doesn't ask. */
  enrollMe?: boolean;
}

interface FieldRow {
  /** Name that this field has in the form that the back end describes. */
  entry: keyof NewCardForm;
  id: string;
  autocomplete?: string;
  typedAs?: TextFormat;
  /**
   * Number of characters that the back end's length limits for this field don't count, such as the blanks in "12 / 27".
   */
  maskLength?: number;
  checks?: readonly ValidatorFn[];
  hint?: string;
  error: (errors: ValidationErrors) => string | undefined;
}

const nameCharacters = /^[\dA-Za-záéíóúÁÉÍÓÚÜüñÑ .#@&',-]+$/;

/** All fields except the checkboxes, in display order. */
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

/**
 * Adds the card number and the expiry date to the form if the back end left them out, because no card works without
 * them. Fields that it hides stay hidden.
 */
export function withRequiredFields(form: NewCardForm): NewCardForm {
  return {
    ...form,
    numberCard: requiredField(form.numberCard, 'Número de tarjeta'),
    expirationDate: requiredField(form.expirationDate, 'Vencimiento'),
  };
}

export type CardForm = ReturnType<typeof cardFormOf>;

/** Creates the form for a new card. `allowedCards` are the names of the accepted brands. */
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
    // The card brand decides on the length of the security code, so the limits that the back end sends are ignored.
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
    // The checkbox for automatic payment starts empty, because only the user may switch it on.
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
