import type { BackendAction, BackendMessage, BackendResponse, BackendValue, ListOf } from './backend';

/**
 * Number that the app calculates with, such as a balance or the remaining minutes. Decimal numbers may come as text.
 */
export type Measure = BackendValue<number | string>;

/**
 * Set if a widget has nothing to list. "hide" removes the widget; other values show an error card. `title` and
 * `comprarBtn` replace the title and the button of that card.
 */
export interface NoData extends BackendValue<'hide' | 'empty' | 'no_access' | 'is_convergent' | (string & {})> {
  message?: BackendMessage | string | null;
  title?: BackendValue<string> | null;
  comprarBtn?: { show?: boolean | null; name?: string | null; value?: string | null } | null;
}

/** Texts and buttons of a widget. `Action` names the buttons that the widget has. */
export interface CardConfig<Action extends string = never> {
  title?: BackendValue<string> | null;
  message?: string | null;
  actions?: Partial<Record<Action, BackendAction | null>> | null;
}

// Remaining minutes and messages of a line

export type UsageKind = 'callData' | 'messageData';

export interface UsageBalance {
  friendlyName?: BackendValue<string> | null;
  remainingValue?: Measure | null;
  reservedAmount?: Measure | null;
  unlimited?: BackendValue<boolean> | null;
  showBar?: BackendValue<boolean> | null;
  endDateTime?: BackendValue<string> | null;
}

export type UsageBalances = BackendResponse<
  { voiceBalance?: ListOf<UsageBalance>; smsBalance?: ListOf<UsageBalance>; noData?: NoData | null },
  CardConfig<'showDetail' | 'purchase' | 'showDetailWebComponent'>
>;

// Remaining mobile data of a line

export type InternetUsage = BackendResponse<
  {
    description?: BackendValue<string> | null;
    summaryRemainingValue?: Measure | null;
    summaryReservedAmount?: Measure | null;
    summaryUsedValue?: Measure | null;
    summaryDateValue?: BackendValue<string> | null;
    noData?: NoData | null;
  },
  CardConfig<'showDetail' | 'purchase' | 'showDetailWebComponent'> & { footer?: BackendValue<string> | null }
> & {
  /** Date and time after which this answer's link to the page with usage details may no longer work. */
  expirationDate?: string | null;
};

export interface DataBucket {
  /** Icons of the applications that can use this data allowance. The files are in the folder `config.imagePath`. */
  tags?: { imageName?: ListOf<string> } | null;
  name?: BackendValue<string> | null;
  remainingValue?: Measure | null;
  /** Size of the data allowance. The `formattedValue` "Ilimitado" means that the allowance has no limit. */
  reservedAmount?: Measure | null;
  unlimited?: BackendValue<boolean> | null;
  showBar?: BackendValue<boolean> | null;
  validFor?: BackendValue<string> | null;
  isActive?: BackendValue<boolean> | null;
}

export type DataBuckets = BackendResponse<
  { bucketsList?: ListOf<DataBucket>; noData?: NoData | null },
  CardConfig<'purchase'> & { imagePath?: string | null }
>;

// Balance of a line

export interface BalanceBucket {
  name?: BackendValue<string> | null;
  remainingAmount?: Measure | null;
  endDateTime?: BackendValue<string> | null;
}

export type CoreBalances = BackendResponse<
  {
    coreBalance?: Measure | null;
    /** Part of the balance that a payment may use. Only sent if the balance is requested for a payment. */
    coreBalancePayment?: Measure | null;
    BucketsBalanceList?: ListOf<BalanceBucket>;
  },
  CardConfig<'transfer' | 'reload'> & {
    update?: BackendValue<string> | null;
    subtitle?: BackendValue<string> | null;
    details?: BackendValue<string> | null;
    BucketsBalanceList?: { title?: BackendValue<string> | null } | null;
  }
>;

// Plans of lines, and products of home accounts

interface DescribedValue extends BackendValue {
  description?: string | null;
}

export type MobilePlan = BackendResponse<
  {
    planName?: BackendValue<string> | null;
    accountState?: BackendValue | null;
    productOfferingList?: ListOf<BackendValue>;
    billingCycle?: BackendValue | null;
    endDate?: BackendValue | null;
    basicMonthlyAmount?: DescribedValue | null;
    additionalMonthlyAmount?: DescribedValue | null;
    monthlyAmount?: DescribedValue | null;
    lastInvoiceAmount?: BackendValue | null;
    noData?: NoData | null;
  },
  CardConfig<'help' | 'updatePlanButton'> & { titleAdditional?: BackendValue<string> | null }
