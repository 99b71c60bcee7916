/*
 * Shows the QR code of an order, lets the customer save or share it, and asks for the outcome once
 * they say that they have paid. The hand-over is read once, and the title, picture and buttons are
 * derived from it. Each entry starts a watch on the payment, which ends with the outcome when the
 * next page opens, or with a warning when the customer leaves while no payment is running. Saving,
 * sharing and finishing each note on the order that the customer has acted. After leaving, the
 * pending orders are checked for outcomes.
 */
import { Component, inject, viewChild } from '@angular/core';
import type { ViewDidEnter, ViewDidLeave, ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import type { StatusQuestion } from '@core/api/order-addresses';
import { QrOrdersApiService } from '@core/api/qr-orders-api.service';
import { BrowserService } from '@core/browser/browser.service';
import { HeaderService } from '@core/events/header.service';
import { type QrPayment, qrHandOver } from '@core/payment-flow/hand-overs';
import { isPurchase } from '@core/payment/payment';
import type { Outcome } from '@core/payment/payment-facts';
import { PaidSubjectService } from '@core/payment-flow/paid-subject.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { type EndWatch, notePaymentEvent, watchPayment } from '@core/payment/pending/pending-payments';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { pageData } from '@core/ui/page-entry';
import { PermissionRefused } from '@platform/pickers';
import { AlertComponent } from '@shared/alert/alert.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { CheckoutService } from '../order/checkout.service';
import { finalStates, pollOrder } from '../order/order-poll';
import { OrderPoller } from '../order/order-poller.service';
import { PendingOrdersService } from '../order/pending-orders.service';
import { OrderReportsService } from '../order/order-reports.service';
import { PayOnceService } from '../order/pay-once.service';
import { labelOf } from '../order/shown-actions';
import { type PaymentEnd, returnTransactionData } from '../order/summary.service';
import { QrImageService } from './qr-image.service';

/**
 * Page with the QR code of an order, which the user pays in any bank's app. When the user says that they have paid, the
 * page asks the back end for the outcome.
 */
@Component({
  selector: 'kelda-qr-payment',
  imports: [AlertComponent, IonButton, PaymentStepComponent],
  providers: [CheckoutService, OrderPoller],
  templateUrl: './qr-payment.component.html',
  styleUrl: './qr-payment.component.scss',
})
export class QrPaymentComponent implements ViewWillEnter, ViewDidEnter, ViewWillLeave, ViewDidLeave {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(QrOrdersApiService);
  private readonly browser = inject(BrowserService);
  private readonly checkout = inject(CheckoutService);
  private readonly header = inject(HeaderService);
  private readonly images = inject(QrImageService);
  private readonly layout = inject(LayoutService);
  private readonly loading = inject(LoadingService);
  private readonly payOnce = inject(PayOnceService);
  private readonly pendingOrders = inject(PendingOrdersService);
  private readonly poller = inject(OrderPoller);
  private readonly reports = inject(OrderReportsService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly subjects = inject(PaidSubjectService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  private readonly alert = viewChild.required(AlertComponent);
  protected readonly isDesktop = this.layout.isDesktop;
  /**
   * Shared with `PayOnceService`, so `ionViewWillLeave` can tell leaving during a payment from
   * simply going back.
   */
  protected readonly isPaying = this.payOnce.isPaying;

  protected readonly pageData = pageData(qrHandOver)();
  protected readonly title = this.pageData.order.config.title?.value ?? '';
  /**
   * `qrStep` refuses an order without this value, so the empty string is only a fallback for the
   * type.
   */
  protected readonly image = String(this.pageData.order.data['url']?.value ?? '');
  protected readonly actions = this.pageData.order.config.actions ?? {};
  protected readonly finishLabel = labelOf(this.actions, ['finish']);
  /**
   * Needs an explicit `true` from the back end: a missing action or a missing `show` hides
   * sharing. In a plain browser it is off whatever the back end says.
   */
  protected readonly canShare = this.actions['share']?.show === true && !this.layout.isPlatformBrowser();
  /**
   * Address that the back button opens. For a purchase, it is the page for choosing the payment method instead of the
   * check, because the customer has already completed the check.
   */
  protected readonly previousRoute = isPurchase(this.pageData.payment)
    ? this.routes.getPaymentRoute(this.pageData.payment.paymentFlowName, 'choice')
    : '';

  /**
   * Function that ends the watch and takes the way in which it ended. It is unset until the first
   * entry, which is why it is called with `?.`, and each entry replaces it.
   */
  private endWatch?: EndWatch;

  ionViewWillEnter(): void {
    const { pageData } = this;
    const subject = this.subjects.of(pageData.payment);
    // The watch expects the order's id at the top level, while the hand-over holds it inside
    // `order`.
    this.endWatch = watchPayment({ ...pageData, orderId: pageData.order.id, subject }, 'opened');
    this.header.showPageTitle(this.title, this.previousRoute);
  }

  ionViewWillLeave(): void {
    // If the summary opens, `checkQRTransactionStatus` ends the watch.
    if (!this.isPaying()) this.endWatch?.('warning');
    this.payOnce.refreshWidgets();
  }

  ionViewDidLeave(): void {
    // Ask for the outcome, because the customer may have paid the code in the app of their bank.
    void this.pendingOrders.showOutcomes();
  }

  ionViewDidEnter(): void {
    this.track('State QR Simple Displayed');
  }

  protected async saveQRImage(): Promise<void> {
    this.track('State QR Simple Save Clicked');
    this.alert().hideAlert();
    try {
      const text = await this.loading.during('qr-payment-3', () => this.images.save(this.image));
      // Noted only after the file was stored, so a failed or refused save doesn't count as a step
      // towards paying.
      notePaymentEvent(this.pageData.order.id, 'arranged');
      // `save` returns a translation key for the album, but a finished sentence for the downloads.
      // `instant` returns a text unchanged if it has no translation for it, so both can take the
      // same path.
      this.alert().show('success', this.translate.instant(text));
    } catch (failure) {
      // A refused permission gets a dialog of its own in place of the banner, because trying again
      // doesn't help until the customer allows access.
      if (failure instanceof PermissionRefused) return this.tellNoPermission();
      this.alert().show('error', this.translate.instant('QR_PAYMENTS.QR_DOWNLOAD_ERROR_TEXT'));
    }
  }

  protected async shareQRImage(): Promise<void> {
    this.track('State QR Simple Share Clicked');
    this.alert().hideAlert();
    try {
      await this.loading.during('qr-payment-4', () => this.images.share(this.image));
      notePaymentEvent(this.pageData.order.id, 'arranged');
    } catch {
      // The failure itself is dropped: `failureText` gets `undefined`, so the banner shows a
      // general text and not the cause.
      this.alert().show('error', this.translate.instant(failureText(undefined)));
    }
  }

  protected async checkQRTransactionStatus({ payment, method, order }: QrPayment): Promise<void> {
    this.track('Payment Completed Clicked');
    notePaymentEvent(order.id, 'arranged');
    this.alert().hideAlert();
    // Set from inside `work`, because the result of `checkout.pay` used here tells only whether
    // the next page opened and whether there was a refusal. The watch needs the status as well.
    let outcome: Outcome | undefined;
    const work = async () => {
      const end = await this.follow(payment, method, order.id);
      outcome = end?.orderStatus;
      return end;
    };
    const { isNextPageOpen, refusal } = await this.checkout.pay({ payment, method, data: order.data }, work);
    // If `follow` found no end but the next page opened, the watch ends as "unread". If no page
    // opened, the watch goes on, and the customer can press the button again or leave.
    if (isNextPageOpen) this.endWatch?.(outcome ?? 'unread');
    if (refusal) this.alert().show('error', refusal.text);
  }

  protected getHelpOnQRPayments(): void {
    this.track('Payment Bill Information Clicked');
    // Without a help action, the empty object leaves both values undefined, where reading them
    // directly would throw.
    const { url, label } = this.actions['help'] ?? {};
    void this.browser.openBrowser(url, label ?? '', '_system');
  }

  /**
   * Asks the back end for the outcome after the user has said that they paid. It asks only once, because this request
   * closes the order.
   */
  private async follow(
    payment: QrPayment['payment'],
    method: QrPayment['method'],
    orderId: string,
  ): Promise<PaymentEnd | undefined> {
    const ask = (question: StatusQuestion) => this.api.status(payment, orderId, question);
    const end = await this.poller.follow(pollOrder({ ask, finalStates: finalStates.accountOrders, checks: 1 }));
    // Without an end there is no status to report, so neither the report nor the summary data is
    // made.
    if (!end) return undefined;
    const { orderStatus, answer } = end;
    // The transaction id is optional at each level, so an outcome without an answer is still
    // reported.
    this.reports.updateMedalliaValues({ payment }, method, orderStatus, answer?.data?.transactionId?.value);
    return returnTransactionData(orderStatus, answer);
  }

  private async tellNoPermission(): Promise<void> {
    // For example, "HEADER" becomes the key `QR_PAYMENTS.NO_GALLERY_PERMISSION_HEADER`.
    const text = (key: string): string => this.translate.instant(`QR_PAYMENTS.NO_GALLERY_PERMISSION_${key}`);
    await this.alerts.presentCustomAlert(text('HEADER'), text('DESC'), [{ text: 'OK' }]);
  }

  private track(event: string): void {
    // Read anew for each event, so that an event carries the journey as it is at that moment.
    const journey = this.tracking.purchasesJourney();
    this.tracking.segmentTrack(event, { payment_method: this.pageData.method, journey });
  }
}
