/*
 * Describes, for each country, how a customer adds a line or a home account: the template of the
 * form that asks for the data, and the records that the sandbox accepts as proof of a home
 * account. The template merges a common set of fields with the country's own selectors, whose
 * options list in `require` the fields that belong to them. The proofs are written separately and
 * use other field names than the form. After a change to a country's options, check `homeProofs`
 * too, because nothing connects the two for the compiler.
 */
import type { CountryCode } from '@core/names/countries';
import type { AddServiceTemplate, HomeForm, LinkField } from '@core/records/linking';
import { CountryChoices, DiallingCode } from '../../src/app/core/names/countries';
import { factsOf } from '../countries';
import type { Line } from '../world/lines';

/**
 * The minimum is a number but the maximum is a string. A limit that is left out stays `undefined`,
 * so `needed(5)` sets no maximum.
 */
const needed = (minLength?: number, maxLength?: string) => ({ required: true, minLength, maxLength });

/**
 * The value of an option is the dialling code, not the country's key. The mobile form uses this
 * field as it is, whereas the home form overrides `show`.
 */
const countryCode: LinkField = {
  show: true,
  label: 'País',
  options: CountryChoices.map(({ key, value }) => ({ value: DiallingCode[key], label: value })),
};
const msisdn: LinkField = { show: true, label: 'Número móvil', type: 'tel', validations: needed(7, '10') };

/**
 * Fields of the form that links a home account. Most have no `show`, because the app shows them only after the user has
 * selected an option that requires them.
 */
const homeFields: HomeForm = {
  countryCode: { ...countryCode, show: false },
  msisdn: { ...msisdn, show: false },
  documentNumber: { label: 'Número de documento', type: 'text', validations: needed(5, '20') },
  billingAccount: { label: 'Número de contrato', type: 'tel', validations: needed(5) },
  subscriberNumber: { label: 'Número de suscriptor', type: 'tel', validations: needed(4) },
  birthdate: { label: 'Fecha de nacimiento', type: 'tel', placeholder: 'DD/MM/AAAA', validations: needed(10, '10') },
  expirationDate: {
    label: 'Fecha de vencimiento del documento',
    type: 'tel',
    placeholder: 'DD/MM/AAAA',
    validations: needed(10, '10'),
  },
  clientCode: { label: 'Código de cliente', type: 'tel', validations: needed(4) },
  annex: { label: 'Anexo', type: 'tel', description: 'Lo encuentras en tu factura, junto al código de cliente.' },
};

/**
 * Turns each tuple into an option: the first two texts become `value` and `label`, and all that
 * follow become `require`. For example, `['CI', 'Cédula de identidad', 'documentNumber',
 * 'birthdate']` requires two fields. These names are plain strings, so the compiler doesn't notice
 * a misspelled one. The result has no `show`; a form that begins with this selector must add it.
 */
const idTypes = (...options: [value: string, label: string, ...require: string[]][]): LinkField => ({
  label: 'Tipo de documento',
  options: options.map(([value, label, ...require]) => ({ value, label, require })),
});
/**
 * `show` and `label` must follow the spread, because they add to or replace what `idTypes`
 * returns. An option may require another selector: in Guatemala, `document` requires `idType`,
 * whose options in turn require the number and the birth date.
 */
const services = (...options: Parameters<typeof idTypes>): LinkField => ({
  ...idTypes(...options),
  show: true,
  label: '¿Cómo quieres agregarla?',
});

/**
 * Forms of the countries that identify home accounts by other data than the numbers of an identity document and a
 * contract.
 */
