import { DestroyRef, ErrorHandler, Injectable, inject } from '@angular/core';
import { Unpaid, assertOnline, followPayment } from '@core/api/paying-request';
import { LoadingService } from '@core/ui/loading.service';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { BEING_CHECKED } from './order-poll';
import type { PaidSubject } from '@core/payment/payment';
import { type Outcome, factsOfMethod, mayHavePaid } from '@core/payment/payment-facts';
import { PayOnceService } from './pay-once.service';
import { PendingOrdersService } from './pending-orders.service';
import { type FollowingPage, type PaidOrder, type PaymentEnd, SummaryService } from './summary.service';

/**
 * What pays. It throws `Unpaid` when it is certain that nothing was paid, and gives nothing when its page was left or
 * the session ended: it may have been paid then. What any other failure means is a fact of the method.
 */
export type PayingWork = () => Promise<PaymentEnd | FollowingPage | undefined>;

/**
 * All that the press of a pay button sets going, up to the summary, beneath one overlay. Pages provide it. Their
 * routes load them together with the summary, so that nothing is left to fetch once money has moved.
 *
 *     await this.checkout.pay({ payment, method }, () => this.purchases.buy(verification));
 */
@Injectable()
export class CheckoutService {
  private readonly errors = inject(ErrorHandler);
  private readonly loading = inject(LoadingService);
  private readonly once = inject(PayOnceService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly page = inject(DestroyRef);
  private readonly pendingOrders = inject(PendingOrdersService);
  private readonly subjects = inject(PaidSubjectService);
  private readonly summary = inject(SummaryService);

  /**
   * True once the next page is there. Throws `Unpaid` alone: the page shows why, and the customer may pay again. `shown`:
   * what the page says is paid, if that isn't the payment itself, as with a loan.
   */
  async pay(paid: PaidOrder, work: PayingWork, shown: PaidOrder['payment'] = paid.payment): Promise<boolean> {
    const { payment } = paid;
    const subject = this.subjects.of(shown);
    try {
      const pay = () => this.payAndTell(paid, work, subject);
      const words = isPaidByCard(paid) ? 'Estamos procesando tu pago' : undefined;
      const run = () => this.loading.during('verify-detail-1', pay, BEING_CHECKED, words);
      return (await this.once.payOnce(payment, run)) ?? false;
    } catch (unpaid) {
      if (!this.page.destroyed) throw unpaid;
      if ((unpaid as Unpaid).reason) this.outcomes.tell({ ...paid, ...payment, subject }, 'failed');
      return false;
    }
  }

  /** For a question above the page, which tells what was refused and takes it anew. */
  async payInQuestion(paid: PaidOrder, work: PayingWork): Promise<void> {
    try {
      await this.pay(paid, work);
    } catch (unpaid) {
      const { reason } = unpaid as Unpaid;
      if (reason) throw reason;
    }
  }

  private async payAndTell(paid: PaidOrder, work: PayingWork, subject: PaidSubject): Promise<boolean> {
    const { payment } = paid;
    let isSummary = false;
    let isUnread = false;
    assertOnline();
    const next = await followPayment(async (tell) => {
      const end = await this.endOf(paid, work);
      // What is paid outside the app is decided there: nobody can say more of it yet.
      const isPaidHere = !end || 'orderStatus' in end;
      isUnread = this.page.destroyed && isPaidHere && outcomeOf(end) === 'warning';
      tell(isUnread ? 'unread' : outcomeOf(end));
      if (isUnread) return undefined;
      if (end && 'parcel' in end && end.isUnpaid) this.once.reopen(payment);
      if (!end || this.page.destroyed) {
        this.outcomes.tell({ ...paid, ...payment, subject }, outcomeOf(end));
      } else if ('parcel' in end) {
        return end;
      } else {
        isSummary = await this.summary.show({ ...paid, ...end });
      }
      return undefined;
    }, subject);
    // The payment counts as watched by this tab until the next task.
    if (isUnread) setTimeout(() => void this.pendingOrders.tellNews());
    return next ? this.summary.open(next.parcel, payment, outcomeOf(next)) : isSummary;
  }

  private async endOf({ method }: PaidOrder, work: PayingWork): ReturnType<PayingWork> {
    try {
      return await work();
    } catch (failure) {
      if (failure instanceof Unpaid) throw failure;
      if (!mayHavePaid(method)) throw new Unpaid(failure);
      // A fault of the app's own says nothing of the money.
      this.errors.handleError(failure);
      return { orderStatus: 'warning' };
    }
  }
}

/** Here, not in the window of the card processor. An enrolment pays nothing yet. */
function isPaidByCard({ method, payment }: PaidOrder): boolean {
  const { group, place } = factsOfMethod(method);
  return group === 'card' && place !== 'window' && payment.paymentFlowName !== 'autopayment';
}

/** As far as it is known. */
function outcomeOf(end: PaymentEnd | FollowingPage | undefined): Outcome {
  if (end && 'orderStatus' in end) return end.orderStatus;
  return end?.isUnpaid ? 'failed' : 'warning';
}
