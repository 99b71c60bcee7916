import type { BackendAction, BackendField, BackendResponse, BackendValue } from './backend';
import type { NoData } from './consumption';
import type { CheckTitles } from './orders';

export interface Price {
  amount: number;
  currencyId?: string;
}

/** A package that can be bought. */
export interface OfferProduct {
  offerId?: BackendValue<string | number>;
  /** The class "autopackets" marks a package that renews itself. */
  offerName?: BackendValue<string> & { class?: string };
  /** Guatemala sends a single value. */
  price?: BackendValue<Price[] | Price | number | string>;
  description?: BackendValue<string>;
  tags?: { show?: boolean; imageName?: string[] };
  validity?: BackendValue<string>;
  share?: { show?: boolean };
  isBestOffer?: boolean;
  confirmation?: CheckTitles;
  // Plain values that some products carry in place of the fields above.
  packageId?: string | number;
  name?: string;
  formattedValue?: string;
}

export interface OfferSubcategory {
  label?: string;
  show?: boolean;
  expand?: boolean;
  /** A text when there are none. */
  products?: OfferProduct[] | string;
}

export interface OfferCategory {
  label?: string;
  show?: boolean;
  expand?: boolean;
  /** A text when there are none. */
  products?: OfferProduct[] | string;
  subcategories?: OfferSubcategory[];
}

/** A tab of the catalogue. */
export interface OfferSection {
  /** The tab's key: "internet", "roaming", "recharges" … */
  class: string;
  label?: string;
  show?: boolean;
  banner?: { show?: boolean; title?: string; description?: string };
  /** A text when there are none, as in the section of top-ups. */
  categories?: OfferCategory[] | string;
}

export type AvailableOffers = BackendResponse<
  { sections?: OfferSection[] },
  { imagePath?: string; actions?: { share?: BackendAction } }
>;

/** A link that leads to an offer. */
export interface OfferLink {
  data?: { link?: string; message?: BackendValue<string> };
}

// For another number

/** The invitation to buy a package for another line. */
export type ThirdPartyPackage = BackendResponse<
  unknown,
  {
    imagePath?: { url?: string };
    thirdPartyPurchase?: { banner?: { show?: boolean; url?: string }; subtitle?: BackendValue<string> };
    description?: string;
    actions?: { start?: BackendAction };
  }
>;

/** Here the back end writes the lengths in lower case. */
interface NumberField extends Omit<BackendField, 'validations'> {
  validations?: { minlength?: number | string; maxlength?: number | string };
}

/** The form in which the other number is typed. */
export type RecipientForm = BackendResponse<
  unknown,
  {
    title?: BackendValue<string>;
    description?: string;
    forms?: { addRecipient?: { fields?: { msisdn?: NumberField } } };
    actions?: { cancel?: BackendAction; continue?: BackendAction };
  }
>;

/** Whether another number may receive a top-up or package; also the answer to a registration. */
export type NumberCheck = BackendResponse<{ result?: BackendValue<boolean> & { message?: string } }>;

// Favourite numbers. These records write `formatValue`.

interface FavoriteValue {
  show?: boolean;
  value?: string | number;
  formatValue?: string;
}

export interface FavoritePlan {
  name?: FavoriteValue;
  expirationDate?: FavoriteValue;
  /** Its `formatValue` is the plan's id. */
  favoritePlan?: FavoriteValue;
  /** The value "empty" marks a free slot. */
  favoriteNumbers?: FavoriteValue[];
}

export type FavoriteNumbers = BackendResponse<
  { favoritePlans?: FavoritePlan[]; noData?: NoData; message?: string },
  { title?: BackendValue<string>; actions?: { acquirePlan?: BackendAction } }
>;

export type FavoriteForm = BackendResponse<
  unknown,
  {
    form?: { registerFavorite?: { description?: BackendValue<string>; msisdn?: NumberField } };
    actions?: { cancel?: BackendAction; continue?: BackendAction };
  }
>;

// Top-ups

export type RechargeAmounts = BackendResponse<
  unknown,
  {
    title?: BackendValue<string>;
    form?: {
      rechargeDetail?: {
        msisdn?: BackendValue<string>;
        rechargeAmounts?: {
          show?: boolean;
          label?: string;
          options?: { show?: boolean; value?: number | string; formattedValue?: string }[];
        };
        otherAmount?: {
          label?: string;
          placeholder?: string;
          description?: string;
          validations?: {
            required?: boolean;
            min?: number | string;
            max?: number | string;
            decimals?: number | string;
          };
        };
      };
    };
    actions?: { changeMsisdn?: BackendAction; otherValue?: BackendAction; continue?: BackendAction };
  }
>;

export type DoubleRecharge = BackendResponse<
  { productId?: BackendValue<string | number> },
  {
    form?: {
      doubleRecharge?: { showForm?: boolean; title?: BackendValue<string>; description?: BackendValue<string> };
    };
    actions?: { activate?: BackendAction; cancel?: BackendAction; submit?: BackendAction };
  }
>;

export interface DoubleRechargeActivation {
  data?: { success?: boolean; result?: BackendValue };
}

// Additional internet packages, which the content back end charges to the line

export interface InternetPackage {
  packageId: string | number;
  name: string;
  price?: number | string;
  cost?: number | string;
  currency?: string;
  // Guatemala
  description?: string;
  validity?: string;
  recurrentFee?: number;
  recurrencyType?: string;
  category?: string;
  /** Colombia and Nicaragua. */
  vigency?: string;
}

export interface InternetPackageGroup {
  nombre?: string;
  paquetes?: InternetPackage[];
}

/** Guatemala. */
export interface InternetPackageGroups {
  products?: InternetPackageGroup[] | Record<string, InternetPackageGroup>;
}

/** Colombia and Nicaragua. */
export interface InternetPackageList {
  USD?: InternetPackage[];
}

export interface InternetPackagePurchase {
  /** "success" in any letter case. */
  message_type?: string;
  status?: number;
  response?: string;
  data?: { responseMessage?: string };
}
