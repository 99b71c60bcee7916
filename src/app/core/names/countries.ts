export type CountryCode = 'BO' | 'CO' | 'CR' | 'GT' | 'HN' | 'NI' | 'PA' | 'PY' | 'SV';

export const DiallingCode: Record<CountryCode, string> = {
  CO: '57',
  GT: '502',
  NI: '505',
  BO: '591',
  CR: '506',
  SV: '503',
  HN: '504',
  PY: '595',
  PA: '507',
};

/** In the order of the country pickers. */
const names: Record<CountryCode, string> = {
  BO: 'Bolivia',
  CO: 'Colombia',
  CR: 'Costa Rica',
  SV: 'El Salvador',
  GT: 'Guatemala',
  HN: 'Honduras',
  NI: 'Nicaragua',
  PY: 'Paraguay',
  PA: 'Panama',
};

/** What country pickers show: "Bolivia (+591)". */
export const CountryChoices = (Object.keys(names) as CountryCode[]).map((key) => ({
  key,
  value: `${names[key]} (+${DiallingCode[key]})`,
}));

export function countryOfDiallingCode(code: string | undefined): CountryCode | undefined {
  return CountryChoices.find(({ key }) => DiallingCode[key] === code)?.key;
}

/** What only some countries have. */
type CountryFeature =
  /** The app itself transfers balance. Elsewhere a page of the back end does, if any. */
  | 'balanceTransfers'
  /** Who signs up also agrees to how personal data are used. */
  | 'dataConsent'
  /** Favorite numbers can be chosen, not only read. */
  | 'favoriteNumbers'
  /** The card of the balance offers loans, not only their repayment. */
  | 'loanRequests'
  /** Devices measure the mobile network, with their users' consent. */
  | 'networkMeasurement'
  /** Lines get their settings for mobile data by a message. */
  | 'settingsByMessage'
  /** Cards with a number to scratch free top up. */
  | 'scratchCards'
  /** The terms are asked for at each sign-in. */
  | 'termsAtSignIn'
  /** The back end tells which apps used the data of a line. */
  | 'usageByApp';

/** The sections of the purchases, by what is wanted. */
interface PurchaseSections {
  topUps: 'recharges' | 'recargas';
  calls: 'minutes-sms' | 'minutos' | 'roaming';
  minutes: 'minutes-sms' | 'minutos';
  subscriptions: 'internet' | 'minutos';
  renewals: 'internet' | 'minutos';
}

interface CountryFacts {
  features: readonly CountryFeature[];
  /** Desktop web pages may show an outside page in a frame. */
  framesOutsidePages: boolean;

  /** Customers have lines in the app, not homes alone. */
  hasLines: boolean;
  /**
   * What signs in the owner of a line: the network, which recognises it, or a code that is typed. "host" is the network,
   * too; there, web users take the way by a host of the operator.
   */
  lineSignIn: 'host' | 'network' | 'typedCode';
  phoneLength: readonly [min: number, max: number];
  /** People write a zero before a number, which the back ends don't know. */
  writesZeroBeforePhone: boolean;

  homes: {
    /** Homes are known by a subscriber's id, like lines. */
    areSubscribers: boolean;
    /** They are linked by a form, or by their owner's identity document. */
    linkedBy: 'form' | 'document';
    /** What a product says of its devices: the name of one, or all about each. */
    devices: readonly ('name' | 'description')[];
  };

  sections: PurchaseSections;
  /** Additional packages of the content back end: one list without a name, or groups. */
  additionalPackages: 'list' | 'groups' | 'none';
  /** Who may borrow balance. */
  lendsTo: readonly ('prepaid' | 'hybrid')[];
  /** The first tab of prepaid lines. */
  prepaidStart: 'balances' | 'usage';

