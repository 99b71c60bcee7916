import type { CountryCode } from '@core/names/countries';
import type { HomeFieldName } from '@core/records/linking';
import { isoDateOf } from './typed-date';

export interface TypedHomeAccount {
  /** The account's country. */
  country: CountryCode;
  idType?: string;
  /** What was asked for alone. */
  typed: Partial<Record<HomeFieldName, string>>;
}

/** What the identity back end takes to find a home account; each country knows them by other data. */
export function homeLinkRequest(account: TypedHomeAccount, appCountry: CountryCode): Record<string, string> {
  const { country, idType = '', typed } = account;
  const { billingAccount, birthdate, clientCode, documentNumber = '', expirationDate } = typed;
  const place = country.toLowerCase();
  if (country === 'GT' && clientCode !== undefined) {
    return { primarySubscriberId: clientCode, billingAccountId: typed.annex ?? '', country: place };
  }
  const owner = {
    documentType: idType.toLowerCase(),
    // Panamanian numbers have their dashes everywhere.
    documentNumber: appCountry === 'PA' ? documentNumber : documentNumber.replaceAll('-', ''),
    documentAppCountry: place,
    issuingCountry: place,
  };
  const contract = { billingAccountId: billingAccount ?? '' };
  const contractIfAsked = given('billingAccountId', billingAccount);
  const birth = given('dateOfBirth', birthdate && isoDateOf(birthdate));
  switch (country) {
    case 'GT':
      return birthdate === undefined ? { ...owner, ...contract } : { ...owner, ...birth };
    case 'BO':
      return { ...owner, ...contractIfAsked, ...birth };
    case 'PA':
      return { ...owner, ...contractIfAsked, customerAccountId: typed.subscriberNumber ?? '' };
    case 'CO':
      return { ...owner, ...contract, ...given('expirationDate', expirationDate && isoDateOf(expirationDate)) };
    case 'CR':
    case 'HN':
    case 'NI':
    case 'PY':
    case 'SV':
      return { ...owner, ...contract };
  }
}

/** One field, unless it wasn't asked for. */
const given = (name: string, text: string | undefined): Record<string, string> =>
  text === undefined ? {} : { [name]: text };
