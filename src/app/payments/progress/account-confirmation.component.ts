import { Component, DestroyRef, type OnInit, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { type Subscription, filter, takeUntil, timer } from 'rxjs';
import { BrowserService } from '@core/browser/browser.service';
import type { PaymentConfirmation, SubscriptionConfirmation } from '@core/payment-flow/hand-overs';
import { type Outcome, factsOfMethod } from '@core/payment/payment-facts';
import { isPaidOtherwise } from '@core/payment/pending/pending-rules';
import { PaymentOutcomeService } from '@core/payment-flow/payment-outcome.service';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { asyncWompiApiData, paymentTypeForDeeplink } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { secondsLeft } from '@core/ui/seconds-left';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { AccountPaymentService } from '../order/account-payment.service';
import { CheckoutService } from '../order/checkout.service';
import { BEING_CHECKED } from '../order/order-poll';
import { OrderPoller } from '../order/order-poller.service';
import { PayOnceService } from '../order/pay-once.service';
import { labelOf } from '../order/shown-actions';
import { ReturnLinkService } from './return-link.service';
import { OrderProgressService } from './order-progress.service';
import { AccountStepReportsService } from '../account-step/account-step-reports.service';
import { AccountSubscriptionService } from '../account-step/account-subscription.service';

const MAY_BE_PAID = 'Ya confirmaste este pago. Si sales, te avisaremos cuando sepamos el resultado.';

/**
 * Part of the progress page that is shown while the user accepts a payment, or the storing of an account for later
 * bills, in the bank's app. With Nequi, the user then confirms in Kelda that they have accepted. If they don't, the app
 * does so at the end of a countdown. With Wompi, which only stores accounts, the button returns to the list of stored
 * payment methods.
 */
@Component({
  selector: 'kelda-account-confirmation',
  imports: [IonButton, PaymentStepComponent, TranslatePipe],
  providers: [AccountPaymentService, CheckoutService, OrderPoller, OrderProgressService, ReturnLinkService],
  templateUrl: './account-confirmation.component.html',
  styleUrl: './account-confirmation.component.scss',
})
export class AccountConfirmationComponent implements OnInit {
  private readonly accountPayments = inject(AccountPaymentService);
  private readonly alerts = inject(AlertsService);
  private readonly browser = inject(BrowserService);
  private readonly checkout = inject(CheckoutService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly outcomes = inject(PaymentOutcomeService);
  private readonly payOnce = inject(PayOnceService);
  private readonly progress = inject(OrderProgressService);
  private readonly reports = inject(AccountStepReportsService);
  private readonly returnLink = inject(ReturnLinkService);
  private readonly router = inject(Router);
  private readonly routes = inject(PaymentRoutesService);
  private readonly subscriptions = inject(AccountSubscriptionService);
  private readonly translate = inject(TranslateService);

  readonly confirmation = input.required<PaymentConfirmation | SubscriptionConfirmation>();

  protected readonly actions = computed(() => this.confirmation().actions);
  protected readonly isNequi = computed(() => factsOfMethod(this.confirmation().method).confirmedHere);
  protected readonly image = computed(() => {
    const { animation } = this.actions();
    return animation && this.isNequi()
      ? animation.url || `/assets/pay-subscriptions/${animation.class}.gif`
      : undefined;
  });

  protected readonly minutesLeft = signal(0);
  private countdown?: Subscription;
  private question?: HTMLIonAlertElement;
  private readonly isConfirmed = signal(false);

  /**
   * True while the page's button opens the bank's app. Later, the same button confirms that the user has accepted the
   * payment, or the storing of their account, in that app.
   */
  private readonly opensApp = signal(false);
  protected readonly label = computed(() => {
    const { redirect, submit } = this.actions();
    if (this.opensApp()) return redirect?.label || 'CONTINUAR';
    // With the payment processor Wompi, the main button returns to the list of stored payment methods. The back end
    // sends its label in either `submit` or `redirect`.
    return labelOf(this.isNequi() ? { submit } : { submit, redirect }, ['submit', 'redirect'], 'CONFIRMAR');
  });
  protected readonly isOff = computed(() => this.isConfirmed() || this.payOnce.isPaying());

  ngOnInit(): void {
    const confirmation = this.confirmation();
    const { redirect, submit, timerDuration } = this.actions();
    if (confirmation.payment) {
      this.reports.payment('Payment in Progress Loaded', confirmation);
      // Store a link that opens this page again, because the phone may close Kelda while the user is in the bank's app.
      this.returnLink.create(confirmation);
      this.destroyRef.onDestroy(() => this.returnLink.remove());
      if (this.returnLink.canBeCharged()) void this.learnOutcome(confirmation);
    }
    if (!this.isNequi()) return this.openProcessor();
    this.countDown(Number(timerDuration?.value) || 1);
    if (!redirect?.show || !redirect.url) return;
    this.opensApp.set(true);
    const seconds = Number(redirect.timerDuration);
    if (submit?.show && seconds > 0) {
      timer(seconds * 1000)
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => this.opensApp.set(false));
    }
  }

  protected press(): void {
    if (!this.isNequi()) void this.subscriptions.returnFromProcessor(this.confirmation() as SubscriptionConfirmation);
    else if (this.opensApp()) this.openApp();
    else void this.confirm();
  }

  protected async terminatePaymentSubscription(): Promise<void> {
    const { label, description, options } = this.actions().home ?? {};
    this.reports.track('Payment Subscription Cancel Attempted');
    const text = this.returnLink.canBeCharged()
      ? MAY_BE_PAID
      : description || this.translate.instant('VERIFYDETAILS.ALERTMSG');
    this.question = await this.alerts.presentCustomAlert(label ?? '', text, [
      { text: options?.cancel?.label ?? 'NO', role: 'cancel' },
      { text: options?.continue?.label ?? 'SÍ', role: 'confirm' },
    ]);
    const { role } = await this.question.onDidDismiss();
    if (role !== 'confirm') return;
    this.reports.track('Payment Subscription Cancel Succeeded');
    await this.navigator.backTo(this.routes.getStartRoute());
  }

  /**
   * Opens the page of the payment processor Wompi. On the web, it replaces the app, so the texts and buttons of the
   * progress page are stored until the user returns.
   */
  private openProcessor(): void {
    const { method, actions, redirectUrl } = this.confirmation() as SubscriptionConfirmation;
    // Do nothing if the address of the processor's page is missing, because the user has already returned from that
    // page.
    if (redirectUrl === undefined) return;
    asyncWompiApiData.set(actions);
    paymentTypeForDeeplink.set(method);
    if (!this.browser.openPaymentPage(redirectUrl)) void this.subscriptions.fail();
  }

  private openApp(): void {
    const { redirect, submit } = this.actions();
    this.reports.linkOpened(redirect);
    const isOpen = this.browser.openPaymentPage(redirect?.url ?? '', { inNewWindow: true });
    // From now on, the button confirms the payment instead of opening the bank's app. If the back end sets a delay, the
    // button changes later.
    if (!isOpen || (submit?.show && !Number(redirect?.timerDuration))) this.opensApp.set(false);
  }

  /**
   * Shows how many minutes the user has left to accept the payment, or the storing of their account, in the bank's app.
   * When the time is up, calls `confirm`, as if the user had pressed the button. Leaving the page stops the countdown.
   */
  private countDown(minutes: number): void {
    const leaving = this.router.events.pipe(filter((event) => event instanceof NavigationStart));
    this.countdown = secondsLeft(minutes * 60)
      .pipe(takeUntil(leaving), takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (seconds) => {
          this.minutesLeft.set(Math.ceil(seconds / 60));
          if (!seconds) void this.confirmUnlessPaid();
        },
        complete: () => this.minutesLeft.set(0),
      });
  }

  /**
   * Confirms the payment at the end of the countdown. If the customer has paid for the same thing in another browser tab
   * meanwhile, leaves this payment open instead, and tells them so once they look at this tab.
   */
  private async confirmUnlessPaid(): Promise<void> {
    const confirmation = this.confirmation();
    if (!confirmation.payment || !isPaidOtherwise(confirmation.purchaseOrderId)) return this.confirm();
    void this.question?.dismiss();
    await this.navigator.backTo(this.routes.getStartRoute());
    this.outcomes.showTexts(['Dejamos este pago sin confirmar, porque ya hiciste otro por lo mismo.']);
  }

  /**
   * Asks for the outcome of a payment that the customer confirmed before the page was reloaded, and opens its summary.
   * While the outcome is open, the customer can confirm the same order again, which charges them only once.
   */
  private async learnOutcome(confirmation: PaymentConfirmation): Promise<void> {
    const work = () => this.progress.checkQuietly(confirmation);
    const outcome = await this.loading.during('transction-progress-4', work, BEING_CHECKED);
    if (outcome) this.returnLink.remove(outcome);
  }

  /**
   * Tells the back end that the user has accepted the payment, or the storing of their account, in the bank's app. This
   * happens once: when the user presses the button, or when the countdown ends.
   */
  private async confirm(): Promise<void> {
    this.countdown?.unsubscribe();
    if (this.isOff()) return;
    void this.question?.dismiss();
    this.reports.track('Payment Subscription Confirmed');
    const confirmation = this.confirmation();
    if (!confirmation.payment) {
      this.isConfirmed.set(true);
      return this.subscriptions.confirm(confirmation);
    }
    const { payment, method, purchaseOrderId: orderId } = confirmation;
    this.reports.payment('Payment Completed Clicked', confirmation);
    const paid = { payment, method, isAsyncNequiNative: true };
    let outcome: Outcome | undefined;
    const work = async () => {
      const end = await this.accountPayments.confirm({ payment, method, orderId, use: 'accepted' });
      if (end && 'orderStatus' in end) outcome = end.orderStatus;
      return end;
    };
    const { isNextPageOpen, refusal } = await this.checkout.pay(paid, work);
    if (isNextPageOpen) return this.returnLink.remove(outcome);
    this.opensApp.set(false);
    // Tell the customer why the confirmation wasn't sent, for example because the device is offline. If the back end
    // has refused the payment, the summary opens instead.
    if (refusal) await this.alerts.showToast(refusal.text);
  }
}
