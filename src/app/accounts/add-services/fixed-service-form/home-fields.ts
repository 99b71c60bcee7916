import { FormControl, FormRecord, type ValidatorFn, Validators } from '@angular/forms';
import { listOf } from '@core/format/values';
import type { HomeFieldName, HomeForm, LinkField } from '@core/records/linking';
import { validatorsOf } from '@shared/forms/configured-field';
import type { TextFormat } from '@shared/forms/typed-as.directive';
import { dateValidator, formatDate, pastDateValidator } from './typed-date';

interface FieldRow {
  /** Id of the input element. Tools outside the app, such as analytics, rely on it. */
  id: string;
  /** Label of the field if the back end sends none. */
  label: string;
  checks?: readonly ValidatorFn[];
  typedAs?: TextFormat;
}

/** Text fields of the form for home accounts, in the order in which they are shown. */
export const homeFieldRows: Record<HomeFieldName, FieldRow> = {
  documentNumber: { id: 'documentNumberAddService', label: 'Número de documento' },
  billingAccount: { id: 'billingAccountNumberAddService', label: 'Cuenta de facturación' },
  subscriberNumber: { id: 'subscriberNumberAddService', label: 'Número de suscriptor' },
  birthdate: {
    id: 'dobNotColumbiaNotCurrentCountry',
    label: 'Fecha de nacimiento',
    checks: [pastDateValidator],
    typedAs: formatDate,
  },
  expirationDate: {
    id: 'expirationNotColumbiaNotCurrentCountry',
    label: 'Fecha de vencimiento',
    checks: [dateValidator],
    typedAs: formatDate,
  },
  clientCode: { id: 'documentNumberNotColumbiaNotCurrentCountry', label: 'Código de cliente' },
  annex: { id: 'annexNotColumbiaNotCurrentCountry', label: 'Anexo', checks: [Validators.pattern(/^[\d.]*$/)] },
};
export const homeFieldNames = Object.keys(homeFieldRows) as HomeFieldName[];

/** Returns the value that a field with options has before the user chooses one: its default or its first option. */
export function initialValueOf(field: LinkField | null | undefined): string | undefined {
  const start = field?.defaultValue ?? listOf(field?.options)[0]?.value;
  return start === undefined || start === null ? undefined : String(start);
}

/**
 * Tells whether the form has any field to fill in. Checks all services and types of identity documents that the user
 * can choose, because the form may have fields only for some of them.
 */
export function hasFields(form: HomeForm | null | undefined): boolean {
  if (!form) return false;
  const valuesOf = (field: LinkField | null | undefined) => [
    undefined,
    ...listOf(field?.options).map(({ value }) => String(value ?? '')),
  ];
  const asked = valuesOf(form.service).flatMap((service) =>
    valuesOf(form.idType).flatMap((idType) => [...askedFields(form, service, idType)]),
  );
  return ['msisdn', ...homeFieldNames].some((name) => asked.includes(name));
}

/**
 * Returns the names of the fields that the form shows. The back end lists them for each service and each type of
 * identity document that the user can choose. A form without services also shows the country and the type of document
 * if their `show` is true.
 */
export function askedFields(form: HomeForm, service: string | undefined, idType: string | undefined): Set<string> {
  const hasServices = form.service?.show === true;
  const always = hasServices ? [] : (['countryCode', 'idType'] as const).filter((name) => form[name]?.show);
  const asked = new Set<string>(hasServices ? requiredBy(form.service, service) : always);
  return asked.has('idType') ? new Set([...always, 'idType', ...requiredBy(form.idType, idType)]) : asked;
}

function requiredBy(field: LinkField | null | undefined, chosen: string | undefined): string[] {
  return listOf(listOf(field?.options).find(({ value }) => String(value ?? '') === chosen)?.require);
}

export type HomeFormControls = FormRecord<FormControl<string>>;

export function homeControlsOf(form: HomeForm, asked: ReadonlySet<string>): HomeFormControls {
  const controls = homeFieldNames
    .filter((name) => asked.has(name))
    .map((name) => {
      const { checks, typedAs } = homeFieldRows[name];
      const { required, ...lengths } = form[name]?.validations ?? {};
      // Ignore the back end's length limits for dates, because the validators in `checks` include the length. Always
      // set `show`, because `validatorsOf` returns no validators for a field without it.
      const validations = { required, ...(typedAs ? {} : lengths) };
      const validators = validatorsOf({ show: true, validations }, { checks });
      return [name, new FormControl('', { nonNullable: true, validators })];
    });
  return new FormRecord(Object.fromEntries(controls));
}