>;

/** Debt of a line from balance loans, and the amount that it may still borrow. */
export type LendingBalance = BackendResponse<
  { creditAvailable?: Price | null; totalDebt?: Price | null },
  {
    title?: BackendValue<string> | null;
    /** Buttons of the widget, one level deeper than in the answers for other widgets. */
    actions?: { actions?: Partial<Record<'info' | 'purchase' | 'availableLoans', BackendAction | null>> | null } | null;
  }
>;

type Price = BackendValue<ListOf<{ amount?: number | string | null }>>;

/**
 * Texts about the operator's Wi-Fi for homes, and a button that opens a web page about it. `description` is HTML
 * markup.
 */
export type HomeWifi = BackendResponse<
  { noData?: NoData | null },
  CardConfig<'iframe'> & { description?: string | null }
>;

export interface InstalledDevice {
  modelName?: BackendValue<string> | null;
  manufacturer?: BackendValue<string> | null;
  modelId?: BackendValue<string> | null;
  serialNumber?: BackendValue<string> | null;
  extendedUniqueIdentifier?: BackendValue<string> | null;
  typeDevice?: BackendValue<string> | null;
  status?: BackendValue<string> | null;
}

export interface ProductOffering {
  offeringName?: BackendValue<string> | null;
  subscriptionNumber?: BackendValue<string> | null;
  serviceAddress?: BackendValue<string> | null;
  status?: BackendValue<string> | null;
  devicesList?: ListOf<InstalledDevice>;
}

export interface HomeProduct {
  /** Id of the product, such as internet or television. The answer lists the buttons of all products by this id. */
  productId?: BackendValue<string | number> | null;
  /** Name of the product, such as "Televisión HD". `class` is its kind, such as "tv", and chooses the icon. */
  productName?: (BackendValue<string> & { class?: string | null }) | null;
  offeringList?: ListOf<ProductOffering>;
}

/** Buttons of each product of a home account, by the product's id. */
type ProductActions = Record<string, (BackendAction & { params?: unknown }) | undefined | null>;

export type HomeProducts = BackendResponse<
  { products?: ListOf<HomeProduct>; noData?: NoData | null },
  {
    title?: BackendValue<string> | null;
    actions?: {
      detailButton?: ProductActions | null;
      detailButtonWebComponent?: ProductActions | null;
      diagnosticButton?: ProductActions | null;
    } | null;
  }
>;

// Pages with the details of calls, messages and data usage

/** Call or message. `dateTimeStart` begins with year, month and day. */
export interface UsageRecord {
  /** Direction: "S" for an outgoing call or message. */
  eventType?: string | null;
  destination?: BackendValue<string> | null;
  duration?: BackendValue | null;
  dateTimeStart?: BackendValue<string> | null;
}

/** Start or end date of the period for which calls and messages are listed. */
export interface DateFilter extends BackendValue<string> {
  validations?: { minDate?: string | null; maxDate?: string | null } | null;
}

export type UsageDetails = BackendResponse<
  { callsList?: ListOf<UsageRecord>; smsList?: ListOf<UsageRecord>; noData?: NoData | null },
  {
    title?: BackendValue<string> | null;
    description?: string | null;
    form?: {
      filters?: {
        evenType?: { show?: boolean | null; options?: ListOf<BackendValue<string>> } | null;
        startDate?: DateFilter | null;
        endDate?: DateFilter | null;
      } | null;
    } | null;
  }
>;

export interface AppConsumptionEntry {
  appIcon?: { show?: boolean | null; imageName?: string | null } | null;
  appName?: BackendValue<string> | null;
  usedDataPercentage?: Measure | null;
  usedData?: BackendValue | null;
}

/** Data usage of one package, by application. */
export interface PackageHistoryEntry {
  summaryConsumption?: Partial<Record<'usedData' | 'quota' | 'endDate', BackendValue | null>> | null;
  appConsumption?: ListOf<AppConsumptionEntry>;
  /** Message about the package's data usage: either the text itself or a translation key. */
  message?: string | null;
}

export type DataTransparency = BackendResponse<
  { packageHistory?: ListOf<PackageHistoryEntry>; noData?: NoData | null },
  {
    title?: BackendValue<string> | null;
    message?: string | null;
    /** Address of the icons for the apps that have used data, without the file names. */
    imagePath?: string | null;
    form?: {
      /** Selection of a package. The `value` of each option is the package's index in `packageHistory`. */
      filters?: {
        show?: boolean | null;
        label?: string | null;
        options?: ListOf<BackendValue<number | string>>;
      } | null;
    } | null;
  }
>;