  /** As the back ends and analytics know it; Costa Rica has none. */
  currency: string | undefined;
  /** Each invoice lists the files that it has. Elsewhere all invoices have the same kinds. */
  invoicesListFiles: boolean;
  /** What the electronic invoice of a payment names its owner by: digits alone, or a NIT. */
  taxNumber: 'digits' | 'nit';
  /** The choice to pay the whole bill names its amount. */
  namesBillTotal: boolean;
  cards: {
    /** Which a new card may have when the back end names none. */
    brands: readonly string[];
    /** Who takes the data of a card that is to be stored. */
    storedBy: 'app' | 'processor';
    /** Their owner's identity document is stored with them. */
    haveDocument: boolean;
    /** Where their terms stand: on the app's own page, on a web site, or in a text of the back end. */
    terms: 'page' | 'site' | 'text';
  };
  orders: {
    /** An order is done when it is paid, or when it is delivered. */
    doneWhen: 'paid' | 'delivered';
    /** How often the status of a payment made elsewhere is asked for, unless its method says so. */
    statusAsked: 'once' | 'repeated';
  };
}

/** What either back end may serve where there are two. */
export type SharedSubject = 'payments' | 'favorites';

/** One back end serves the unified platform. Elsewhere an older one, for the content, stands beside the app's own. */
type Platform = { unified: true } | { unified: false; contentServes: SharedSubject };

export type CountryRules = CountryFacts & Platform;

const usualSections: PurchaseSections = {
  topUps: 'recharges',
  calls: 'minutes-sms',
  minutes: 'minutes-sms',
  subscriptions: 'internet',
  renewals: 'minutos',
};
const usualHomes = { areSubscribers: false, linkedBy: 'form', devices: ['name'] } as const;
const usualCards = { brands: ['visa', 'mastercard'], storedBy: 'app', haveDocument: false, terms: 'page' } as const;
const usualOrders = { doneWhen: 'delivered', statusAsked: 'repeated' } as const;

