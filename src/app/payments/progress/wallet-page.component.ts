/*
 * Leads the customer from an open wallet order to the wallet's page, and from there to the check
 * before paying. `ngOnInit` prepares the way back into the app, and after the first render `enter`
 * decides how to start. An entry by deep link without a code first looks for an outcome that
 * already exists; other entries go straight to `proceed`, which the retry button also calls.
 * `proceed` uses `norvoMoneyCode` as the sign that the customer has allowed the payment: with it
 * the check opens, without it the wallet's page.
 */
import { Component, DestroyRef, type OnInit, afterNextRender, inject, input, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { failureText } from '@core/api/failure-text';
import { WalletOrdersApiService } from '@core/api/wallet-orders-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { moneyOf } from '@core/format/money';
import { type TransactionProgress, verificationHandOver } from '@core/payment-flow/hand-overs';
import { newestPayment } from '@core/payment-flow/newest-payment';
import { type OpenOrder, openOrderOf } from '@core/payment-flow/open-order';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { isAsyncPaymentFlow, paymentTypeForDeeplink } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { OrderPoller } from '../order/order-poller.service';
import { PayOnceService } from '../order/pay-once.service';
import { SummaryService } from '../order/summary.service';
import { WalletPaymentService } from '../order/wallet-payment.service';
import { OrderProgressService } from './order-progress.service';
import { ReturnLinkService } from './return-link.service';

/**
 * Opens the page of the operator's wallet, on which the customer allows the payment. The payment itself is made later,
 * when the customer presses the pay button of the last step.
 */
@Component({
  selector: 'kelda-wallet-page',
  imports: [AlertComponent, IonButton, PaymentStepComponent, TranslatePipe],
  providers: [OrderPoller, OrderProgressService, ReturnLinkService, WalletPaymentService],
  template: `
    <kelda-payment-step [payment]="transaction().payment">
      <kelda-alert />
      <section class="card">
        <img src="assets/imgs/bank-transaction-norvomoney.svg" alt="" />
        <p>{{ 'TRANSACTION.NORVO_MONEY_TEXT' | translate }}</p>
        <button type="button" id="redirectBackToCompras" class="link-button" (click)="redirectBackToCompras()">
          {{ 'TRANSACTION.LINK_TEXT' | translate }}
        </button>
      </section>
      <div class="foot">
        <ion-button id="retryPaymentStatus" expand="block" (click)="proceed()">
          {{ 'TRANSACTION.RETRY_BUTTON' | translate }}
        </ion-button>
      </div>
    </kelda-payment-step>
  `,
  styleUrl: './outside-payment.component.scss',
})
export class WalletPageComponent implements OnInit {
  private readonly api = inject(WalletOrdersApiService);
  private readonly browser = inject(BrowserService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly destroyRef = inject(DestroyRef);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly payOnce = inject(PayOnceService);
  private readonly payments = inject(WalletPaymentService);
  private readonly progress = inject(OrderProgressService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly returnLink = inject(ReturnLinkService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly summary = inject(SummaryService);
  private readonly translate = inject(TranslateService);

  readonly transaction = input.required<TransactionProgress>();
  private readonly alert = viewChild.required(AlertComponent);

  constructor() {
    // Call `enter` once the banner exists, because the banner shows its failures.
    afterNextRender(() => void this.enter());
  }

  ngOnInit(): void {
    const { method, payment } = this.transaction();
    this.returnLink.create(this.transaction());
    // Ties the link to the life of this component, so that it doesn't outlast the page, whichever
    // way the customer leaves.
    this.destroyRef.onDestroy(() => this.returnLink.remove());
    paymentTypeForDeeplink.set(method);
    this.purchase.setPaymentFlow(payment.paymentFlowName);
    this.progress.reportLoaded(this.transaction());
  }

  /**
   * Opens the check, the last step before paying, if the customer has allowed the payment. Otherwise opens the wallet's
   * page.
   */
  protected async proceed(): Promise<void> {
    // Both `enter` and the retry button end up here, so a press during a running request must not
    // start a second one.
    if (this.loading.isLoading()) return;
    const { norvoMoneyCode, redirectUrl } = this.transaction();
    this.alert().hideAlert();
    try {
      // If the hand-over already holds the page's address, no request is needed. `openWalletPage`
      // can throw, and because it is called inside the `try`, its failure reaches the banner too.
      if (!norvoMoneyCode && redirectUrl?.value) return this.openWalletPage(redirectUrl.value);
      const order = await this.loading.during('transction-progress-3', () => this.readOrder());
      // The customer may have left during the request. Going on would then open a page on top of
      // the one they are now on.
      if (!order || this.destroyRef.destroyed) return;
      if (norvoMoneyCode) await this.openCheck(order, norvoMoneyCode);
      else this.openWalletPage(order.data['redirectUrl']?.value);
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure)));
    }
  }

  protected async redirectBackToCompras(): Promise<void> {
    await this.navigator.backTo(this.routes.getStartRoute());
  }

  private async enter(): Promise<void> {
    const { isRequestFromDeeplink, norvoMoneyCode, payment, method, purchaseOrderId } = this.transaction();
    // For example, a deep link that brings a code skips the question and goes through `proceed` to
    // the check. Without a method the question can't be asked, because `endOf` needs one.
    if (!isRequestFromDeeplink || norvoMoneyCode || !method) return this.proceed();
    // Ask for the outcome first: after a reload, or a refusal on the wallet's page, the order may already be decided.
    const end = await this.loading.during('transction-progress-4', () =>
      this.payments.endOf({ payment, method, data: {} }, purchaseOrderId),
    );
    // While the order is undecided, the page stays as it is and the wallet doesn't open by itself.
    // The customer continues with the retry button.
    if (!end) return;
    // An outcome means that the order was already handled, so the payment is marked before the
    // summary opens.
    this.payOnce.markSent(payment);
    // The status is passed on only if the summary opened. The callback from `ngOnInit` still calls
    // `remove` without a status when the page is destroyed, so the link can be removed twice.
    if (await this.summary.show({ payment, method, ...end })) this.returnLink.remove(end.orderStatus);
  }

  private openWalletPage(page: unknown): void {
    // A missing address becomes an empty string. If the browser service reports that nothing
    // opened, the exception takes the caller to its error banner, and the flag below stays as it
    // was.
    if (!this.browser.openPaymentPage(String(page ?? ''))) throw new Error('The wallet has no page');
    isAsyncPaymentFlow.set('true');
  }

  private async readOrder(): Promise<OpenOrder | undefined> {
    const { payment, purchaseOrderId } = this.transaction();
    const answer = await this.api.readOrder(payment, purchaseOrderId);
    // The id comes last, so that the transaction's own order id wins over one in the converted
    // answer. An empty answer is passed on, and `proceed` then stops without a message.
    return answer && { ...openOrderOf(answer, this.country), id: purchaseOrderId };
  }

  private async openCheck(order: OpenOrder, norvoMoneyCode: string): Promise<void> {
    const { payment: asked, method, payerAccount } = this.transaction();
    if (!method) return;
    // Combines the payment that was asked for with the order data just read. The hand-over and the
    // flow name below both use this result, so they can't differ from each other.
    const payment = newestPayment(asked, order.data, moneyOf[this.country]);
    const handOver = verificationHandOver.of({ by: 'wallet', payment, method, order, payerAccount, norvoMoneyCode });
    await this.steps.open(payment.paymentFlowName, handOver);
  }
}
