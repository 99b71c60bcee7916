import type { PaymentFlowName, PaymentMethodCode } from '@core/names/payments';
import type { MethodGroup, paymentMethods } from '@core/payment/payment-facts';
import type { Card } from './bank';
import type { Offer } from './catalogue';
import type { Customer } from './customers';
import type { Line } from './lines';

/**
 * Codes of the payment methods in a group, except those that can only be registered for later bills. Tables with these
 * codes as keys don't compile if a method has no row.
 */
export type MethodsOf<Group extends MethodGroup> = {
  [Code in PaymentMethodCode]: Facts[Code] extends { subscribes: 'only' }
    ? never
    : Facts[Code] extends { group: Group }
      ? Code
      : never;
}[PaymentMethodCode];
type Facts = typeof paymentMethods;

/**
 * Kind of a purchase, as it is called in the addresses of requests. Balance transfers and additional packages
 * ("addons") have no orders.
 */
export type PurchaseKind = 'packets' | 'autopackets' | 'topups' | 'invoices' | 'transfers' | 'addons';

export interface Purchase {
  kind: PurchaseKind;
  customer: Customer;
  line: Line;
  /** Line that gets the package or top-up. For a bill it is `line` itself. */
  receiver: Line;
  amount: number;
  /** Balance that the receiver gets. Set for loans and transfers, whose `amount` also contains a fee. */
  credited?: number;
  /** Package that is bought. */
  offer?: Offer;
  /** Whether the purchase pays the next term of a package that renews itself. */
  isRenewal?: boolean;
  /** Bills of several accounts that are paid together. `amount` is their sum. */
  bills?: readonly PaidBill[];
}

export interface PaidBill {
  line: Line;
  amount: number;
}

/** How a purchase is paid, with the id of the order or transaction. */
export interface Payment {
  id: string;
  method: PaymentMethodCode;
  card?: Card;
  /** Wallet account that pays, if it isn't the customer's line. */
  payer?: string;
}

/**
 * Purchase that is paid by card, by an account or on a bank's page. It is charged once, however often it is confirmed.
 */
export interface Order extends Payment {
  purchase: Purchase;
  state: 'open' | 'pending' | 'late' | 'paid' | 'refused';
  /** Number of times that the app has asked for the status of this order. */
  questions?: number;
  /** Number of the phone on which the customer accepts the payment. */
  account?: string;
  /** Reason for which the order was refused. */
  reason?: string;
}

/** Record of a payment that has moved money. */
export interface Charge {
  /**
   * Id of the order, or of the transaction if there is no order. An order that pays several bills has a charge for
   * each.
   */
  order: string;
  customer: string;
  kind: PurchaseKind;
  flow: PaymentFlowName;
  product: string;
  offerId?: string;
  /** Line or account that got the purchase. */
  receiver: string;
  amount: number;
  currency: string;
  /** Line or account that paid, or for which the order was made. */
  payer: string;
  method: PaymentMethodCode;
  /** Source of the money: "balance", "bill", "loan", "nothing", the masked card, or the payment method. */
  paidWith: string;
}
