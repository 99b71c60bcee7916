import type { PaymentMethodCode } from '../names/payments';
import type { BackendAction, BackendResponse, BackendValue, ListOf } from './backend';
import type { NoData } from './consumption';

/** Package that is bought again automatically whenever it expires, and the payment method that pays for it. */
export interface RenewedPackage {
  id?: BackendValue<string> | null;
  offerId?: BackendValue<string | number> | null;
  offerName?: BackendValue<string> | null;
  expirationDate?: BackendValue<string> | null;
  paymentMethod?: BackendValue<PaymentMethodCode> | null;
  cardType?: BackendValue<string> | null;
  maskedCreditCardNumber?: BackendValue<string> | null;
  cardExpirationDate?: BackendValue<string> | null;
  msisdn?: BackendValue<string> | null;
  email?: BackendValue<string> | null;
  amount?: BackendValue | null;
  nextPayment?: BackendValue<string> | null;
  frequency?: BackendValue<string> | null;
}

export type RenewalActions = Partial<Record<'editEnrollment' | 'delete' | 'addEnrollment', BackendAction | null>>;

export type RenewedPackages = BackendResponse<
  { enrollments?: ListOf<RenewedPackage>; noData?: NoData | null },
  { title?: BackendValue<string> | null; actions?: RenewalActions | null }
>;

/** Subscription to an offer, which continues until the customer ends it. */
export interface ActiveSubscription {
  offerId?: BackendValue<string | number> | null;
  offerName?: BackendValue<string> | null;
  validity?: BackendValue<string> | null;
  /** Id of the package. In Colombia, the request that ends the subscription has to contain it. */
  packageUUID?: BackendValue<string> | null;
}

export type ActiveSubscriptions = BackendResponse<
  { products?: ListOf<ActiveSubscription>; noData?: NoData | null },
  {
    title?: BackendValue<string> | null;
    actions?: Partial<Record<'unsubscribe' | 'purchase', BackendAction | null>> | null;
    message?: { label?: string | null } | null;
  }
>;

export interface SubscriptionEnd {
  data?: { result?: BackendValue<boolean> | null } | null;
  error?: unknown;
  error_code?: unknown;
}
