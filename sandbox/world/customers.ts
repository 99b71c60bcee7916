import { randomUUID } from 'node:crypto';
import type { CountryCode } from '@core/names/countries';
import type { IdentificationDocument, MfaCode } from '@core/records/identity';
import { DiallingCode } from '../../src/app/core/names/countries';
import { factsOf, mobileNumber } from '../countries';
import { cardExpiry, specialCards, type Card, type PaymentAccount } from './bank';
import type { Line } from './lines';
import { startingLine, type Kind } from './starting-lines';

/** Every customer who has a password starts with this one. */
export const PASSWORD = 'Kelda123!';

/** What stands between a right password and a session. An MFA code says how a one-time code is sent. */
export type Hurdle = 'unconfirmed' | 'temporary password' | 'no tokens' | MfaCode;

export interface Customer {
  uuid: string;
  /** Their short name here. */
  user: string;
  email?: string;
  /** With the dialling prefix. */
  phone?: string;
  /** Without one only their line lets them in. */
  password?: string;
  hurdle?: Hurdle;
  /** Their line alone doesn't let them in. */
  isKnownByEmail?: boolean;
  givenName: string;
  familyName: string;
  gender?: 'Female' | 'male';
  documents: IdentificationDocument[];
  /** Where they can be reached besides. */
  contacts: Contact[];
  lines: Line[];
  /** Those of them that are somebody else's: they can be taken off again. */
  linked: Line[];
  /** Stored for later payments. */
  cards: Card[];
  paymentAccounts: PaymentAccount[];
}

export interface Contact {
  kind: 'phone' | 'email';
  /** A phone has its dialling prefix. */
  value: string;
  isVerified: boolean;
}

interface Row extends Pick<Customer, 'hurdle' | 'isKnownByEmail'> {
  user: string;
  name: [given: string, family: string];
  gender: Customer['gender'];
  business?: true;
  /** Signs in with the phone number. */
  hasNoEmail?: true;
  hasNoPassword?: true;
  hasNoPhone?: true;
  /** One that is verified, unless said otherwise. */
  documents?: 'none' | 'one unverified';
  /** Has another phone and e-mail. */
  hasContacts?: true;
  /** In the order of the account list, each with the last digits of its number. */
  accounts: [kind: Kind, ending: string, role?: 'linked'][];
}

const rows: Row[] = [
  { user: 'ana', name: ['Ana', 'Morales'], gender: 'Female', accounts: [['prepaid', '101']] },
  { user: 'bruno', name: ['Bruno', 'Castillo'], gender: 'male', accounts: [['postpaid', '201']] },
  { user: 'carla', name: ['Carla', 'Benítez'], gender: 'Female', accounts: [['hybrid', '301']] },
  { user: 'diego', name: ['Diego', 'Fuentes'], gender: 'male', accounts: [['home', '401']] },
  {
    user: 'elena',
    name: ['Elena', 'Rojas'],
    gender: 'Female',
    accounts: [
      ['prepaid', '501'],
      ['postpaid', '502'],
      ['hybrid', '503', 'linked'],
      ['home', '504', 'linked'],
      ['convergentMobile', '505'],
      ['convergentHome', '505'],
    ],
  },
  {
    user: 'fabio',
    name: ['Fabio', 'Quintana'],
    gender: 'male',
    business: true,
    accounts: [
      ['postpaid', '601'],
      ['postpaid', '602'],
      ['home', '603'],
    ],
  },
  { user: 'gina', name: ['Gina', 'Solís'], gender: 'Female', accounts: [['temp', '701']] },
  { user: 'ines', name: ['Inés', 'Lara'], gender: 'Female', accounts: [['closed', '801']] },
  { user: 'hugo', name: ['Hugo', 'Paredes'], gender: 'male', accounts: [] },
  {
    user: 'julia',
    name: ['Julia', 'Vega'],
    gender: 'Female',
    hasNoEmail: true,
    hasNoPassword: true,
    accounts: [['prepaid', '1001']],
  },
  { user: 'karla', name: ['Karla', 'Ríos'], gender: 'Female', isKnownByEmail: true, accounts: [['prepaid', '1101']] },
  {
    user: 'luis',
    name: ['Luis', 'Campos'],
    gender: 'male',
    hasNoEmail: true,
    hurdle: 'unconfirmed',
    accounts: [['prepaid', '1201']],
  },
  withHurdle('sinverificar', 'unconfirmed', '1301'),
  withHurdle('sinclave', 'temporary password', '1401'),
  withHurdle('codigo', 'LOGIN:ERR6', '1501'),
  withHurdle('codigocorreo', 'LOGIN:ERR5', '1601'),
  withHurdle('codigooculto', 'LOGIN:ERR7', '1701'),
  withHurdle('sintoken', 'no tokens', '1801'),
  {
    user: 'nora',
    name: ['Nora', 'Salas'],
    gender: 'Female',
    hasNoPhone: true,
    documents: 'none',
    accounts: [['prepaid', '1901']],
  },
  {
    user: 'oscar',
    name: ['Óscar', 'Pineda'],
    gender: 'male',
    documents: 'one unverified',
    hasContacts: true,
    accounts: [['postpaid', '1971']],
  },
  { user: 'pablo', name: ['Pablo', 'Ibarra'], gender: 'male', hasNoEmail: true, accounts: [['prepaid', '1951']] },
];

