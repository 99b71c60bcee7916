import type { BackendAction, BackendResponse, BackendValue } from './backend';

/** An amount that is calculated with; a decimal number may come as text. */
export type Measure = BackendValue<number | string>;

/** There is nothing to list. "hide" removes the card; other kinds show the error card. */
export interface NoData extends BackendValue<'hide' | 'empty' | 'no_access' | 'is_convergent' | (string & {})> {
  message?: string;
}

/** How a dashboard card presents itself, with the buttons that it knows. */
export interface CardConfig<Action extends string = never> {
  title?: BackendValue<string>;
  message?: string;
  actions?: Partial<Record<Action, BackendAction>>;
}

// Minutes and messages

export type UsageKind = 'callData' | 'messageData';

export interface UsageBalance {
  friendlyName?: BackendValue<string>;
  remainingValue?: Measure;
  reservedAmount?: Measure;
  unlimited?: BackendValue<boolean>;
  showBar?: BackendValue<boolean>;
  endDateTime?: BackendValue<string>;
}

export type UsageBalances = BackendResponse<
  { voiceBalance?: UsageBalance[]; smsBalance?: UsageBalance[]; noData?: NoData },
  CardConfig<'showDetail' | 'purchase' | 'showDetailWebComponent'>
>;

// Mobile data

export type InternetUsage = BackendResponse<
  {
    description?: BackendValue<string>;
    summaryRemainingValue?: Measure;
    summaryReservedAmount?: Measure;
    summaryUsedValue?: Measure;
    summaryDateValue?: BackendValue<string>;
    noData?: NoData;
  },
  CardConfig<'showDetail' | 'purchase' | 'showDetailWebComponent'> & { footer?: BackendValue<string> }
> & {
  /** Date and time after which the answer is stale. */
  expirationDate?: string;
};

export interface DataBucket {
  /** Icons of the applications that the bucket covers; files below `config.imagePath`. */
  tags?: { imageName?: string[] };
  name?: BackendValue<string>;
  remainingValue?: Measure;
  /** A `formattedValue` of "Ilimitado" marks a bucket without a limit. */
  reservedAmount?: Measure;
  unlimited?: BackendValue<boolean>;
  showBar?: BackendValue<boolean>;
  validFor?: BackendValue<string>;
  isActive?: BackendValue<boolean>;
}

export type DataBuckets = BackendResponse<
  { bucketsList?: DataBucket[] | Record<string, DataBucket>; noData?: NoData },
  CardConfig<'purchase'> & { imagePath?: string }
>;

// Money

export interface BalanceBucket {
  name?: BackendValue<string>;
  remainingAmount?: Measure;
  endDateTime?: BackendValue<string>;
}

export type CoreBalances = BackendResponse<
  {
    coreBalance?: Measure;
    /** What a payment may use of the balance; only when asked for a payment. */
    coreBalancePayment?: Measure;
    BucketsBalanceList?: BalanceBucket[];
  },
  CardConfig<'transfer' | 'reload'> & {
    update?: BackendValue<string>;
    subtitle?: BackendValue<string>;
    details?: BackendValue<string>;
    BucketsBalanceList?: { title?: BackendValue<string> };
  }
>;

// Plans and products

interface DescribedValue extends BackendValue {
  description?: string;
}

export type MobilePlan = BackendResponse<
  {
    planName?: BackendValue<string>;
    accountState?: BackendValue;
    productOfferingList?: BackendValue[];
    billingCycle?: BackendValue;
    endDate?: BackendValue;
    basicMonthlyAmount?: DescribedValue;
    additionalMonthlyAmount?: DescribedValue;
    monthlyAmount?: DescribedValue;
    lastInvoiceAmount?: BackendValue;
    noData?: NoData;
  },
  CardConfig<'help' | 'updatePlanButton'> & { titleAdditional?: BackendValue<string> }
>;

export interface InstalledDevice {
  modelName?: BackendValue<string>;
  manufacturer?: BackendValue<string>;
  modelId?: BackendValue<string>;
  serialNumber?: BackendValue<string>;
  extendedUniqueIdentifier?: BackendValue<string>;
  typeDevice?: BackendValue<string>;
  status?: BackendValue<string>;
}

export interface ProductOffering {
  offeringName?: BackendValue<string>;
  subscriptionNumber?: BackendValue<string>;
  serviceAddress?: BackendValue<string>;
  status?: BackendValue<string>;
  devicesList?: InstalledDevice[];
}

export interface HomeProduct {
  /** The key into the action maps. */
  productId?: BackendValue<string | number>;
  /** `class` chooses the icon. */
  productName?: BackendValue<string> & { class?: string };
  offeringList?: ProductOffering[];
}

/** Buttons by product id. */
type ProductActions = Record<string, (BackendAction & { params?: unknown }) | undefined>;

export type HomeProducts = BackendResponse<
  { products?: HomeProduct[]; noData?: NoData },
  {
    title?: BackendValue<string>;
    actions?: {
      detailButton?: ProductActions;
      detailButtonWebComponent?: ProductActions;
      diagnosticButton?: ProductActions;
    };
  }
>;