const homeForms: Partial<Record<CountryCode, HomeForm>> = {
  GT: {
    service: services(
      ['client', 'Con mi código de cliente', 'clientCode', 'annex'],
      ['document', 'Con mi documento', 'idType'],
      ['line', 'Con una línea móvil', 'countryCode', 'msisdn'],
    ),
    idType: idTypes(['DPI', 'DPI', 'documentNumber', 'birthdate'], ['PAS', 'Pasaporte', 'documentNumber', 'birthdate']),
  },
  BO: {
    idType: {
      ...idTypes(
        ['CI', 'Cédula de identidad', 'documentNumber', 'birthdate'],
        ['NIT', 'NIT', 'documentNumber', 'billingAccount'],
      ),
      show: true,
    },
  },
  PA: {
    service: services(
      ['subscriber', 'Con mi número de suscriptor', 'documentNumber', 'subscriberNumber'],
      ['contract', 'Con mi número de contrato', 'documentNumber', 'billingAccount'],
    ),
  },
  CO: {
    idType: {
      ...idTypes(
        ['CC', 'Cédula de ciudadanía', 'documentNumber', 'expirationDate'],
        ['CE', 'Cédula de extranjería', 'documentNumber', 'expirationDate'],
      ),
      show: true,
    },
  },
};
/**
 * Used for countries without an entry in `homeForms`. They offer a single document type, taken
 * from the country's facts, together with the contract number. The default case of `homeProofs` is
 * the counterpart.
 */
const otherHomeForm = (country: CountryCode): HomeForm => ({
  idType: { ...idTypes([...factsOf(country).document, 'documentNumber', 'billingAccount']), show: true },
});

/**
 * Returns the data with which customers can prove that a home account is theirs. Each record contains the fields of one
 * request that the back end accepts.
 */
export function homeProofs({ country, account }: Line): Record<string, string>[] {
  const place = country.toLowerCase();
  // The number is fixed, so a test has to enter exactly this one to find the account. Panama
  // passes its own number, which contains hyphens.
  const document = (documentType: string, documentNumber = '8123456') => ({
    documentType,
    documentNumber,
    documentAppCountry: place,
    issuingCountry: place,
  });
  const { billingAccountId, primarySubscriberId } = account;
  // An account may lack this number, but the records hold only strings, hence the fallback.
  const contract = { billingAccountId: billingAccountId ?? '' };
  const dateOfBirth = '1980-03-15';
  // Where a country has two records, their sets of field names must differ, because the endpoint
  // in account-links.ts first selects a record by its names. In Bolivia, `dateOfBirth` marks the
  // first and `billingAccountId` the second.
  switch (country) {
    case 'GT':
      return [
        { primarySubscriberId: primarySubscriberId ?? '', billingAccountId: '1', country: place },
        { ...document('dpi'), dateOfBirth },
      ];
    case 'BO':
      return [
        { ...document('ci'), dateOfBirth },
        { ...document('nit'), ...contract },
      ];
    case 'PA':
      return [
        { ...document('', '8-123-456'), customerAccountId: '552001' },
        { ...document('', '8-123-456'), ...contract, customerAccountId: '' },
      ];
    case 'CO':
      return [{ ...document('cc'), billingAccountId: '', expirationDate: '2031-05-20' }];
    default:
      return [{ ...document(factsOf(country).document[0].toLowerCase()), ...contract }];
  }
}

/**
 * The country's selectors are spread after the common fields, so an entry in `homeForms` could
 * also replace a common field of the same name.
 */
export const addServiceTemplate = (country: CountryCode): AddServiceTemplate => ({
  config: {
    title: { show: true, value: 'Agregar servicios' },
    description: { show: true, value: 'Elige qué servicio quieres agregar a tu cuenta Norvo.' },
    actions: {
      mobile: { show: true, label: 'Móvil' },
      home: { show: true, label: 'Hogar' },
      continue: { show: true, label: 'CONTINUAR' },
    },
    forms: [
      {
        mobileForm: { countryCode, msisdn },
        homeForm: { ...homeFields, ...(homeForms[country] ?? otherHomeForm(country)) },
      },
    ],
    errors: { generic: { description: 'No pudimos enviar el código. Revisa el número e inténtalo de nuevo.' } },
    confirmation: {
      optRequired: {
        title: 'Ingresa el código que enviamos a tu línea',
        description: 'Enviado al',
        forms: { otp: { show: true, label: 'Código', validations: needed(6, '6') } },
        actions: {
          confirm: { show: true, label: 'CONFIRMAR' },
          requestOtp: { show: true, label: 'Enviar otro código', description: '¿No recibiste el código?' },
        },
      },
    },
  },
});
