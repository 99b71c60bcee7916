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

/** What country pickers show, in this order. */
export const CountryChoices: readonly { key: CountryCode; value: string }[] = [
  { key: 'BO', value: 'Bolivia (+591)' },
  { key: 'CO', value: 'Colombia (+57)' },
  { key: 'CR', value: 'Costa Rica (+506)' },
  { key: 'SV', value: 'El Salvador (+503)' },
  { key: 'GT', value: 'Guatemala (+502)' },
  { key: 'HN', value: 'Honduras (+504)' },
  { key: 'NI', value: 'Nicaragua (+505)' },
  { key: 'PY', value: 'Paraguay (+595)' },
  { key: 'PA', value: 'Panama (+507)' },
];

export function countryOfDiallingCode(code: string | undefined): CountryCode | undefined {
  return CountryChoices.find(({ key }) => DiallingCode[key] === code)?.key;
}

interface CountryRules {
  /** Runs on the unified platform (all but Colombia and Guatemala). */
  unified: boolean;
  /** Desktop web pages may show an outside page in a frame. */
  framesOutsidePages: boolean;
  premiumForMobile: boolean;
  /** Web builds try header enrichment. */
  headerEnrichmentOnWeb: boolean;
  /** Each invoice lists the files that it has. Elsewhere all invoices have the same kinds. */
  invoicesListFiles: boolean;
  /** As the back ends and analytics know it; Costa Rica has none. */
  currency?: string;
  phoneLength: readonly [min: number, max: number];
}

const common = {
  unified: true,
  framesOutsidePages: false,
  premiumForMobile: true,
  headerEnrichmentOnWeb: true,
  invoicesListFiles: false,
} as const;

export const countryRules: Record<CountryCode, CountryRules> = {
  BO: { ...common, framesOutsidePages: true, currency: 'BOB', phoneLength: [7, 8] },
  CO: { ...common, unified: false, framesOutsidePages: true, currency: 'USD', phoneLength: [10, 10] },
  CR: {
    ...common,
    premiumForMobile: false,
    headerEnrichmentOnWeb: false,
    invoicesListFiles: true,
    phoneLength: [8, 8],
  },
  SV: { ...common, framesOutsidePages: true, currency: 'SVO', phoneLength: [7, 8] },
  GT: { ...common, unified: false, currency: 'GTQ', phoneLength: [8, 8] },
  HN: { ...common, currency: 'HNL', phoneLength: [8, 8] },
  NI: { ...common, framesOutsidePages: true, headerEnrichmentOnWeb: false, currency: 'NIO', phoneLength: [8, 8] },
  PY: { ...common, invoicesListFiles: true, currency: 'PYG', phoneLength: [9, 10] },
  PA: {
    ...common,
    framesOutsidePages: true,
    headerEnrichmentOnWeb: false,
    invoicesListFiles: true,
    currency: 'PAB',
    phoneLength: [7, 8],
  },
};
