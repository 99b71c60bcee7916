import type { PaymentFlowName, PaymentMethodCode } from '@core/names/payments';
import type { MethodGroup, paymentMethods } from '@core/payment/payment-facts';
import type { Card } from './bank';
import type { Offer } from './catalogue';
import type { Customer } from './customers';
import type { Line } from './lines';

/**
 * Codes of the payment methods of a group, except those that only store an account for later bills. The tables of the
 * sandbox are checked against it, so that the compiler names a method that has no row.
 */
export type MethodsOf<Group extends MethodGroup> = {
  [Code in PaymentMethodCode]: Facts[Code] extends { subscribes: 'only' }
    ? never
    : Facts[Code] extends { group: Group }
      ? Code
      : never;
}[PaymentMethodCode];
type Facts = typeof paymentMethods;

/** The words of the addresses; balance for another line and additional packages are no orders. */
export type PurchaseKind = 'packets' | 'autopackets' | 'topups' | 'invoices' | 'transfers' | 'addons';

export interface Purchase {
  kind: PurchaseKind;
  customer: Customer;
  line: Line;
  /** Gets the package or top-up; of a bill it is the line itself. */
  receiver: Line;
  amount: number;
  /** Of a loan or a transfer, which have their price: what the line gets. */
  credited?: number;
  /** What a package order buys. */
  offer?: Offer;
  /** Of a package that renews itself: its next term is paid now. */
  isRenewal?: boolean;
  /** Bills of several accounts, paid together. The amount is their sum. */
  bills?: readonly PaidBill[];
}

export interface PaidBill {
  line: Line;
  amount: number;
}

/** What pays a purchase, and under which id. */
export interface Payment {
  id: string;
  method: PaymentMethodCode;
  card?: Card;
  /** The account at the wallet that pays, where it is not the customer's line. */
  payer?: string;
}

/** A purchase that is paid with a card, by an account or on a bank's page: once, however often it is confirmed. */
export interface Order extends Payment {
  purchase: Purchase;
  state: 'open' | 'pending' | 'late' | 'paid' | 'refused';
  /** How often its status was asked for, in all visits. */
  questions?: number;
  /** The phone in whose app it is accepted. */
  account?: string;
  /** Why it was refused. */
  reason?: string;
}

/** One movement of money. */
export interface Charge {
  /** The purchase order, or the transaction of a purchase without one. One that pays several bills is here for each. */
  order: string;
  customer: string;
  kind: PurchaseKind;
  flow: PaymentFlowName;
  product: string;
  offerId?: string;
  /** The line or account that got it. */
  receiver: string;
  amount: number;
  currency: string;
  /** The line or account that paid, or for which it was ordered. */
  payer: string;
  method: PaymentMethodCode;
  /** "balance", "bill", "loan", "nothing", the card as it is shown, or the method that paid elsewhere. */
  paidWith: string;
}
