import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { AccountsService } from '@core/accounts/accounts.service';
import { DeepLinkService } from '@core/links/deep-link.service';
import { type PaymentReturn, returnLinkOf } from '@core/links/payment-returns';
import type { PaymentConfirmation, TransactionProgress } from '@core/payment-flow/hand-overs';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import { type Outcome, paymentFlows } from '@core/payment/payment-facts';
import { type EndWatch, watchPayment } from '@core/payment/pending/pending-payments';
import { pendingPayment } from '@core/payment/pending/pending-records';
import { canBePaidOutside, eventOutside, pendingPaymentsLike } from '@core/payment/pending/pending-rules';
import { SessionState } from '@core/state/session-state';
import { LayoutService } from '@core/ui/layout.service';

/**
 * Lets the customer return to a payment in progress, whatever closed the app. On the web, the address bar shows the
 * link by which the bank's page returns to the app, so that a reload or the browser's back button opens the payment
 * again. If the session ends, the same link opens after the next sign-in. Each page creates its own instance of this
 * service.
 */
@Injectable()
export class ReturnLinkService {
  private readonly accounts = inject(AccountsService);
  private readonly deepLinks = inject(DeepLinkService);
  private readonly location = inject(Location);
  private readonly onWeb = inject(LayoutService).isPlatformBrowser();
  private readonly router = inject(Router);
  private readonly subjects = inject(PaidSubjectService);

  private readonly page = this.router.url;
  private link?: string;
  private orderId = '';
  private endWatch?: EndWatch;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      // The address bar shows the return link in place of the page's own address. Restore that address before the user
      // leaves the page, because the app's back button needs it to find the page.
      if (event instanceof NavigationStart) this.change(this.link, this.page);
      else if (!this.router.currentNavigation() && this.router.url === this.page) this.change(this.page, this.link);
    });
    // Restore the original address when the session ends: the link contains the customer's line, and the page may be
    // reloaded after the sign-out.
    inject(SessionState)
      .ended.pipe(takeUntilDestroyed())
      .subscribe(() => this.change(this.link, this.page));
  }

  /**
   * Creates the link that leads back to a payment, and stores the payment as pending. `actions` is set if the customer
   * accepts the payment in the bank's app and then has to confirm it in Kelda.
   */
  create(transaction: TransactionProgress & Partial<Pick<PaymentConfirmation, 'actions'>>): void {
    const { payment, purchaseOrderId, method, actions } = transaction;
    const order: PaymentReturn = {
      accountType: this.accounts.selectedAccountType() ?? 'home',
      kind: paymentFlows[payment.paymentFlowName].orderKind,
      accountNumber: payment.selectedAccountNumber,
      purchaseOrderId,
      method,
    };
    this.link = returnLinkOf(order);
    this.orderId = purchaseOrderId;
    const subject = this.subjects.of(payment);
    const earlier = actions && pendingPaymentsLike(payment).map(({ id }) => id);
    const started = { ...transaction, subject, orderId: purchaseOrderId, link: actions && this.link, earlier };
    this.endWatch = watchPayment(started, eventOutside(started));
    this.deepLinks.setFollowedPayment(order);
    this.change(this.page, this.link);
  }

  /**
   * Removes the link that leads back to the payment. If the customer leaves before the outcome is known,
   * `PendingOrdersService` shows it later, unless the customer can't have paid yet.
   */
  remove(outcome: Outcome = this.canBeCharged() ? 'warning' : 'failed'): void {
    this.endWatch?.(outcome);
    this.deepLinks.setFollowedPayment(undefined);
    this.change(this.link, this.page);
    this.link = undefined;
  }

  /** Tells whether the customer may have been charged, or can still be charged outside the app. */
  canBeCharged(): boolean {
    const payment = pendingPayment(this.orderId);
    return payment !== undefined && (payment.state !== 'opened' || canBePaidOutside(payment));
  }

  private change(from: string | undefined, to: string | undefined): void {
    if (!this.onWeb || !from || !to || !this.location.isCurrentPathEqualTo(from)) return;
    this.location.replaceState(to, '', this.location.getState());
  }
}
