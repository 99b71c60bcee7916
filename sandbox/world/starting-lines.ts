/*
 * Builds lines and home accounts in their first state from a country, a kind and a few digits. The
 * digits run through account ids, phone numbers, invoice ids and serial numbers, so the same input
 * gives the same identifiers, while dates are counted from the moment of the call. `startingLine`
 * prepares the account parts that several kinds share, then lays the fields of the chosen kind
 * over an empty line. Purchases and payments later change a line in place, so each call builds new
 * objects and arrays.
 */
import type { CountryCode } from '@core/names/countries';
import type { UserAccount } from '@core/records/account';
import type { HomeProduct } from '@core/records/consumption';
import { DiallingCode } from '../../src/app/core/names/countries';
import { factsOf, mobileNumber, price } from '../countries';
import { cardExpiry, type Card } from './bank';
import { inDays, type Bill, type Line, type Package, type Renewal } from './lines';

/**
 * A kind selects a whole starting state, so it is finer than the `Plan` that lines.ts derives from
 * the account: "closed", for example, is a prepaid account in maintenance. The two convergent
 * kinds form a pair and must be created with the same ending.
 */
export type LineKind =
  'prepaid' | 'postpaid' | 'hybrid' | 'home' | 'temp' | 'convergentMobile' | 'convergentHome' | 'closed';

/**
 * Local numbers that happen to begin with the same digits as their country's dialling prefix. The app must not remove
 * these digits.
 */
const prefixLookAlikes: Partial<Record<CountryCode, string>> = { GT: '50212502', NI: '50512502' };

/** Creates a prepaid line that no user has linked yet. `number` has no dialling prefix. */
export const unlinkedLine = (country: CountryCode, number: string): Line =>
  startingLine(country, 'prepaid', number.slice(-6), false, number);

