import type { OfferedMethod, PaymentOf } from '@core/payment/payment';
import type { ChoiceFlow } from '@core/payment-flow/payment-start.service';
import type { OrderDetails } from '@core/records/orders';
import type { PayingWork } from '../../order/checkout.service';
import type { FollowingPage, PaidOrder } from '../../order/summary.service';

export interface MethodChoice {
  payment: PaymentOf<ChoiceFlow>;
  option: OfferedMethod;
  /** Details of the package or top-up that is paid. */
  details?: OrderDetails;
  /** Whether a deep link has named the method. The user still has to tap before anything is paid or a window opens. */
  isPreselected?: boolean;
  /** Wallet account that pays a bill. */
  payerAccount?: string;
}

/**
 * Result of choosing a method: the next page with its data, something that the user has to do first, or a payment that
 * is made at once.
 */
export type NextStep =
  | (Pick<FollowingPage, 'handOver'> & {
      /** URL of the script or image with which the payment gateway recognises the customer's device. */
      fingerprint?: string;
    })
  | { first: 'topUp' | 'signIn'; text: string }
  | {
      paid: PaidOrder;
      work: PayingWork;
      /** Message about a new amount in the order. If it is set, the payment waits for another tap. */
      newAmountNotice?: string;
    };

/**
 * Reason of an `Unpaid` error if the browser refused to open the payment window, because browsers allow that only
 * directly after a tap. The payment works after another tap, for which the text in `error` asks.
 */
export class NeedsTap {
  constructor(readonly error: { message: string }) {}
}

/**
 * Finds the next step for one or more method groups, such as cards. Each implementation has its own file, and
 * `MethodStepsService` lists it.
 */
export interface MethodSteps {
  /**
   * Asks the user for data that the order needs, before the overlay covers the page. Resolves with undefined if the
   * user gave up.
   */
  prepare?(choice: MethodChoice): Promise<MethodChoice | undefined>;
  /**
   * Finds the step that follows the chosen method. Resolves with undefined if the session has ended or the user gave
   * up. Rejects after a failure, which the page shows.
   */
  nextStep(choice: MethodChoice): Promise<NextStep | undefined>;
}
