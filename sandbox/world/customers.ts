import { randomUUID } from 'node:crypto';
import type { CountryCode } from '@core/names/countries';
import type { IdentificationDocument, MfaCode } from '@core/records/identity';
import { DiallingCode } from '../../src/app/core/names/countries';
import { factsOf, mobileNumber } from '../countries';
import { cardExpiry, specialCards, type Card, type PaymentAccount } from './bank';
import type { Line } from './lines';
import { startingLine, type LineKind } from './starting-lines';

/** Initial password of every customer who has one. */
export const PASSWORD = 'Kelda123!';

/**
 * Reason why the correct password doesn't open a session at once. An MFA code means that the customer also needs a
 * one-time code, and names the channel that delivers it.
 */
export type SignInObstacle = 'unconfirmed' | 'temporary password' | 'no tokens' | MfaCode;

export interface Customer {
  uuid: string;
  /** Short name, such as "ana". */
  user: string;
  email?: string;
  /** Phone number with the dialling prefix. */
  phone?: string;
  /** Password for the sign-in. Undefined if the customer can only sign in with their line. */
  password?: string;
  signInObstacle?: SignInObstacle;
  /** True if the back end refuses to sign the customer in by their line, because they have an e-mail address. */
  isKnownByEmail?: boolean;
  givenName: string;
  familyName: string;
  gender?: 'Female' | 'male';
  documents: IdentificationDocument[];
  /** Phone numbers and e-mail addresses besides those in `phone` and `email`. */
  contacts: Contact[];
  lines: Line[];
  /** Accounts from `lines` that belong to somebody else. The customer can remove them. */
  linked: Line[];
  /** Cards that are stored for later payments. */
  cards: Card[];
  paymentAccounts: PaymentAccount[];
}

export interface Contact {
  kind: 'phone' | 'email';
  /** E-mail address, or phone number with the dialling prefix. */
  value: string;
  isVerified: boolean;
}

interface Row extends Pick<Customer, 'signInObstacle' | 'isKnownByEmail'> {
  user: string;
  name: [given: string, family: string];
  gender: Customer['gender'];
  business?: true;
  /** Whether the customer has no e-mail address, and signs in with the phone number. */
  hasNoEmail?: true;
  hasNoPassword?: true;
  hasNoPhone?: true;
  /**
   * Identity documents: by default a verified one. With "one unverified", the customer also has one that isn't
   * verified.
   */
  documents?: 'none' | 'one unverified';
  /** True if the customer has a second phone number and a second e-mail address. */
  hasContacts?: true;
  /** Accounts in the order of the account list. `ending` contains the last digits of their numbers. */
  accounts: [kind: LineKind, ending: string, role?: 'linked'][];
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
    signInObstacle: 'unconfirmed',
    accounts: [['prepaid', '1201']],
  },
  rowWithObstacle('sinverificar', 'unconfirmed', '1301'),
  rowWithObstacle('sinclave', 'temporary password', '1401'),
  rowWithObstacle('codigo', 'LOGIN:ERR6', '1501'),
  rowWithObstacle('codigocorreo', 'LOGIN:ERR5', '1601'),
  rowWithObstacle('codigooculto', 'LOGIN:ERR7', '1701'),
  rowWithObstacle('sintoken', 'no tokens', '1801'),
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

function rowWithObstacle(user: string, signInObstacle: SignInObstacle, ending: string): Row {
  return { user, name: ['Marta', 'Núñez'], gender: 'Female', signInObstacle, accounts: [['prepaid', ending]] };
}

export const customersOf = (country: CountryCode): Customer[] =>
  rows.map((row, place) => customer(country, row, place));

/** Creates a customer in addition to the predefined ones. */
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
  const { user, name, gender, signInObstacle, isKnownByEmail, accounts } = row;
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
    signInObstacle,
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

/**
 * Returns the stored cards of a customer: one that pays at once and one that needs its security code. elena also has
 * one for each outcome in `specialCards`, and an expired one.
 */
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

/** Returns the stored payment accounts of a customer. Only bruno and elena have some, in Colombia. */
function paymentAccountsOf(country: CountryCode, { user }: Row): PaymentAccount[] {
  if (country !== 'CO' || !['bruno', 'elena'].includes(user)) return [];
  return [
    { id: `${user}-nequi`, method: 'Async_Nequi', number: mobileNumber(country, '7001') },
    { id: `${user}-bancolombia`, method: 'Async_Bancolombia', number: '40511227002' },
  ];
}