/** Creates a line or home account in its initial state. Its numbers end in the digits of `ending`. */
export function startingLine(
  country: CountryCode,
  kind: LineKind,
  ending: string,
  business: boolean,
  local = (ending === '502' && prefixLookAlikes[country]) || mobileNumber(country, ending),
): Line {
  // Ending 401 gives 84014417. The leading 8 matters for convergent pairs, whose mobile half has
  // an id beginning with 9 and links to this one.
  const billingAccountId = `8${ending}4417`;
  // Leaves out `msisdn`, because home accounts have no phone number. Spreading `false` adds
  // nothing, so the accounts of individuals lack the two business fields.
  const common: Omit<UserAccount, 'msisdn'> = {
    billingAccountId,
    customerAccountId: `CA-${ending}`,
    partyType: business ? 'business' : 'individual',
    sourceSystemId: 'CRM',
    country,
    ...(business && { b2bUserRole: 'admin', segment: 'PYME' }),
  };
  // `displayId` is the local number and `msisdn` the same number behind the dialling prefix. They
  // must come from the same `local`, even where that number itself begins with the prefix digits.
  const mobile: Line['account'] = {
    ...common,
    businessUnit: 'mobile',
    msisdn: DiallingCode[country] + local,
    displayId: local,
    planId: `M${ending}`,
  };
  // A home account is displayed by its billing account id. The convergent kind replaces that with
  // the phone number.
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
  // The words for the plan types depend on the country. `planOf` in lines.ts recognizes the plan
  // by them, so the mobile kinds take `billingType` from here.
  const words = factsOf(country).planWords;
  // Has to be spread after `home` to replace the plan name and label that are already set there.
  const named = (planName: string) => ({ planName, displayLabel: planName });
  const money = (dollars: number) => price(country, dollars);

  // Each entry is a function, so only the requested kind is built. The record type demands an
  // entry for every `LineKind`, and each must supply at least the account.
  const kinds: Record<LineKind, () => Partial<Line> & Pick<Line, 'account'>> = {
    // Has no bill, so `payBill` and `chargeToBill` return false for this line.
    prepaid: () => ({
      account: { ...mobile, billingType: words.prepaid, ...named('Prepago') },
      balance: money(12),
      debt: money(1.5),
      creditLimit: money(30),
      promotions: [{ name: 'Saldo promocional', amount: money(2), until: inDays(5) }],
      packages: [
        { name: 'Internet 3 GB', unit: 'data', total: 3072, left: 1280, until: inDays(6) },
        { name: 'Redes sociales', unit: 'data', total: 1024, left: 900, apps: ['globe-active.png'], until: inDays(6) },
        { name: 'Minutos a todo destino', unit: 'minutes', total: 60, left: 15, until: inDays(6) },
        { name: 'SMS a todo destino', unit: 'messages', total: 100, left: 82, until: inDays(6) },
      ],
    }),
    // Balance and credit limit stay at 0, so `spend` and `lend` refuse any positive amount.
    // Purchases can go on the bill instead.
    postpaid: () => ({
      account: { ...mobile, billingType: words.postpaid, ...named('Pospago Plus 20 GB') },
      packages: planOf(20),
      bill: bill(ending, money(30), 9),
    }),
    // The debt leaves credit worth 3 dollars (4.5 - 1.5) before `lend` refuses. One of the two
    // favourite slots is free; the other holds the number that a mobile line with ending 201 gets.
    hybrid: () => ({
      account: { ...mobile, billingType: words.hybrid, ...named('Control 10 GB') },
      balance: money(5),
      debt: money(1.5),
      creditLimit: money(4.5),
      packages: planOf(10),
      renewals: [renewal('1004', 12), renewal('1005', 20)],
      subscriptions: [{ id: 'S-1', name: 'Música sin límites', until: inDays(25) }],
      favorites: {
        id: 'FAV-2',
        name: 'Favoritos sin límites',
        until: inDays(18),
        slots: 2,
        numbers: [mobileNumber(country, '201')],
      },
      doubleTopUp: 'offered',
      bill: bill(ending, money(18), 12),
    }),
    // Of the 45 dollars, 20 are overdue. `invoicesOf` therefore splits the bill into 25 for the
    // latest invoice and 20 for the previous one.
    home: () => ({
      account: home,
      products: productsOf(country, ending),
      bill: withOverdue(bill(ending, money(45), 12), money(20)),
    }),
    // Without earlier invoices, the bill's own month and due date count as the oldest unpaid ones.
    temp: () => ({
      account: { ...home, billingType: 'temp', ...named('Instalación en curso') },
      bill: { ...bill(ending, money(25), 20), earlier: [] },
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
    // This mobile line has no bill, because the bill of its home account covers both accounts. They have the same
    // displayed number.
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
    // Carries the bill for both accounts of the pair. Its business unit is "convergent", so
    // `isMobile` returns false although a phone number is displayed.
    convergentHome: () => ({
      account: { ...home, businessUnit: 'convergent', displayId: local, ...named('Todo en Uno Hogar') },
      products: productsOf(country, ending),
      bill: bill(ending, money(70), 15),
      automaticPaymentCard: visa(`auto-${ending}`),
    }),
  };
  // The fields of the kind come last so that they replace these empty defaults. What a kind
  // doesn't mention stays zero or empty, and optional fields such as `bill` stay undefined.
  return {
    country,
    balance: 0,
    debt: 0,
    creditLimit: 0,
    promotions: [],
    packages: [],
    products: [],
    renewals: [],
    subscriptions: [],
    ...kinds[kind](),
  };
}

/**
 * Returns the packages included in a plan, partly used: 640 of every 1024 MB are left, so 20 GB
 * gives 12800 of 20480. The unlimited minutes have 0 as total and as rest, so `unlimited` must be
 * checked before these numbers are read.
 */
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

/**
 * Creates a bill with earlier invoices of the same amount, which are paid. The file of the oldest invoice is missing.
 */
function bill(ending: string, total: number, dueInDays: number): Bill {
  const due = inDays(dueInDays);
  // `Date` carries months below zero into the previous year, so one month before January is
  // December. It would also carry surplus days into the next month, which is why earlier due dates
  // stop at day 28: a bill due on 31 March follows one due on 28 February, not on a day in March.
  const monthBefore = (months: number, day: number) => new Date(due.getFullYear(), due.getMonth() - months, day);
  // Each invoice bills one month, and falls due in the next one.
  const invoice = (monthsAgo: number) => ({
    invoiceId: `F-${ending}-${String(912 - monthsAgo).padStart(4, '0')}`,
    month: monthBefore(monthsAgo + 1, 1),
    dueDate: monthsAgo ? monthBefore(monthsAgo, Math.min(due.getDate(), 28)) : due,
    total,
  });
  // Latest first, as `oldestOf` and `withOverdue` expect the previous invoice at index 0. Invoice
  // numbers count down from 0912, so these are 0911 to 0908.
  const earlier = [1, 2, 3, 4].map(invoice);
  return { ...invoice(0), paid: 0, earlier: [...earlier, { ...invoice(5), isFileLost: true }] };
}

/**
 * Marks part of a bill as left over from the previous invoice. The bill's total already includes
 * `overdue` and isn't raised, so `overdue` mustn't exceed it. The bill needs at least one earlier
 * invoice.
 */
function withOverdue(bill: Bill, overdue: number): Bill {
  const [last, ...others] = bill.earlier;
  return { ...bill, overdue, earlier: [{ ...last, total: overdue, isCarriedOver: true }, ...others] };
}

/**
 * Builds the products from the inside out: devices go into offerings, and offerings into products.
 * Each displayed value is wrapped by `field`, which uses the same text as raw and formatted value.
 */
function productsOf(country: CountryCode, ending: string): HomeProduct[] {
  const field = (label: string, value: string) => ({ label, value, formattedValue: value, show: true });
  // `place` tells devices of the same model apart, such as the two repeaters. For ending 401 and
  // place 2, the serial number is SN401002 and the MAC address ends in 40:02. A place of two
  // digits would make the last part of the address too long.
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
  // The telephone product has an empty device list, so readers must cope with an offering that has
  // no devices.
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

/**
 * Creates the Visa card that pays bills and renewals automatically. Its number is that of the Visa card that every
 * customer has stored.
 */
const visa = (id: string): Card => ({ id, number: '4111111111111111', ...cardExpiry(), needsCode: false });

/**
 * `offerId` must name an entry of `offers` in catalogue.ts. The renewal and its card share an id,
 * such as R-1004.
 */
const renewal = (offerId: string, days: number): Renewal => ({
  id: `R-${offerId}`,
  offerId,
  card: visa(`R-${offerId}`),
  next: inDays(days),
});
