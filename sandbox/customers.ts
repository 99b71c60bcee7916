import type { CountryCode } from '@core/names/countries';
import type { UserAccount } from '@core/records/account';
import type { HomeProduct } from '@core/records/consumption';
import type { IdentificationDocument } from '@core/records/identity';
import { DiallingCode } from '../src/app/core/names/countries';
import { specialCards, type Card } from './bank';
import { factsOf, mobileNumber, price } from './countries';
import { inDays, type Bill, type Line, type Package } from './lines';

/** Every customer signs in with it. */
export const PASSWORD = 'Kelda123!';

export interface Customer {
  uuid: string;
  email: string;
  /** With the dialling prefix. */
  phone: string;
  givenName: string;
  familyName: string;
  gender: 'Female' | 'male';
  documents: IdentificationDocument[];
  lines: Line[];
  /** Stored for later payments. */
  cards: Card[];
}

type Kind = 'prepaid' | 'postpaid' | 'hybrid' | 'home' | 'temp' | 'convergentMobile' | 'convergentHome' | 'closed';

interface Row {
  user: string;
  name: [given: string, family: string];
  gender: Customer['gender'];
  business?: true;
  /** In the order of the account list, each with the last digits of its number. */
  accounts: [kind: Kind, ending: string][];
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
      ['hybrid', '503'],
      ['home', '504'],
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
];

export const customersOf = (country: CountryCode): Customer[] =>
  rows.map((row, place) => customer(country, row, place));

export const isMobile = ({ account }: Line): boolean => account.businessUnit === 'mobile';

function customer(country: CountryCode, row: Row, place: number): Customer {
  const [givenName, familyName] = row.name;
  return {
    uuid: `5a2d0c1e-7b44-4f0e-9c3a-00000000000${place + 1}`,
    email: `${row.user}@kelda.test`,
    phone: DiallingCode[country] + mobileNumber(country, row.accounts[0]?.[1] ?? `${place + 1}01`),
    givenName,
    familyName,
    gender: row.gender,
    documents: [{ documentType: 'CI', documentNumber: `40${place + 1}5521`, documentVerified: true }],
    lines: row.accounts.map(([kind, ending]) => line(country, kind, ending, row.business ?? false)),
    cards: cardsOf(row),
  };
}

/** One that pays at once and one that wants its code; elena has one for every outcome besides. */
function cardsOf({ user }: Row): Card[] {
  const year = new Date().getFullYear();
  const numbers = ['4111111111111111', '5555555555554444', ...(user === 'elena' ? Object.values(specialCards) : [])];
  const cards = numbers.map((number, place) => ({
    id: `${user}-card-${place + 1}`,
    number,
    month: 11,
    year: year + 3,
    needsCode: place === 1,
  }));
  if (user !== 'elena') return cards;
  return [
    ...cards,
    { id: 'elena-card-expired', number: '4012888888881881', month: 1, year: year - 1, needsCode: false },
  ];
}

/** Local numbers that begin with their own country's dialling prefix, which must survive its removal. */
const prefixLookAlikes: Partial<Record<CountryCode, string>> = { GT: '50212502', NI: '50512502' };

