/*
 * Checks how a home form's configuration decides which fields appear, whether it can be filled in
 * at all and what each field accepts, and then which request the typed text becomes. The tables
 * feed plain configuration objects straight into the functions, so no component is rendered. The
 * two sample configurations below are shared by several tables and are spread into new objects
 * where a case needs a variation.
 */
import { describe, expect, test } from 'vitest';
import type { CountryCode } from '@core/names/countries';
import type { HomeForm } from '@core/records/linking';
import { askedFields, hasFields, homeControlsOf } from './home-fields';
import { type TypedHomeAccount, homeLinkRequest } from './home-link-request';

/**
 * One value is a string and the other a number, because both kinds have to match the selected
 * text: the case with '2' finds the option whose value is 2.
 */
const documents = {
  options: [
    { value: 'CI', require: ['documentNumber', 'birthdate'] },
    { value: 2, require: ['billingAccount'] },
  ],
};
/**
 * The documents carry no `show` here, so they appear only through the service that requires
 * `idType`.
 */
const withServices: HomeForm = {
  service: {
    show: true,
    options: [
      { value: 'client', require: ['clientCode'] },
      { value: 'document', require: ['idType', 'annex'] },
      { value: 'none', require: null },
    ],
  },
  countryCode: { show: true },
  idType: documents,
};

// In the 'document' case the service requires idType and annex, but the chosen 'CI' brings its own
// list: idType stays, documentNumber and birthdate follow, and annex drops out. The country is
// left out as soon as services are shown, although its own `show` is true.
test.each<[string, HomeForm, string | undefined, string | undefined, string[]]>([
  ['the fields that the service requires', withServices, 'client', 'CI', ['clientCode']],
  [
    'the fields that the document requires, instead of those of the service',
    withServices,
    'document',
    'CI',
    ['idType', 'documentNumber', 'birthdate'],
  ],
  ['no fields if the service requires none', withServices, 'none', 'CI', []],
  [
    'country and document if there are no services',
    { countryCode: { show: true }, idType: { ...documents, show: true } },
    undefined,
    '2',
    ['countryCode', 'idType', 'billingAccount'],
  ],
])('a home form shows %s', (_, form, service, idType, fields) => {
  expect([...askedFields(form, service, idType)]).toEqual(fields);
});

/**
 * An entry without `require` is only a caption, so it doesn't make a form usable by itself.
 */
const heading = { value: '', label: 'Elige una opción' };
test.each<[string, HomeForm | null, boolean]>([
  ['services below a heading', { service: { show: true, options: [heading, { value: 1, require: ['annex'] }] } }, true],
  ['documents below a heading', { idType: { show: true, options: [heading, ...documents.options] } }, true],
  ['a heading alone', { service: { show: true, options: [heading] }, idType: documents }, false],
  ['no data', null, false],
])('a home form with %s can be filled in: %s', (_, form, isReady) => {
  expect(hasFields(form)).toBe(isReady);
});

// The year 2980 separates the two kinds of date: a birthdate must lie in the past, while an
// expiration date may lie ahead. 31/02 is refused for both because JavaScript would roll it over
// into March.
test.each([
  ['birthdate', '15/03/1980', true],
  ['birthdate', '31/02/1980', false],
  ['birthdate', '15/03/2980', false],
  ['birthdate', '15/03/80', false],
  ['birthdate', '', false],
  ['expirationDate', '15/03/2980', true],
  ['expirationDate', '31/02/2980', false],
  ['annex', '1a', false],
])('the field %s accepts "%s": %s', (name, text, isRight) => {
  const form: HomeForm = { [name]: { validations: { required: true } } };
  const { controls } = homeControlsOf(form, new Set([name]));
  controls[name].setValue(text);
  expect(controls[name].valid).toBe(isRight);
});

// Each case uses the same country for the account and the app, so only Panama keeps the dash in
// '8-123'. Elsewhere it becomes '8123', while the dot in '8.123-' survives. Fields that a country
// must send are present as '' even if nothing was typed.
describe('the request for a home account contains the data that its country needs', () => {
  const birthdate = '15/03/1980';
  const place = (country: string) => ({ documentAppCountry: country, issuingCountry: country });
  const owner = (country: string) => ({ documentType: 'ci', documentNumber: '8123', ...place(country) });

  test.each<[CountryCode, TypedHomeAccount['typed'], object]>([
    ['GT', { clientCode: '77', annex: '1' }, { primarySubscriberId: '77', billingAccountId: '1', country: 'gt' }],
    ['GT', { documentNumber: '8-123', birthdate }, { ...owner('gt'), dateOfBirth: '1980-03-15' }],
    ['BO', { documentNumber: '8-123', birthdate }, { ...owner('bo'), dateOfBirth: '1980-03-15' }],
    ['BO', { documentNumber: '8123', billingAccount: '9' }, { ...owner('bo'), billingAccountId: '9' }],
    ['PA', { documentNumber: '8-123' }, { ...owner('pa'), documentNumber: '8-123', customerAccountId: '' }],
    [
      'CO',
      { documentNumber: '8.123-', expirationDate: '20/05/2031' },
      { ...owner('co'), documentNumber: '8.123', billingAccountId: '', expirationDate: '2031-05-20' },
    ],
    ['HN', { billingAccount: '9' }, { ...owner('hn'), documentNumber: '', billingAccountId: '9' }],
  ])('%s: %o', (country, typed, request) => {
    expect(homeLinkRequest({ country, idType: 'CI', typed }, country)).toEqual(request);
  });
});
