import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import { customEmailValidator } from '@core/format/validators';
import type { AccountStep } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { BackendField } from '@core/records/backend';
import type { AsyncOrderAnswer } from '@core/records/orders';
import { lengthOf, validatorsOf } from '@shared/forms/configured-field';
import type { TextFormat } from '@shared/forms/typed-as.directive';
import { upTo } from '@shared/forms/typed-digits';

/** Fields of the form for a paying account that isn't stored yet, by the names that the back end uses. */
const rows = {
  documentType: { id: 'documentType' },
  documentNumber: { id: 'documentNumber' },
  nameSubscription: { id: 'name', autocomplete: 'name' },
  email: { id: 'email', autocomplete: 'email' },
  numberSubscription: { id: 'phoneNumber', autocomplete: 'tel-national' },
} as const satisfies Record<string, { id: string; autocomplete?: string }>;
type FieldName = keyof typeof rows;
/** Names of the form's fields in display order. */
const names = Object.keys(rows) as FieldName[];

export type TypedAccount = Record<FieldName, string>;

interface AccountField {
  id: string;
  autocomplete?: string;
  field: BackendField;
  control: FormControl<string>;
  typedAs?: TextFormat;
  maxLength?: number;
}

export interface AccountForm {
  group: FormGroup<Record<FieldName, FormControl<string>>>;
  /** Visible fields. The back end decides which ones these are. */
  fields: AccountField[];
}

/**
 * Creates the form in which the customer enters a paying account that isn't stored yet. Returns undefined if the
 * payment method needs no such form.
 */
export function accountFormOf({ config }: AsyncOrderAnswer, { method, payment }: AccountStep): AccountForm | undefined {
  const { asyncForm, newSubscription } = config?.forms ?? {};
  const { hasAccountForm, keepsAccounts } = factsOfMethod(method);
  const isWanted = hasAccountForm || !payment || !keepsAccounts || newSubscription?.showForm;
  const form: FieldsOf | null | undefined = hasAccountForm ? asyncForm : newSubscription;

  const known = (name: FieldName) => [asyncForm, newSubscription].map((form?: FieldsOf | null) => form?.[name]?.value);
  const control = (name: FieldName) => {
    const isKnown = hasAccountForm || name === 'documentType' || name === 'documentNumber';
    const start = isKnown ? known(name).find(Boolean) : undefined;
    return new FormControl(String(start ?? ''), { nonNullable: true, validators: rulesOf(name, form?.[name]) });
  };
  const controls = Object.fromEntries(names.map((name) => [name, control(name)])) as Record<
    FieldName,
    FormControl<string>
  >;
  const fields = names.flatMap((name): AccountField[] => {
    const field = form?.[name];
    if (!field?.show) return [];
    const length = lengthOf(field, 'maxLength');
    // Limit numbers with `typedAs`, because `maxlength` would also count the blanks in a pasted number.
    const isNumber = ['number', 'tel'].includes(field.type ?? '');
    const shape = isNumber ? { typedAs: upTo(length ?? Infinity) } : { maxLength: length };
    return [{ ...rows[name], field, control: controls[name], ...shape }];
  });
  return isWanted && fields.length ? { group: new FormGroup(controls), fields } : undefined;
}

type FieldsOf = Partial<Record<FieldName, BackendField | null>>;

function rulesOf(name: FieldName, field: BackendField | null | undefined): ValidatorFn[] {
  if (name === 'documentType') return field?.show ? [Validators.required] : [];
  return validatorsOf(field, { checks: name === 'email' ? [customEmailValidator] : [] });
}

export function typedAccountOf({ group }: AccountForm): TypedAccount {
  const typed = group.getRawValue();
  return Object.fromEntries(names.map((name) => [name, typed[name].trim()])) as TypedAccount;
}
