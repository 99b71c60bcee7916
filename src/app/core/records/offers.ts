import type { BackendAction, BackendField, BackendResponse, BackendValue, ListOf } from './backend';
import type { NoData } from './consumption';
import type { CheckTitles } from './orders';

export interface Price {
  amount?: number | string | null;
  currencyId?: string | null;
}

/** Package that can be bought. */
export interface OfferProduct {
  offerId?: BackendValue<string | number> | null;
  /** Name of the package. The `class` "autopackets" marks a package that renews itself. */
  offerName?: (BackendValue<string> & { class?: string | null }) | null;
  /** Prices of the package. The back end of Guatemala sends a single price instead of a list. */
  price?: BackendValue<ListOf<Price> | Price | number | string> | null;
  description?: BackendValue<string> | null;
  tags?: { show?: boolean | null; imageName?: ListOf<string> } | null;
  validity?: BackendValue<string> | null;
  share?: { show?: boolean | null } | null;
  isBestOffer?: boolean | null;
  confirmation?: CheckTitles | null;
  // Some packages have `packageId`, `name` and `formattedValue` instead of `offerId`, `offerName` and `price`.
  packageId?: string | number | null;
  name?: string | null;
  formattedValue?: string | null;
}

export interface OfferSubcategory {
  label?: string | null;
  show?: boolean | null;
  expand?: boolean | null;
  products?: ListOf<OfferProduct>;
}

export interface OfferCategory {
  label?: string | null;
  show?: boolean | null;
  expand?: boolean | null;
  products?: ListOf<OfferProduct>;
  subcategories?: ListOf<OfferSubcategory>;
}

/** Section of the catalogue of offers. */
export interface OfferSection {
  /** Key of the section: "internet", "roaming", "recharges" … */
  class?: string | null;
  label?: string | null;
  show?: boolean | null;
  banner?: { show?: boolean | null; title?: string | null; description?: string | null } | null;
  categories?: ListOf<OfferCategory>;
}

export type AvailableOffers = BackendResponse<
  { sections?: ListOf<OfferSection> },
  { imagePath?: string | null; actions?: { share?: BackendAction | null } | null }
>;

/** Package that may suit the customer better than the one that they are about to buy. */
export type RecommendedOffer = BackendResponse<
  {
    profiling?: {
      offerId?: BackendValue<string | number> | null;
      amount?: BackendValue<number | string> | null;
      description?: BackendValue<string> | null;
      include?: { show?: boolean | null; tags?: { imageName?: ListOf<string> } | null } | null;
      features?: { items?: ListOf<{ value?: string | null }> } | null;
      period?: BackendValue<string> | null;
    } | null;
  },
  {
    title?: BackendValue<string> | null;
    imagePath?: { url?: string | null } | null;
    actions?: { acquiredOffer?: BackendAction | null; dismiss?: BackendAction | null } | null;
  }
>;

/** Link that customers share to show an offer to others. */
export interface OfferLink {
  data?: { link?: string | null; message?: BackendValue<string> | null } | null;
}

// Answers for customers who buy a package or top-up for another line

/** Widget that invites the customer to buy a package for another line. */
export type ThirdPartyPackage = BackendResponse<
  unknown,
  {
    imagePath?: { url?: string | null } | null;
    thirdPartyPurchase?: {
      banner?: { show?: boolean | null; url?: string | null } | null;
      subtitle?: BackendValue<string> | null;
    } | null;
    description?: string | null;
    actions?: { start?: BackendAction | null } | null;
  }
>;

/** Field for a phone number. Unlike in other fields, the back end writes `minlength` and `maxlength` in lower case. */
export interface NumberField extends Omit<BackendField, 'validations'> {
  validations?: { minlength?: number | string | null; maxlength?: number | string | null } | null;
}

/** Form that asks for the phone number of the line for which the customer wants to buy a package. */
export type RecipientForm = BackendResponse<
  unknown,
  {
    title?: BackendValue<string> | null;
    description?: string | null;
    forms?: { addRecipient?: { fields?: { msisdn?: NumberField | null } | null } | null } | null;
    actions?: { cancel?: BackendAction | null; continue?: BackendAction | null } | null;
  }
