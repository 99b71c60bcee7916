import type { PaymentFlowName, PaymentMethodCode } from '@core/names/payments';
import type { MethodGroup, paymentMethods } from '@core/payment/payment-facts';
import type { Card } from './bank';
import type { Offer } from './catalogue';
import type { Customer } from './customers';
import type { Line } from './lines';

/**
 * Codes of the payment methods in a method group, such as all banks. Methods that can only be registered to pay later
 * bills are left out. A table with these codes as keys must have a row for each method, otherwise it doesn't compile.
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
 * Kind of a purchase. The names are those in the addresses of orders, except "transfers" and "addons" (additional
 * packages): these purchases have no orders.
 */
export type PurchaseKind = 'packets' | 'autopackets' | 'topups' | 'invoices' | 'transfers' | 'addons';

export interface Purchase {
  kind: PurchaseKind;
  customer: Customer;
  line: Line;
  /** Line that gets the package or top-up. For a bill, it is the line that pays. */
  receiver: Line;
  amount: number;
  /** Balance that the receiver gets. Set for loans and transfers, whose `amount` also contains a fee. */
  credited?: number;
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
  /** Number of the wallet account that pays. Undefined if the account belongs to the customer's line. */
  payer?: string;
}

/**
 * Order for a purchase that is paid by card, from an account at a bank or wallet, or on a bank's page. It is charged
 * once, however often it is confirmed.
 */
export interface Order extends Payment {
  purchase: Purchase;
  state: 'open' | 'pending' | 'late' | 'paid' | 'refused';
  /** Number of times that the app has asked for the status of this order. */
  statusRequests?: number;
  /** Number of the phone on which the customer accepts the payment. */
  account?: string;
  /** Reason for which the order was refused. */
  reason?: string;
}

/** Record of a payment that has moved money. */
export interface Charge {
  /**
   * Id of the order, or of the transaction if there is no order. If an order pays several bills, there is a record with
   * this id for each bill.
   */
  order: string;
  customer: string;
  kind: PurchaseKind;
  flow: PaymentFlowName;
  product: string;
  offerId?: string;
  /** Number of the line or account that got the purchase. */
  receiver: string;
  amount: number;
  currency: string;
  /**
   * Number of the wallet account that paid. If the payment doesn't name one, it is the number of the line for which the
   * order was made.
   */
  payer: string;
  method: PaymentMethodCode;
  /** Source of the money: "balance", "bill", "loan", "nothing", the masked card, or the payment method. */
  paidWith: string;
}
