import { Component, DestroyRef, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { take } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import { BrowserService } from '@core/browser/browser.service';
import { EventsService } from '@core/events/events.service';
import { HeaderService } from '@core/events/header.service';
import { type DirectVerification, type Verification, verificationHandOver } from '@core/purchases/hand-overs';
import { PaymentRoutesService } from '@core/purchases/payment-routes.service';
import type { BillingDataForm } from '@core/records/cards';
import { BackButtonService } from '@core/ui/back-button.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { getPaymentPageTitle } from '@core/ui/page-titles';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { CommonLabelValueComponent } from '@shared/label-value/common-label-value.component';
import { NavigateBackComponent } from '@shared/navigate-back/navigate-back.component';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { invoiceDataHandOver, invoiceRows } from '../invoice-data/invoice-data';
import { CardPaymentService } from '../order/card-payment.service';
import { handedOver } from '../order/handed-over';
import { OrderPoller } from '../order/order-poller.service';
import { PayOnceService, type UNPAID } from '../order/pay-once.service';
import { type PaymentEnd, SummaryService } from '../order/summary.service';
import { OneTimeCodeService } from './one-time-code.service';
import { LeftPaymentService } from './left-payment.service';
import { VerificationContentService, submitButtonLabel } from './verification-content.service';
import { NoCardKey, VerificationPaymentService } from './verification-payment.service';
import { VerificationReportsService, reportedOf } from './verification-reports.service';

/** The page was left, or the session ended: what was sent may have been paid. */
const UNKNOWN: PaymentEnd = { orderStatus: 'warning' };

/** The last step before money moves: what is paid, with what, and the button that pays. */
@Component({
  selector: 'kelda-verify-detail',
  imports: [
    AlertComponent,
    CommonLabelValueComponent,
    IonButton,
    IonContent,
    NavigateBackComponent,
    NavigateWebBackComponent,
    TranslatePipe,
  ],
  providers: [CardPaymentService, OrderPoller, VerificationPaymentService],
  templateUrl: './verify-detail.component.html',
  styleUrl: './verify-detail.component.scss',
})
export class VerifyDetailComponent implements ViewWillEnter, ViewWillLeave {
  private readonly backButton = inject(BackButtonService);
  private readonly browser = inject(BrowserService);
  private readonly codes = inject(OneTimeCodeService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly header = inject(HeaderService);
  private readonly events = inject(EventsService);
  private readonly leftPayment = inject(LeftPaymentService);
  private readonly navigator = inject(NavigatorService);
  private readonly once = inject(PayOnceService);
  private readonly page = inject(PageService);
  private readonly payment = inject(VerificationPaymentService);
  private readonly reports = inject(VerificationReportsService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly summary = inject(SummaryService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  private isInView = false;

  protected readonly given = handedOver(verificationHandOver);
  protected readonly content = this.given && inject(VerificationContentService).contentOf(this.given);
  protected readonly payLabel = this.translate
    .instant(submitButtonLabel(this.content?.actions ?? {}) ?? ' ')
    .trim()
    .toUpperCase();
  protected readonly cancelAction = this.content?.actions['cancel'] ?? this.content?.actions['summaryCancel'];

  private readonly billingData = signal(this.given && invoiceFormOf(this.given));
  protected readonly invoice = computed(() => invoiceRows(this.billingData()));

  private readonly isCardUseless = signal(false);
  protected readonly isPayOff = computed(() => this.once.isPaying() || this.isCardUseless());

  constructor() {
    const { given } = this;
    if (!given) return;
    this.events
      .on('CANCEL_CLICKED')
      .pipe(take(1), takeUntilDestroyed())
      .subscribe(() => this.reports.cancelled(given));
    if (!needsCodePage(given)) return;
    // The page that asks for the code lies above this one. After a refused purchase another code may follow.
    this.events
      .on('OTP_FINISHED')
      .pipe(takeUntilDestroyed())
      .subscribe(({ status, token }) => {
        if (status && token) void this.pay(given, () => this.payment.payWithToken(given, { status, token }));
      });
  }

  ionViewWillEnter(): void {
    const { given } = this;
    if (!given || this.leavesSentPayment(given)) return;
    this.isInView = true;
    this.events.publish('toggle_tabbar', 'hide');
    this.page.setPageTitle(getPaymentPageTitle(given.payment.paymentFlowName));
    this.header.showPageTitle('BILLPAY.Verification_TITLE');
    this.reports.loaded(given);
  }

  ionViewWillLeave(): void {
    this.isInView = false;
  }

  protected async showPaymentSummary(given: Verification): Promise<void> {
    if (this.leavesSentPayment(given)) return;
    this.reports.attempted(given);
    if (needsCodePage(given)) await this.codes.openCodePage(given);
    else await this.pay(given, () => this.payment.pay(given, this.billingData()));
  }

  protected editPaymentDetail(given: Verification): void {
    if (given.by === 'card') this.reports.cardEdited(given);
    this.page.navigateBack();
  }

  protected editInvoiceDetails(given: Verification): void {
    const form = this.billingData();
    if (!form) return;
    const path = this.routes.getPaymentRoute(given.payment.paymentFlowName, 'invoiceDetail');
    const save = (changed: typeof form) => this.billingData.set(changed);
    void this.navigator.forward(path, invoiceDataHandOver.of({ form, save }));
  }

  protected checkTermsConditions(): void {
    this.reports.termsOpened();
    void this.browser.openTermsandConditions();
  }

  /** There is nothing more to do for it here: where it began shows whether it was paid. */
  private leavesSentPayment({ payment }: Verification): boolean {
    if (this.once.isPaying() || !this.once.wasSent(payment)) return false;
    void this.navigator.backTo(this.routes.getStartRoute(), undefined, { replaceUrl: true });
    return true;
  }

  private async pay(given: Verification, work: () => Promise<PaymentEnd | typeof UNPAID | undefined>): Promise<void> {
    const { payment } = given;
    this.alert().hideAlert();
    this.backButton.preventBackNavigationAndroid();
    try {
      const end = await this.once.payOnce(payment, async () => (await work()) ?? UNKNOWN);
      if (end && (end === UNKNOWN || this.destroyRef.destroyed)) {
        await this.leftPayment.tell(payment, end.orderStatus);
      } else if (end) {
        const card = given.by === 'card' ? given.card : undefined;
        const facturaEnableEnrollment = given.by === 'card' ? given.enrollMe : undefined;
        const isBarCode = given.by === 'scratchCard';
        const paid = { ...reportedOf(given), payment, card, isBarCode, facturaEnableEnrollment };
        // The summary lets go of the back button.
        return await this.summary.show({ ...paid, ...end });
      }
    } catch (failure) {
      await this.showRefusal(given, failure);
    }
    this.backButton.unsubscribeAndroidBackPrevent();
  }

  private async showRefusal({ payment }: Verification, failure: unknown): Promise<void> {
    if (this.destroyRef.destroyed) return this.leftPayment.tell(payment, 'failed');
    this.isCardUseless.set(failure instanceof NoCardKey);
    if (!this.isInView) {
      await this.navigator.backTo(this.routes.getPaymentRoute(payment.paymentFlowName, 'verifyDetail'));
    }
    this.alert().show('error', this.translate.instant(failureText(failure)));
  }
}

/** Only orders of purchases take the invoice's data: elsewhere they would be changed in vain. */
function invoiceFormOf(given: Verification): BillingDataForm | undefined {
  const takesData = given.by === 'card' && !['factura', 'autopayment'].includes(given.payment.paymentFlowName);
  return (takesData && given.order.billingDataForm) || undefined;
}

function needsCodePage(given: Verification): given is DirectVerification {
  return given.by === 'line' && given.method === 'coreBalance' && given.option.otpRequired === true;
}
