import { FormControl, FormGroup, type ValidationErrors, type ValidatorFn, Validators } from '@angular/forms';
import { customEmailValidator } from '@core/format/validators';
import { listOf } from '@core/format/values';
import type { CardFormField } from '@core/records/cards';
import type { BankFormField, BankForms } from '@core/records/orders';
import { lengthMessage, validatorsOf } from '@shared/forms/configured-field';

type Fields = BankForms['asyncForm'];

interface FieldRow {
  /** Name that this form field has in the request with the payer's data. */
  payload: string;
  /** Whether the user chooses the value from a list. */
  isChoice?: true;
  type?: 'email' | 'tel';
  autocomplete?: string;
  checks?: readonly ValidatorFn[];
}

/** Fields for the payer's data, in the order in which the request contains them. */
const rows: Record<BankFormField, FieldRow> = {
  customerName: { payload: 'customerName', autocomplete: 'name' },
  customerType: { payload: 'customerType', isChoice: true },
  documentType: { payload: 'documentType', isChoice: true },
  documentNumber: { payload: 'documentNumber' },
  email: { payload: 'email', type: 'email', autocomplete: 'email', checks: [customEmailValidator] },
  address: { payload: 'address', autocomplete: 'street-address' },
  phoneNumber: { payload: 'phone', type: 'tel', autocomplete: 'tel-national' },
  bankList: { payload: 'bankCode', isChoice: true },
};
const names = Object.keys(rows) as BankFormField[];

const shownOrder: readonly BankFormField[] = [
  'bankList',
  'customerType',
  'customerName',
  'documentType',
  'documentNumber',
  'email',
  'address',
  'phoneNumber',
];

export type BankForm = ReturnType<typeof bankFormOf>;

/** Creates the form for the payer's data, filled with the values that the back end already knows. */
export function bankFormOf(fields: Fields) {
  const controls = names.map((name) => {
    const field = fields?.[name];
    // If the options don't include the preselected value, start with an empty field, because the select field couldn't
    // show that value.
    const isMissing = isShown(name, field) && choicesOf(name, field).length && !chosenOf(name, field);
    return [
      name,
      new FormControl(isMissing ? '' : textOf(field), { nonNullable: true, validators: rulesOf(name, field) }),
    ];
  });
  return new FormGroup(Object.fromEntries(controls) as Record<BankFormField, FormControl<string>>);
}

export function shownFields(fields: Fields, form: BankForm) {
  return shownOrder.flatMap((name) => {
    const field = fields?.[name];
    const { type, autocomplete } = rows[name];
    if (!isShown(name, field)) return [];
    const prompt = listOf(field.options)[0]?.label ?? '';
    return [{ name, field, control: form.controls[name], type, autocomplete, prompt, chosen: chosenOf(name, field) }];
  });
}

/**
 * Returns the payer's data for the request. For empty and hidden fields, it contains the value that the back end sent.
 */
export function payerOf(form: BankForm, fields: Fields): Record<string, string | undefined> {
  const typed = form.getRawValue();
  const data = names.map((name) => {
    const unchanged = fields?.[name] ? textOf(fields[name]) || undefined : '';
    return [rows[name].payload, typed[name].trim() || unchanged];
  });
  return Object.fromEntries(data);
}

/** Returns the option of a select field that the back end has preselected. */
function chosenOf(name: BankFormField, field: CardFormField) {
  return choicesOf(name, field).find(({ value }) => value && value === field.value);
}

/** Returns the options of a field. The first entry of the list of banks is left out, because it is only a prompt. */
const choicesOf = (name: BankFormField, field: CardFormField) =>
  listOf(field.options).slice(name === 'bankList' ? 1 : 0);

/**
 * Whether a field is shown. An empty list of banks is hidden, because nobody could choose from it. The form can then be
 * sent without a bank, and the back end says what is missing. Other fields without options are shown as text fields.
 */
const isShown = (name: BankFormField, field: CardFormField | null | undefined): field is CardFormField =>
  field?.show === true && (name !== 'bankList' || choicesOf(name, field).length > 0);

export function messageOf(errors: ValidationErrors): string | undefined {
  return errors['inValidEmail'] ? 'El correo electrónico es invalido.' : lengthMessage(errors);
}

const textOf = (field: CardFormField | null | undefined): string => String(field?.value ?? '');

function rulesOf(name: BankFormField, field: CardFormField | null | undefined): ValidatorFn[] {
  const { isChoice, checks } = rows[name];
  if (!isChoice) return validatorsOf(field, { checks });
  return isShown(name, field) ? [Validators.required] : [];
}