function withHurdle(user: string, hurdle: Hurdle, ending: string): Row {
  return { user, name: ['Marta', 'Núñez'], gender: 'Female', hurdle, accounts: [['prepaid', ending]] };
}

export const customersOf = (country: CountryCode): Customer[] =>
  rows.map((row, place) => customer(country, row, place));

/** Somebody whom the app didn't know before. */
export const newCustomer = (facts: Pick<Customer, 'user'> & Partial<Customer>): Customer => ({
  uuid: randomUUID(),
  givenName: '',
  familyName: '',
  documents: [],
  contacts: [],
  lines: [],
  linked: [],
  cards: [],
  paymentAccounts: [],
  ...facts,
});

function customer(country: CountryCode, row: Row, place: number): Customer {
  const { user, name, gender, hurdle, isKnownByEmail, accounts } = row;
  const document = {
    documentType: factsOf(country).document[0],
    documentNumber: `40${place + 1}5521`,
    documentVerified: true,
  };
  const another = { documentType: 'PASAPORTE', documentNumber: `AB${place + 1}0077`, documentVerified: false };
  const lines = accounts.map(([kind, ending]) => startingLine(country, kind, ending, row.business ?? false));
  return {
    uuid: `5a2d0c1e-7b44-4f0e-9c3a-${String(place + 1).padStart(12, '0')}`,
    user,
    email: row.hasNoEmail ? undefined : `${user}@kelda.test`,
    phone: row.hasNoPhone
      ? undefined
      : DiallingCode[country] + mobileNumber(country, accounts[0]?.[1] ?? `${place + 1}01`),
    password: row.hasNoPassword ? undefined : PASSWORD,
    hurdle,
    isKnownByEmail,
    givenName: name[0],
    familyName: name[1],
    gender,
    documents: row.documents === 'none' ? [] : row.documents ? [document, another] : [document],
    contacts: row.hasContacts
      ? [
          { kind: 'phone', value: DiallingCode[country] + mobileNumber(country, '9001'), isVerified: true },
          { kind: 'email', value: `${user}.trabajo@kelda.test`, isVerified: true },
        ]
      : [],
    lines,
    linked: lines.filter((_, place) => accounts[place][2] === 'linked'),
    cards: cardsOf(row),
    paymentAccounts: paymentAccountsOf(country, row),
  };
}

/** One that pays at once and one that wants its code; elena has one for every outcome besides. */
function cardsOf({ user }: Row): Card[] {
  const numbers = ['4111111111111111', '5555555555554444', ...(user === 'elena' ? Object.values(specialCards) : [])];
  const cards = numbers.map((number, place) => ({
    id: `${user}-card-${place + 1}`,
    number,
    ...cardExpiry(),
    needsCode: place === 1,
  }));
  if (user !== 'elena') return cards;
  return [
    ...cards,
    { id: 'elena-card-expired', number: '4012888888881881', month: 1, year: cardExpiry().year - 4, needsCode: false },
  ];
}

/** Bruno and elena have paid with them before. */
function paymentAccountsOf(country: CountryCode, { user }: Row): PaymentAccount[] {
  if (country !== 'CO' || !['bruno', 'elena'].includes(user)) return [];
  return [
    { id: `${user}-nequi`, method: 'Async_Nequi', number: mobileNumber(country, '7001') },
    { id: `${user}-bancolombia`, method: 'Async_Bancolombia', number: '40511227002' },
  ];
}
