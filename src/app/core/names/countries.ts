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

/** Country names, in the order in which country pickers list them. */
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

export const CountryChoices = (Object.keys(names) as CountryCode[]).map((key) => ({
  key,
  value: `${names[key]} (+${DiallingCode[key]})`,
}));

export function countryOfDiallingCode(code: string | undefined): CountryCode | undefined {
  return CountryChoices.find(({ key }) => DiallingCode[key] === code)?.key;
}

type CountryFeature =
  /**
   * The app has its own pages for transferring balance to another line. In other countries, a page of the back end may
   * offer this.
   */
  | 'balanceTransfers'
  /** Signing up requires consent to the use of personal data. */
  | 'dataConsent'
  /** Customers can add favourite numbers, not only see them. */
  | 'favoriteNumbers'
  /**
   * Customers can take a loan in the widget for balance loans. In other countries, this widget only shows the debt and
   * lets them repay it.
   */
  | 'loanRequests'
  /** Device builds measure the mobile network if the user consents. */
  | 'networkMeasurement'
  /** Customers can send an SMS to receive the phone's settings for mobile data. */
  | 'settingsByMessage'
  /** Lines can be topped up with the codes of printed top-up cards. */
  | 'scratchCards'
  /** The sign-in pages of this country ask for consent to the terms and conditions each time. */
  | 'termsAtSignIn'
  /** The back end reports how much data each app used. */
  | 'usageByApp';

/** Section of the purchases tab that the app opens for each purpose, such as a top-up. */
interface PurchaseSections {
  topUps: 'recharges' | 'recargas';
  calls: 'minutes-sms' | 'minutos' | 'roaming';
  minutes: 'minutes-sms' | 'minutos';
  subscriptions: 'internet' | 'minutos';
  renewals: 'internet' | 'minutos';
}

interface CountryFacts {
  features: readonly CountryFeature[];
  /** Whether the web build may show outside pages in a frame on desktop screens. */
  framesOutsidePages: boolean;

  /** Whether customers can have mobile lines in the app, and not only home accounts. */
  hasLines: boolean;
  /**
   * Way to sign in with a mobile line. "typedCode": the user types a one-time code. "network": the mobile network
   * recognises the line. "host": like "network", but the web build leaves the app for a page of the operator, which
   * recognises the line and leads back.
   */
  lineSignIn: 'host' | 'network' | 'typedCode';
  /** Digits of a phone number. If people write a zero before it, the maximum includes this zero. */
  phoneLength: readonly [min: number, max: number];
  /** Whether people write a zero before their phone number, which the back ends don't accept. */
  writesZeroBeforePhone: boolean;

  homes: {
    /** Whether home accounts have a subscriber's id, like mobile lines. */
    areSubscribers: boolean;
    /** Way to link a home account: with a form, or through the owner's identity document. */
    linkedBy: 'form' | 'document';
    /**
     * Information that the app shows about the installed devices of a home product. "description": all details of each
     * device. "name": only one model and one identifier (see `offeringGroups`).
     */
    devices: readonly ('name' | 'description')[];
  };

  sections: PurchaseSections;
  /** Way in which the back end lists additional internet packages: in a single list, or in groups with names. */
  additionalPackages: 'list' | 'groups' | 'none';
  /** Kinds of plans that can take a balance loan. */
  lendsTo: readonly ('prepaid' | 'hybrid')[];
  /** Tab that opens first for prepaid lines. */
  prepaidStart: 'balances' | 'usage';

  /** Currency code for the back ends and analytics. Costa Rica has none. */
  currency: string | undefined;
  /** Whether each invoice lists its own files. In other countries all invoices offer the same kinds of files. */
  invoicesListFiles: boolean;
  /**
   * Tax number that customers enter for an electronic invoice: digits only, or a NIT, which can also contain hyphens
   * and letters.
   */
  taxNumber: 'digits' | 'nit';
  /** Whether the option to pay the whole bill shows its amount. */
  namesBillTotal: boolean;
  cards: {
    /** Brands accepted for new cards if the back end names none. */
    brands: readonly string[];
    /** Place of the form for storing a card: in the app, or on the card processor's page. */
    storedBy: 'app' | 'processor';
    /** Whether the owner's identity document is stored with the card. */
    haveDocument: boolean;
    /** Place of the terms for storing a card: a page of the app, a web site, or a text of the back end. */
    terms: 'page' | 'site' | 'text';
  };
  orders: {
    /** State that completes an order: paid, or delivered. */
    doneWhen: 'paid' | 'delivered';
    /**
     * Number of status requests for a payment made outside the app, unless its payment method has a rule of its own.
     */
    statusAsked: 'once' | 'repeated';
  };
}

/** Subjects of requests that go to the content back end in some countries, and to the app back end in others. */
export type SharedSubject = 'payments' | 'favorites';

/**
 * Back ends of a country. Countries on the unified platform have a single one. The others have an app back end and an
 * older content back end. `contentServes` says which further requests the older one receives: those about payments, or
 * those about favourite numbers.
 */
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

/**
 * Rules of each country. Every country sets every rule, so that a new one doesn't inherit the rules of others by
 * accident.
 */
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
