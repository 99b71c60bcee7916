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
import { type EndWatch, watchPayment } from '@core/payment/pending-payments';
import { stateOutside } from '@core/payment/pending-rules';
import { SessionState } from '@core/state/session-state';
import { LayoutService } from '@core/ui/layout.service';

/**
 * Whatever takes the app away while a payment is followed, the customer finds back to it. On the web the page has the
 * address with which banks send them back, as a reload, and the back button on the bank's page, find that alone. When
 * the session ends, the same link waits for the next sign-in. The page provides it.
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
  private endWatch?: EndWatch;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      // The way back through the app's own pages knows this one by its own address.
      if (event instanceof NavigationStart) this.change(this.link, this.page);
      else if (!this.router.currentNavigation() && this.router.url === this.page) this.change(this.page, this.link);
    });
    // The link names the customer's line, and the page may be loaded anew after their sign-out.
    inject(SessionState)
      .ended.pipe(takeUntilDestroyed())
      .subscribe(() => this.change(this.link, this.page));
  }

  /** `actions`: what the customer has yet to confirm here. */
  hold(given: TransactionProgress & Partial<Pick<PaymentConfirmation, 'actions'>>): void {
    const { payment, purchaseOrderId, method, actions } = given;
    const order: PaymentReturn = {
      accountType: this.accounts.selectedAccountType() ?? 'home',
      kind: paymentFlows[payment.paymentFlowName].orderKind,
      accountNumber: payment.selectedAccountNumber,
      purchaseOrderId,
      method,
    };
    this.link = returnLinkOf(order);
    const subject = this.subjects.of(payment);
    const started = { ...given, subject, orderId: purchaseOrderId, link: actions && this.link };
    this.endWatch = watchPayment(started, stateOutside(started, given.isRequestFromDeeplink === true));
    this.deepLinks.follow(order);
    this.change(this.page, this.link);
  }

  /** The customer has read how it ended. Who leaves the page before that hears of it at the next start. */
  release(outcome: Outcome = 'warning'): void {
    this.endWatch?.(outcome);
    this.deepLinks.follow(undefined);
    this.change(this.link, this.page);
    this.link = undefined;
  }

  private change(from: string | undefined, to: string | undefined): void {
    if (!this.onWeb || !from || !to || !this.location.isCurrentPathEqualTo(from)) return;
    this.location.replaceState(to, '', this.location.getState());
  }
}
