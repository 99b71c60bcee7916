import { Component, computed, effect, inject, linkedSignal, signal, untracked, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import type { ViewDidEnter, ViewWillEnter } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { isAppError } from '@core/api/verdict';
import { HeaderService } from '@core/events/header.service';
import { otherNumberHandOver } from '@core/payment-flow/hand-overs';
import { type OfferedMethod, isPurchase } from '@core/payment/payment';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { isAsyncPaymentFlow, paymentTypeForDeeplink } from '@core/storage/stored-keys';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { setDataForReturn } from '@core/ui/page-entry';
import { ReadingService } from '@core/ui/reading.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { failureNotice } from '@shared/alert/page-alerts';
import { CommonLabelValueComponent, type LabelValueClick } from '@shared/label-value/common-label-value.component';
import { MoneyPipe } from '@shared/money/money.pipe';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { AccountPaymentService } from '../order/account-payment.service';
import { CardPaymentService } from '../order/card-payment.service';
import { CheckoutService, type PayingWork } from '../order/checkout.service';
import { OrderPoller } from '../order/order-poller.service';
import { PendingOrdersService } from '../order/pending-orders.service';
import type { PaidOrder } from '../order/summary.service';
import { CardCheck } from '../verification/card-check.service';
import { BeforePayingService } from './before-paying.service';
import { CHANGE_NUMBER } from './choice-rows';
import { DeviceFingerprintComponent } from './device-fingerprint.component';
import { MethodStepsService } from './method-steps.service';
import { NeedsTap, type NextStep } from './methods/method-steps';
import { OneClickCardComponent } from './one-click/one-click-card.component';
import { OneClickPaymentService } from './one-click/one-click-payment.service';
import { PaymentChoiceService } from './payment-choice.service';
import { RecommendedOfferService } from './recommended-offer/recommended-offer.service';

interface PayableOrder {
  paid: PaidOrder;
  work: PayingWork;
}

/** First step of every payment: shows what is paid, and lets the user choose the payment method. */
@Component({
  selector: 'kelda-choose-payment-method',
  templateUrl: './choose-payment-method.component.html',
  styleUrl: './choose-payment-method.component.scss',
  imports: [
    AlertComponent,
    CommonLabelValueComponent,
    DeviceFingerprintComponent,
    MoneyPipe,
    OneClickCardComponent,
    OutlineComponent,
    PaymentStepComponent,
    TranslatePipe,
  ],
  providers: [
    AccountPaymentService,
    CardCheck,
    CardPaymentService,
    CheckoutService,
    OneClickPaymentService,
    OrderPoller,
    PaymentChoiceService,
    RecommendedOfferService,
  ],
})
export class ChoosePaymentMethodComponent implements ViewDidEnter, ViewWillEnter {
  private readonly beforePaying = inject(BeforePayingService);
  private readonly checkout = inject(CheckoutService);
  private readonly header = inject(HeaderService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly oneClick = inject(OneClickPaymentService);
  private readonly pendingOrders = inject(PendingOrdersService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reading = inject(ReadingService);
  private readonly router = inject(Router);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly methodSteps = inject(MethodStepsService);
  private readonly tabs = inject(TabsService);
  protected readonly choice = inject(PaymentChoiceService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  private readonly tellFailure = failureNotice(this.alert);
  /**
   * Number of times that the user has chosen a payment method. Only the latest choice is repeated when the connection
   * is back.
   */
  private turn = 0;
  /**
   * True after the user has left the page to top up. The page then loads again when they return, because the shown
   * balance may be out of date.
   */
  private isOutdated = false;
  /** Function that runs when the user presses the button in the banner. */
  private answerAlert?: () => Promise<void>;

  /** Payment method that the user has tapped, until its next step opens. */
  private readonly tapped = signal<OfferedMethod | undefined>(undefined);
  /**
   * Tapped payment method, which shows a spinner while its next step loads. The spinner disappears while a question is
   * open.
   */
  protected readonly busyMethod = computed(() =>
    this.reading.isReading() || this.loading.isLoading() ? this.tapped() : undefined,
  );
  protected readonly fingerprint = signal<string | undefined>(undefined);
  /**
   * Order that the customer can pay with the button in the banner. The banner closes as soon as they do anything else
   * on the page.
   */
  protected readonly offeredOrder = linkedSignal((): PayableOrder | undefined => {
    this.choice.payment();
    return undefined;
  });
  /** Payment that the page describes. While the banner offers to pay an order, it is the payment of that order. */
  protected readonly payment = computed(() => this.offeredOrder()?.paid.payment ?? this.choice.payment());
  protected readonly enrollment = computed(() => {
    const payment = this.choice.payment();
    return payment?.paymentFlowName === 'autopayment' ? payment.enrollmentDetail.config : undefined;
  });
  protected readonly isEnrollment = computed(() => this.choice.payment()?.paymentFlowName === 'autopayment');
  protected readonly title = computed(() =>
    this.isEnrollment() ? 'BILLPAY.AUTOPAYMENTMETHOD_TITLE' : 'BILLPAY.PAYMENTMETHOD_TITLE',
  );
  protected readonly detailsTitle = computed(() => {
    if (!this.isEnrollment()) {
      const isPackage = this.choice.payment()?.paymentFlowName === 'compras';
      return isPackage ? 'BILLPAY.PKG_PURCHASE_METHOD_DETAILS' : 'BILLPAY.PAYMENTMETHOD_DETAILS';
    }
    const title = this.enrollment()?.title;
    return title?.show ? title.value : undefined;
  });
  protected readonly rows = computed(() => this.choice.rowsOf(this.payment()));
  protected readonly hasDetails = computed(
    () =>
      this.choice.isLoading() ||
      this.rows().length > 0 ||
      this.choice.frequencyQuestion() !== undefined ||
      Boolean(this.enrollment()?.note),
  );
  /** A payment from a deep link has no previous page, so the back button opens the account's first tab. */
  protected readonly previousRoute = computed(() => {
    const payment = this.choice.payment();
    const isFromLink = payment?.paymentFlowName === 'compras' && payment.isRequestFromDeeplink;
    return isFromLink ? `/${this.tabs.getTabRoute(0)}` : '';
  });

  constructor() {
    setDataForReturn(
      computed(() => {
        const payment = this.choice.payment();
        return payment && { payment };
      }),
    );
    effect(() => {
      if (this.choice.subject()) untracked(() => void this.choice.load());
    });
    effect(() => {
      if (!this.choice.start()) return;
      // Remove the banner, which may still show a message about an earlier payment.
      untracked(() => this.clearBanner());
    });
    effect(() => {
      if (!this.choice.isInView() || !this.choice.methods().length) return;
      untracked(() => {
        const option = this.choice.takePreselected();
        if (option) void this.choosePayment(option, true);
      });
    });
    effect(() => {
      const problem = this.choice.isInView() && this.choice.problem();
      if (problem) untracked(() => this.alert().show('error', problem));
    });
  }

  ionViewWillEnter(): void {
    this.header.showPageTitle(this.title(), this.previousRoute());
    if (this.isOutdated) this.reload();
  }

  ionViewDidEnter(): void {
    // Ask each time the page is shown, because the customer may have paid with the method that they chose before, for
    // example by a QR code.
    void this.pendingOrders.showOutcomes();
  }

  protected reload(): void {
    this.isOutdated = false;
    this.clearBanner();
    void this.choice.load();
  }

  /**
   * Opens the next step of a method. If a deep link has named the method (`isPreselected`), the user still has to tap
   * before anything is paid or a window opens.
   */
  protected async choosePayment(option: OfferedMethod, isPreselected = false): Promise<void> {
    const payment = this.choice.payment();
    if (!payment || this.tapped()) return;
    const turn = ++this.turn;
    const offered = this.offeredOrder();
    if (offered?.paid.method === option.paymentMethodName) return this.payNow(offered);
    this.tapped.set(option);
    this.clearBanner();
    paymentTypeForDeeplink.remove();
    isAsyncPaymentFlow.remove();
    this.purchase.setPaymentFlow(payment.paymentFlowName);
    let next: NextStep | undefined;
    try {
      next = await this.methodSteps.nextStep({ payment, option, details: this.choice.details(), isPreselected });
      // Don't open the next step if the user has left this page meanwhile, or if a deep link has started another
      // payment.
      if (next && this.choice.isInView() && this.choice.payment() === payment) await this.follow(next);
    } catch (failure) {
      const isWanted = () => turn === this.turn && this.choice.isInView() && this.choice.payment() === payment;
      // Once the connection is back, repeat the choice as if a deep link had made it, so that nothing is paid or
      // confirmed until the user taps.
      const again = () => isWanted() && this.choosePayment(option, true);
      this.tellFailure(failure, next ? undefined : again);
      // Rethrow errors of the app itself, so that the error handler reloads the page if a script could not be loaded.
      if (isAppError(failure)) throw failure;
    } finally {
      this.tapped.set(undefined);
    }
  }

  protected async payAtOnce(cvv: string | undefined): Promise<void> {
    const next = this.oneClick.pay(cvv);
    if (!next) return;
    this.clearBanner();
    this.fingerprint.set(this.oneClick.offer()?.params?.fingerPrint?.link ?? undefined);
    await this.payNow(next);
  }

  protected buttonClick({ clickEventName }: LabelValueClick): void {
    const payment = this.choice.payment();
    if (clickEventName !== CHANGE_NUMBER || !payment || !isPurchase(payment)) return;
    this.clearBanner();
    const handOver = otherNumberHandOver.of({
      selectedPaymentFlowName: payment.paymentFlowName,
      previousRoute: this.router.url.split('?')[0],
      onAccepted: (number, notice) => {
        this.choice.setReceiver(number);
        if (notice) this.alert().show('success', notice);
      },
    });
    void this.navigator.forward(this.routes.getRoutesPathFromCompras('modificar-numero'), handOver);
  }

  protected clearBanner(): void {
    this.alert().hideAlert();
    this.offeredOrder.set(undefined);
  }

  protected onAlertButton(): void {
    void this.answerAlert?.();
  }

  private async follow(next: NextStep): Promise<void> {
    if ('first' in next) return next.first === 'topUp' ? this.offerTopUp(next.text) : this.offerSignIn(next.text);
    const flow = this.choice.payment()?.paymentFlowName;
    if (!flow) return;
    if ('work' in next) {
      return next.newAmountNotice ? this.offerTap(next.newAmountNotice, next) : this.pay(next);
    }
    this.fingerprint.set(next.fingerprint);
    await this.steps.open(flow, next.handOver);
  }

  private async payNow(order: PayableOrder): Promise<void> {
    this.alert().hideAlert();
    await this.pay(order);
  }

  private async pay(order: PayableOrder): Promise<void> {
    const { refusal } = await this.checkout.pay(order.paid, order.work);
    if (refusal?.reason instanceof NeedsTap) return this.offerTap(refusal.text, order);
    this.offeredOrder.set(undefined);
    if (refusal) this.tellFailure(refusal.reason);
  }

  private offerTap(text: string, order: PayableOrder): void {
    this.offeredOrder.set(order);
    this.answerAlert = () => this.payNow(order);
    this.alert().show('info', text, { primaryButton: { text: 'CONTINUAR' } });
  }

  private offerTopUp(text: string): void {
    this.answerAlert = () => {
      this.isOutdated = true;
      return this.beforePaying.topUp(this.choice.details()?.config?.actions?.rechargeMessage);
    };
    this.alert().show('warning', text, { primaryButton: { text: 'RECARGAR' } });
  }

  private offerSignIn(text: string): void {
    this.answerAlert = () => {
      this.offerSignIn(text);
      return this.beforePaying.signIn();
    };
    this.alert().show('info', text, { closeButton: false, primaryButton: { text: 'INICIA SESIÓN' } });
  }
}
