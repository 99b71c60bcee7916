import type { CountryCode } from '@core/names/countries';
import type { HomeFieldName } from '@core/records/linking';
import { isoDateOf } from './typed-date';

export interface TypedHomeAccount {
  /** Country of the account, which may differ from that of the app. */
  country: CountryCode;
  idType?: string;
  /** Typed text of each field that the form has shown. */
  typed: Partial<Record<HomeFieldName, string>>;
}

/** Returns the request by which the identity back end finds a home account. Each country requires different data. */
export function homeLinkRequest(account: TypedHomeAccount, appCountry: CountryCode): Record<string, string> {
  const { country, idType = '', typed } = account;
  const { billingAccount, birthdate, clientCode, documentNumber = '', expirationDate } = typed;
  const place = country.toLowerCase();
  if (country === 'GT' && clientCode !== undefined) {
    return { primarySubscriberId: clientCode, billingAccountId: typed.annex ?? '', country: place };
  }
  const owner = {
    documentType: idType.toLowerCase(),
    // The app for Panama sends the numbers of identity documents with their dashes. The apps for other countries remove
    // the dashes.
    documentNumber: appCountry === 'PA' ? documentNumber : documentNumber.replaceAll('-', ''),
    documentAppCountry: place,
    issuingCountry: place,
  };
  const contract = { billingAccountId: billingAccount ?? '' };
  const contractIfAsked = fieldIfAsked('billingAccountId', billingAccount);
  const birth = fieldIfAsked('dateOfBirth', birthdate && isoDateOf(birthdate));
  switch (country) {
    case 'GT':
      return birthdate === undefined ? { ...owner, ...contract } : { ...owner, ...birth };
    case 'BO':
      return { ...owner, ...contractIfAsked, ...birth };
    case 'PA':
      return { ...owner, ...contractIfAsked, customerAccountId: typed.subscriberNumber ?? '' };
    case 'CO':
      return { ...owner, ...contract, ...fieldIfAsked('expirationDate', expirationDate && isoDateOf(expirationDate)) };
    case 'CR':
    case 'HN':
    case 'NI':
    case 'PY':
    case 'SV':
      return { ...owner, ...contract };
  }
}

/** Returns a field for the request, or an empty record if the form didn't ask for this field. */
const fieldIfAsked = (name: string, text: string | undefined): Record<string, string> =>
  text === undefined ? {} : { [name]: text };