function line(country: CountryCode, kind: Kind, ending: string, business: boolean): Line {
  const local = (ending === '502' && prefixLookAlikes[country]) || mobileNumber(country, ending);
  const billingAccountId = `8${ending}4417`;
  const common: Omit<UserAccount, 'msisdn'> = {
    billingAccountId,
    customerAccountId: `CA-${ending}`,
    partyType: business ? 'business' : 'individual',
    partyRole: 'owner',
    country,
    ...(business && { b2bUserRole: 'admin', segment: 'PYME' }),
  };
  const mobile: Line['account'] = {
    ...common,
    businessUnit: 'mobile',
    msisdn: DiallingCode[country] + local,
    displayId: local,
    planId: `M${ending}`,
  };
  const home: Line['account'] = {
    ...common,
    businessUnit: 'home',
    billingType: 'home',
    displayId: billingAccountId,
    displayLabel: 'Hogar Triple',
    planName: 'Hogar Triple',
    homeid: `H-${ending}`,
    ...(country === 'GT' && { primarySubscriberId: `77${ending}` }),
  };
  const words = factsOf(country).planWords;
  const named = (planName: string) => ({ planName, displayLabel: planName });
  const money = (dollars: number) => price(country, dollars);

  const kinds: Record<Kind, () => Partial<Line> & Pick<Line, 'account'>> = {
    prepaid: () => ({
      account: { ...mobile, billingType: words.prepaid, ...named('Prepago') },
      balance: money(12),
      promotions: [{ name: 'Saldo promocional', amount: money(2), until: inDays(5) }],
      packages: [
        { name: 'Internet 3 GB', unit: 'data', total: 3072, left: 1280, until: inDays(6) },
        { name: 'Redes sociales', unit: 'data', total: 1024, left: 900, apps: ['globe-active.png'], until: inDays(6) },
        { name: 'Minutos a todo destino', unit: 'minutes', total: 60, left: 15, until: inDays(6) },
        { name: 'SMS a todo destino', unit: 'messages', total: 100, left: 82, until: inDays(6) },
      ],
    }),
    postpaid: () => ({
      account: { ...mobile, billingType: words.postpaid, ...named('Pospago Plus 20 GB') },
      packages: planOf(20),
      bill: bill(ending, money(30), 9),
    }),
    hybrid: () => ({
      account: { ...mobile, billingType: words.hybrid, ...named('Control 10 GB') },
      balance: money(5),
      packages: planOf(10),
      bill: bill(ending, money(18), 12),
    }),
    home: () => ({
      account: home,
      products: productsOf(country, ending),
      bill: { ...bill(ending, money(45), -3), overdue: money(20) },
    }),
    temp: () => ({
      account: { ...home, billingType: 'temp', ...named('Instalación en curso') },
      bill: bill(ending, money(25), 20),
    }),
    closed: () => ({
      account: {
        ...mobile,
        billingType: words.prepaid,
        ...named('Prepago'),
        maintenanceMode: true,
        maintenanceModeMessage: 'Estamos mejorando tu línea. Vuelve mañana.',
      },
    }),
    // The bill of a convergent line belongs to its home account, which shares its displayed number.
    convergentMobile: () => ({
      account: {
        ...mobile,
        billingType: words.postpaid,
        ...named('Todo en Uno Móvil'),
        billingAccountId: `9${ending}4417`,
        linkedAccountId: billingAccountId,
      },
      packages: planOf(30),
    }),
    convergentHome: () => ({
      account: { ...home, businessUnit: 'convergent', displayId: local, ...named('Todo en Uno Hogar') },
      products: productsOf(country, ending),
      bill: bill(ending, money(70), 15),
    }),
  };
  return { country, balance: 0, promotions: [], packages: [], products: [], ...kinds[kind]() };
}

const planOf = (gigabytes: number): Package[] => [
  {
    name: `Internet del plan ${gigabytes} GB`,
    unit: 'data',
    total: gigabytes * 1024,
    left: gigabytes * 640,
    until: inDays(17),
  },
  { name: 'Minutos nacionales', unit: 'minutes', total: 0, left: 0, unlimited: true, until: inDays(17) },
  { name: 'SMS nacionales', unit: 'messages', total: 300, left: 120, until: inDays(17) },
];

function bill(ending: string, total: number, dueInDays: number): Bill {
  const period = new Date().toLocaleDateString('es', { month: 'long', year: 'numeric' });
  return { invoiceId: `F-${ending}-0912`, period, total, paid: 0, dueDate: inDays(dueInDays) };
}

function productsOf(country: CountryCode, ending: string): HomeProduct[] {
  const field = (label: string, value: string) => ({ label, value, formattedValue: value, show: true });
  const device = (typeDevice: string, manufacturer: string, modelName: string, place: number) => ({
    modelName: field('Modelo', modelName),
    manufacturer: field('Fabricante', manufacturer),
    modelId: field('Referencia', `${modelName}-${place}`),
    serialNumber: field('Serie', `SN${ending}00${place}`),
    extendedUniqueIdentifier: field('MAC', `00:1B:44:11:${ending.slice(0, 2)}:0${place}`),
    typeDevice: field('Equipo', typeDevice),
    status: field('Estado', 'Activo'),
  });
  const offering = (name: string, place: number, devices: ReturnType<typeof device>[]) => ({
    offeringName: field('Plan', name),
    subscriptionNumber: field('Suscripción', `${ending}${place}88`),
    serviceAddress: field('Dirección', factsOf(country).address),
    status: field('Estado', 'Activo'),
    devicesList: devices,
  });
  const product = (id: string, name: string, type: string, offeringList: ReturnType<typeof offering>[]) => ({
    productId: { value: id },
    productName: { ...field('Producto', name), class: type },
    offeringList,
  });
  return [
    product(`${ending}-1`, 'Internet 200 Mbps', 'internet', [
      offering('Fibra 200 Mbps', 1, [
        device('Módem', 'Arion', 'AX200', 1),
        device('Repetidor', 'Arion', 'MESH2', 2),
        device('Repetidor', 'Arion', 'MESH2', 3),
      ]),
    ]),
    product(`${ending}-2`, 'Televisión HD', 'tv', [
      offering('120 canales', 2, [device('Decodificador', 'Solaris', 'TVBOX4', 1)]),
    ]),
    product(`${ending}-3`, 'Telefonía fija', 'telefonia', [offering('Llamadas nacionales', 3, [])]),
  ];
}
