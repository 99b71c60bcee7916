import { DestroyRef, ErrorHandler, Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { failureText } from '@core/api/failure-text';
import { assertOnline, followPayment } from '@core/api/followed-payment';
import { Unpaid } from '@core/api/paying-request';
import { isAppError } from '@core/api/verdict';
import { LoadingService } from '@core/ui/loading.service';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { BEING_CHECKED } from './order-poll';
import type { PaidSubject } from '@core/payment/payment';
import { type Outcome, factsOfMethod, mayHavePaid } from '@core/payment/payment-facts';
import type { WatchEnd } from '@core/payment/pending/pending-payments';
import { pendingPayments } from '@core/storage/stored-keys';
import { PayOnceService } from './pay-once.service';
import { PendingOrdersService } from './pending-orders.service';
import { type FollowingPage, type PaidOrder, type PaymentEnd, SummaryService } from './summary.service';

/**
 * Makes a payment. Throws `Unpaid` if it is certain that nothing was paid. Resolves with undefined if the user left the
 * page or the session ended: the payment may then have been made. After any other error, the payment method decides
 * whether the customer may have been charged.
 */
export type PayingWork = () => Promise<PaymentEnd | FollowingPage | undefined>;

/** Result of an attempt to pay: whether a page that follows the payment has opened, or else why nothing was paid. */
export interface PaymentAttempt {
  /** True if the summary, or another page that follows the payment, has opened. */
  isNextPageOpen: boolean;
  /**
   * Reason why nothing was paid. The page has to show its `text`, and the customer may pay again. Undefined if there is
   * nothing to show.
   */
  refusal?: Refusal;
}

export interface Refusal {
  reason: unknown;
  /** Text that tells the customer why nothing was paid. */
  text: string;
}

/**
 * Does everything that follows the press of a pay button, up to the summary, while one overlay covers the page. Pages
 * provide it. Their routes load them together with the summary, so that no code has to be loaded once money has moved.
 *
 *     const { refusal } = await this.checkout.pay({ payment, method }, () => this.purchases.buy(verification));
 *     if (refusal) this.alert().show('error', refusal.text);
 */
@Injectable()
export class CheckoutService {
  private readonly errors = inject(ErrorHandler);
  private readonly loading = inject(LoadingService);
  private readonly payOnce = inject(PayOnceService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly page = inject(DestroyRef);
  private readonly pendingOrders = inject(PendingOrdersService);
  private readonly subjects = inject(PaidSubjectService);
  private readonly summary = inject(SummaryService);
  private readonly translate = inject(TranslateService);

  /**
   * Makes the payment by running `work`, then opens the summary or another page that follows. Messages to the customer
   * describe the payment `shown`. Pass it if a loan buys another package than the one that the customer chose (`paid`):
   * `shown` then contains the package that the loan buys.
   */
  async pay(paid: PaidOrder, work: PayingWork, shown: PaidOrder['payment'] = paid.payment): Promise<PaymentAttempt> {
    const { payment } = paid;
    const subject = this.subjects.of(shown);
    try {
      const warnings = this.outcomes.warningsFor(payment);
      const pay = () => this.payAndOpenNextPage(paid, work, subject, warnings);
      const words = isPaidByCard(paid) ? 'Estamos procesando tu pago' : undefined;
      const run = () => this.loading.during('verify-detail-1', pay, BEING_CHECKED, words);
      return { isNextPageOpen: (await this.payOnce.run(payment, run)) ?? false };
    } catch (failure) {
      if (!(failure instanceof Unpaid)) throw failure;
      const { reason } = failure;
      if (!reason) return { isNextPageOpen: false };
      // Pass errors in the app's own code to the error handler, because it reloads the page if a script is missing.
      if (isAppError(reason)) this.errors.handleError(reason);
      const text: string = this.translate.instant(failureText(reason));
      if (!this.page.destroyed) return { isNextPageOpen: false, refusal: { reason, text } };
      this.outcomes.showOutcome({ ...paid, ...payment, subject }, 'failed');
      return { isNextPageOpen: false };
    }
  }

  /** Makes the payment and opens the page that follows it. Returns whether that page has opened. */
  private async payAndOpenNextPage(
    paid: PaidOrder,
    work: PayingWork,
    subject: PaidSubject,
    warnings: readonly string[],
  ): Promise<boolean> {
    const { payment } = paid;
    assertOnline();
    await this.assertNothingNew(payment, warnings);
    const next = await followPayment(async (report) => {
      const end = await this.endOf(paid, work);
      if (end && 'handOver' in end && end.isUnpaid) this.payOnce.allowAgain(payment);
      if (!end || this.page.destroyed) {
        report(this.showOutcomeInToast(paid, end, subject));
        return false;
      }
      report(outcomeOf(end));
      return 'handOver' in end ? end : this.summary.show({ ...paid, ...end });
    }, subject);
    return typeof next === 'boolean' ? next : this.summary.open(next.handOver, payment, outcomeOf(next));
  }

  /**
   * Waits until the app knows the outcomes of earlier payments. Throws `Unpaid` if one of them was for the same thing and
   * isn't among the `warnings` that the page showed, so that the customer reads about it before they pay again.
   */
  private async assertNothingNew(payment: PaidOrder['payment'], warnings: readonly string[]): Promise<void> {
    if (!pendingPayments.get()) return;
    await this.pendingOrders.answered();
    const news = this.outcomes.warningsFor(payment).filter((warning) => !warnings.includes(warning));
    if (news.length) throw new Unpaid({ error: { message: news.join('\n') } });
  }

  /**
   * Shows the outcome in a toast, because the user has left the page or the session has ended. Returns the outcome that
   * was shown, or "unread" if `PendingOrdersService` will show it.
   */
  private showOutcomeInToast(paid: PaidOrder, end: Awaited<ReturnType<PayingWork>>, subject: PaidSubject): WatchEnd {
    const outcome = outcomeOf(end);
    // If a page other than the summary follows, the payment continues outside the app and has no outcome yet. But a
    // window in which the customer could pay has closed by now.
    const canHaveOutcome = !end || 'orderStatus' in end || factsOfMethod(paid.method).place === 'window';
    if (this.page.destroyed && canHaveOutcome && outcome === 'warning') {
      // Let this attempt to pay end first, because `showOutcomes` skips payments that are still being made.
      setTimeout(() => setTimeout(() => void this.pendingOrders.showOutcomes()));
      return 'unread';
    }
    this.outcomes.showOutcome({ ...paid, ...paid.payment, subject }, outcome);
    return outcome;
  }

  private async endOf({ method }: PaidOrder, work: PayingWork): ReturnType<PayingWork> {
    try {
      return await work();
    } catch (failure) {
      if (failure instanceof Unpaid) throw failure;
      if (!mayHavePaid(method)) throw new Unpaid(failure);
      // Pass the error to the error handler, but don't call the payment failed: the customer may have been charged even
      // if the app caused the error.
      this.errors.handleError(failure);
      return { orderStatus: 'warning' };
    }
  }
}

/** Whether the pay button charges a card within the app. Enrolling in automatic payment charges nothing yet. */
function isPaidByCard({ method, payment }: PaidOrder): boolean {
  const { group, place } = factsOfMethod(method);
  return group === 'card' && place !== 'window' && payment.paymentFlowName !== 'autopayment';
}

/**
 * Returns the outcome of a payment: "warning" if it is unknown, "failed" if it is certain that nothing has been paid
 * yet.
 */
function outcomeOf(end: PaymentEnd | FollowingPage | undefined): Outcome {
  if (end && 'orderStatus' in end) return end.orderStatus;
  return end?.isUnpaid ? 'failed' : 'warning';
}
