import { DestroyRef, ErrorHandler, Injectable, inject } from '@angular/core';
import { Unpaid, assertOnline, followPayment } from '@core/api/paying-request';
import { LoadingService } from '@core/ui/loading.service';
import { LeftPaymentService } from '@core/payment-flow/left-payment.service';
import { BEING_CHECKED } from './order-poll';
import { type Outcome, mayHavePaid } from '@core/payment/payment-facts';
import { LeftOrdersService } from '../progress/left-orders.service';
import { PayOnceService } from './pay-once.service';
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
  private readonly leftOrders = inject(LeftOrdersService);
  private readonly leftPayment = inject(LeftPaymentService);
  private readonly loading = inject(LoadingService);
  private readonly once = inject(PayOnceService);
  private readonly page = inject(DestroyRef);
  private readonly summary = inject(SummaryService);

  /** True once the next page is there. Throws `Unpaid` alone: the page shows why, and the customer may pay again. */
  async pay(paid: PaidOrder, work: PayingWork): Promise<boolean> {
    const { payment } = paid;
    try {
      const run = () => this.loading.during('verify-detail-1', () => this.payAndTell(paid, work), BEING_CHECKED);
      return (await this.once.payOnce(payment, run)) ?? false;
    } catch (unpaid) {
      if (!this.page.destroyed) throw unpaid;
      if ((unpaid as Unpaid).reason) this.leftPayment.tell(payment, 'failed');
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

  private async payAndTell(paid: PaidOrder, work: PayingWork): Promise<boolean> {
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
        this.leftPayment.tell(payment, outcomeOf(end));
      } else if ('parcel' in end) {
        return end;
      } else {
        isSummary = await this.summary.show({ ...paid, ...end });
      }
      return undefined;
    });
    // As after a start. Until the next task the order counts as followed here.
    if (isUnread) setTimeout(() => void this.leftOrders.tell(() => false));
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

/** As far as it is known. */
function outcomeOf(end: PaymentEnd | FollowingPage | undefined): Outcome {
  if (end && 'orderStatus' in end) return end.orderStatus;
  return end?.isUnpaid ? 'failed' : 'warning';
}