/** Each country says everything, so that a new one doesn't get the others' rules unasked. */
export const countryRules: Record<CountryCode, CountryRules> = {
  BO: {
    unified: true,
    features: ['balanceTransfers', 'favoriteNumbers', 'settingsByMessage'],
    framesOutsidePages: true,
    hasLines: true,
    lineSignIn: 'host',
    phoneLength: [7, 8],
    writesZeroBeforePhone: false,
    homes: { ...usualHomes, devices: [] },
    sections: usualSections,
    additionalPackages: 'none',
    lendsTo: ['prepaid', 'hybrid'],
    prepaidStart: 'balances',
    currency: 'BOB',
    invoicesListFiles: false,
    taxNumber: 'digits',
    namesBillTotal: false,
    cards: usualCards,
    orders: usualOrders,
  },
  CO: {
    unified: false,
    contentServes: 'favorites',
    features: ['balanceTransfers', 'dataConsent', 'networkMeasurement', 'settingsByMessage'],
    framesOutsidePages: true,
    hasLines: true,
    lineSignIn: 'host',
    phoneLength: [10, 10],
    writesZeroBeforePhone: false,
    homes: { ...usualHomes, linkedBy: 'document' },
    sections: { ...usualSections, topUps: 'recargas' },
    additionalPackages: 'list',
    lendsTo: ['prepaid'],
    prepaidStart: 'usage',
    currency: 'USD',
    invoicesListFiles: false,
    taxNumber: 'digits',
    namesBillTotal: true,
    cards: { brands: ['visa', 'mastercard', 'amex', 'dinersclub'], storedBy: 'app', haveDocument: true, terms: 'text' },
    orders: { doneWhen: 'paid', statusAsked: 'once' },
  },
  CR: {
    unified: true,
    features: ['settingsByMessage'],
    framesOutsidePages: false,
    hasLines: false,
    lineSignIn: 'network',
    phoneLength: [8, 8],
    writesZeroBeforePhone: false,
    homes: { ...usualHomes, devices: ['name', 'description'] },
    sections: usualSections,
    additionalPackages: 'none',
    lendsTo: ['prepaid'],
    prepaidStart: 'usage',
    currency: undefined,
    invoicesListFiles: true,
    taxNumber: 'digits',
    namesBillTotal: false,
    cards: usualCards,
    orders: usualOrders,
  },
  SV: {
    unified: true,
    features: ['settingsByMessage'],
    framesOutsidePages: true,
    hasLines: true,
    lineSignIn: 'host',
    phoneLength: [7, 8],
    writesZeroBeforePhone: false,
    homes: usualHomes,
    sections: usualSections,
    additionalPackages: 'none',
    lendsTo: ['prepaid'],
    prepaidStart: 'usage',
    currency: 'SVO',
    invoicesListFiles: false,
    taxNumber: 'digits',
    namesBillTotal: false,
    cards: usualCards,
    orders: usualOrders,
  },
  GT: {
    unified: false,
    contentServes: 'payments',
    features: ['favoriteNumbers', 'settingsByMessage', 'usageByApp'],
    framesOutsidePages: false,
    hasLines: true,
    lineSignIn: 'host',
    phoneLength: [8, 8],
    writesZeroBeforePhone: false,
    homes: { ...usualHomes, areSubscribers: true },
    sections: {
      topUps: 'recharges',
      calls: 'minutos',
      minutes: 'minutos',
      subscriptions: 'minutos',
      renewals: 'internet',
    },
    additionalPackages: 'groups',
    lendsTo: ['prepaid'],
    prepaidStart: 'usage',
    currency: 'GTQ',
    invoicesListFiles: false,
    taxNumber: 'nit',
    namesBillTotal: true,
    cards: { ...usualCards, terms: 'site' },
    orders: usualOrders,
  },
  HN: {
    unified: true,
    features: ['settingsByMessage'],
    framesOutsidePages: false,
    hasLines: true,
    lineSignIn: 'host',
    phoneLength: [8, 8],
    writesZeroBeforePhone: false,
    homes: usualHomes,
    sections: usualSections,
    additionalPackages: 'none',
    lendsTo: ['prepaid'],
    prepaidStart: 'usage',
    currency: 'HNL',
    invoicesListFiles: false,
    taxNumber: 'digits',
    namesBillTotal: true,
    cards: usualCards,
    orders: usualOrders,
  },
  NI: {
    unified: true,
    features: ['balanceTransfers'],
    framesOutsidePages: true,
    hasLines: true,
    lineSignIn: 'typedCode',
    phoneLength: [8, 8],
    writesZeroBeforePhone: false,
    homes: usualHomes,
    sections: usualSections,
    additionalPackages: 'list',
    lendsTo: [],
    prepaidStart: 'usage',
    currency: 'NIO',
    invoicesListFiles: false,
    taxNumber: 'digits',
    namesBillTotal: true,
    cards: usualCards,
    orders: usualOrders,
  },
  PY: {
    unified: true,
    features: ['settingsByMessage', 'termsAtSignIn'],
    framesOutsidePages: false,
    hasLines: true,
    lineSignIn: 'host',
    phoneLength: [9, 10],
    writesZeroBeforePhone: true,
    homes: { ...usualHomes, linkedBy: 'document', devices: ['description'] },
    sections: usualSections,
    additionalPackages: 'none',
    lendsTo: ['prepaid', 'hybrid'],
    prepaidStart: 'balances',
    currency: 'PYG',
    invoicesListFiles: true,
    taxNumber: 'digits',
    namesBillTotal: false,
    cards: { ...usualCards, storedBy: 'processor' },
    orders: usualOrders,
  },
  PA: {
    unified: true,
    features: ['balanceTransfers', 'loanRequests', 'scratchCards'],
    framesOutsidePages: true,
    hasLines: true,
    lineSignIn: 'typedCode',
    phoneLength: [7, 8],
    writesZeroBeforePhone: false,
    homes: { ...usualHomes, devices: ['description'] },
    sections: { ...usualSections, calls: 'roaming' },
    additionalPackages: 'none',
    lendsTo: ['prepaid', 'hybrid'],
    prepaidStart: 'usage',
    currency: 'PAB',
    invoicesListFiles: true,
    taxNumber: 'digits',
    namesBillTotal: false,
    cards: usualCards,
    orders: usualOrders,
  },
};
