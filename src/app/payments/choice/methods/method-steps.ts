import type { OfferedMethod, PaymentOf } from '@core/payment/payment';
import type { ChoiceFlow } from '@core/payment-flow/payment-start.service';
import type { OrderDetails } from '@core/records/orders';
import type { PayingWork } from '../../order/checkout.service';
import type { FollowingPage, PaidOrder } from '../../order/summary.service';

export interface MethodChoice {
  payment: PaymentOf<ChoiceFlow>;
  option: OfferedMethod;
  /** Of a package or top-up. */
  details?: OrderDetails;
  /** A link named it. What pays, or opens a window, still waits for a tap. */
  isPreselected?: boolean;
  /** The wallet account that pays a bill. */
  payerAccount?: string;
}

/** The page that a method leads to, with what it takes along; what has to be done first; or a purchase made at once. */
export type NextStep =
  | (Pick<FollowingPage, 'parcel'> & {
      /** The payment gateway recognises the device by it. */
      fingerprint?: string;
    })
  | { first: 'topUp' | 'signIn'; text: string }
  | {
      paid: PaidOrder;
      work: PayingWork;
      /** The order is for another amount than the page said: that is told, and waits for a tap. */
      news?: string;
    };

/**
 * Reason of an `Unpaid`: browsers open a window only in answer to a tap. The same work succeeds when the next tap starts
 * it. `error` holds the text for the customer.
 */
export class NeedsTap {
  constructor(readonly error: { message: string }) {}
}

/** What choosing a method of one group leads to: a file for each, and a row of `MethodStepsService`. */
export interface MethodSteps {
  /** Asks what the order needs, before the overlay covers the page. Nothing when the user gave up. */
  prepare?(choice: MethodChoice): Promise<MethodChoice | undefined>;
  /** Nothing when the request was dropped, or the user gave up what was asked. A failure is told by the page. */
  nextStep(choice: MethodChoice): Promise<NextStep | undefined>;
}