>;

/** Answer that says whether another line may receive a top-up or package, or whether a favourite number was added. */
export type NumberCheck = BackendResponse<{ result?: (BackendValue<boolean> & { message?: string | null }) | null }>;

// Favourite numbers of a line. The back end names their display text `formatValue`, not `formattedValue` as elsewhere.

interface FavoriteValue {
  show?: boolean | null;
  value?: string | number | null;
  formatValue?: string | null;
}

export interface FavoritePlan {
  name?: FavoriteValue | null;
  expirationDate?: FavoriteValue | null;
  /** Plan to which the favourite numbers belong. Its `formatValue` is the id that requests use. */
  favoritePlan?: FavoriteValue | null;
  /**
   * Favourite numbers of the plan. For each number that the customer can still add, the list has an entry with the
   * value "empty".
   */
  favoriteNumbers?: ListOf<FavoriteValue>;
}

export type FavoriteNumbers = BackendResponse<
  { favoritePlans?: ListOf<FavoritePlan>; noData?: NoData | null; message?: string | null },
  { title?: BackendValue<string> | null; actions?: { acquirePlan?: BackendAction | null } | null }
>;

export type FavoriteForm = BackendResponse<
  unknown,
  {
    form?: {
      registerFavorite?: { description?: BackendValue<string> | null; msisdn?: NumberField | null } | null;
    } | null;
    actions?: { cancel?: BackendAction | null; continue?: BackendAction | null } | null;
  }
>;

// Top-ups

export type RechargeAmounts = BackendResponse<
  unknown,
  {
    title?: BackendValue<string> | null;
    form?: {
      rechargeDetail?: {
        msisdn?: BackendValue<string> | null;
        rechargeAmounts?: {
          show?: boolean | null;
          label?: string | null;
          options?: ListOf<{ show?: boolean | null; value?: number | string | null; formattedValue?: string | null }>;
        } | null;
        otherAmount?: {
          label?: string | null;
          placeholder?: string | null;
          description?: string | null;
          validations?: {
            required?: boolean | null;
            min?: number | string | null;
            max?: number | string | null;
            decimals?: number | string | null;
          } | null;
        } | null;
      } | null;
    } | null;
    actions?: {
      changeMsisdn?: BackendAction | null;
      otherValue?: BackendAction | null;
      continue?: BackendAction | null;
    } | null;
  }
>;

export type DoubleRecharge = BackendResponse<
  { productId?: BackendValue<string | number> | null },
  {
    form?: {
      doubleRecharge?: {
        showForm?: boolean | null;
        title?: BackendValue<string> | null;
        description?: BackendValue<string> | null;
      } | null;
    } | null;
    actions?: { activate?: BackendAction | null; cancel?: BackendAction | null; submit?: BackendAction | null } | null;
  }
>;

export interface DoubleRechargeActivation {
  data?: { success?: boolean | null; result?: BackendValue | null } | null;
}

// Additional internet packages, which the content back end sells and charges to the line

export interface InternetPackage {
  packageId?: string | number | null;
  name?: string | null;
  price?: number | string | null;
  cost?: number | string | null;
  currency?: string | null;
  // Only the back end of Guatemala sends the fields from `description` to `category`.
  description?: string | null;
  validity?: string | null;
  recurrentFee?: number | string | null;
  recurrencyType?: string | null;
  category?: string | null;
  /** Validity of the package, in Colombia and Nicaragua. */
  vigency?: string | null;
}

export interface InternetPackageGroup {
  nombre?: string | null;
  paquetes?: ListOf<InternetPackage>;
}

/** Additional internet packages as Guatemala's back end sends them: in named groups, such as those for one day. */
export interface InternetPackageGroups {
  products?: ListOf<InternetPackageGroup>;
}

/** Additional internet packages as the back ends of Colombia and Nicaragua send them: in a single list. */
export interface InternetPackageList {
  USD?: ListOf<InternetPackage>;
}

export interface InternetPackagePurchase {
  /** Outcome of the purchase, such as "success". The letter case varies. */
  message_type?: string | null;
  status?: number | string | null;
  response?: string | null;
  data?: { responseMessage?: string | null } | null;
}
