import {
  Component,
  DestroyRef,
  Injector,
  type OnInit,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { EMPTY, type Observable, exhaustMap, filter, fromEvent, interval, merge, take } from 'rxjs';
import { BrowserService } from '@core/browser/browser.service';
import { failureText } from '@core/api/failure-text';
import { PaymentStepSuffixes } from '@core/names/payment-steps';
import type { TransactionProgress } from '@core/payment-flow/hand-overs';
import { type Outcome, factsOfMethod } from '@core/payment/payment-facts';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { OtpLockService } from '@core/session/otp-lock.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { isAsyncPaymentFlow, paymentTypeForDeeplink } from '@core/storage/stored-keys';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { BEING_CHECKED } from '../order/order-poll';
import { OrderPoller } from '../order/order-poller.service';
import { PayOnceService } from '../order/pay-once.service';
import { OrderProgressService } from './order-progress.service';
import { ReturnLinkService } from './return-link.service';

/**
 * Milliseconds between two requests for the payment's state, while the customer is asked on their phone to accept the
 * payment.
 */
const CHECK_INTERVAL = 15_000;
/**
 * Number of these requests. They last for ten minutes, longer than a bank waits for the customer. Afterwards the page
 * asks only when the customer returns to it.
 */
const CHECKS = 40;

/** Opens the page of a bank or wallet, and afterwards asks for the outcome of the payment. */
@Component({
  selector: 'kelda-outside-payment',
  imports: [AlertComponent, IonButton, PaymentStepComponent, TranslatePipe],
  providers: [OrderPoller, OrderProgressService, ReturnLinkService],
  templateUrl: './outside-payment.component.html',
  styleUrl: './outside-payment.component.scss',
})
export class OutsidePaymentComponent implements OnInit {
  private readonly browser = inject(BrowserService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly layout = inject(LayoutService);
  private readonly loading = inject(LoadingService);
  private readonly reading = inject(ReadingService);
  private readonly lock = inject(OtpLockService);
  private readonly navigator = inject(NavigatorService);
  private readonly payOnce = inject(PayOnceService);
  private readonly platform = inject(Platform);
  private readonly progress = inject(OrderProgressService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly returnLink = inject(ReturnLinkService);
  private readonly router = inject(Router);
  private readonly routes = inject(PaymentRoutesService);
  private readonly translate = inject(TranslateService);

  readonly transaction = input.required<TransactionProgress>();
  private readonly alert = viewChild.required(AlertComponent);
  private isOver = false;
  /** True if the bank's or wallet's page could not be opened. */
  protected readonly isRefused = signal(false);

  protected readonly isNequi = computed(() => factsOfMethod(this.transaction().method).confirmedHere);
  protected readonly text = computed(() => `TRANSACTION.${this.isNequi() ? 'NEQUI_' : ''}SUB_TITLE`);

  ngOnInit(): void {
    const { payment, method, redirectUrl, isRequestFromDeeplink, isTokenBoxBanColumbiaTokenisedCardPay } =
      this.transaction();
    this.returnLink.create(this.transaction());
    this.destroyRef.onDestroy(() => this.returnLink.remove());
    paymentTypeForDeeplink.set(method);
    this.purchase.setPaymentFlow(payment.paymentFlowName);
    this.progress.reportLoaded(this.transaction());
    this.returns()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.check());

    const { place } = factsOfMethod(method);
    // Don't ask for the outcome at once if the step before this page has already asked for it (the flag
    // `isTokenBoxBanColumbiaTokenisedCardPay`).
    const waits = !redirectUrl?.value && (place === 'phone' || isTokenBoxBanColumbiaTokenisedCardPay);
    if (isRequestFromDeeplink || place === 'code' || place === 'window') void this.check();
    else if (waits) this.waitForConsent();
    else this.openOutsidePage();
  }

  protected async retryPaymentStatus(): Promise<void> {
    const account = this.transaction().payment.selectedAccountNumber;
    if (this.lock.isLocked(account)) return this.lock.showResendOTPErrorModal('paymentflow');
    await this.check(true);
  }

  protected async redirectBackToCompras(): Promise<void> {
    this.purchase.resetOneTap();
    await this.reading.during(() => this.navigator.backTo(this.routes.getStartRoute()));
  }

  /**
   * Waits until the customer has accepted the payment on their phone. The web build asks for the outcome at regular
   * intervals, because a browser tab may stay visible all the time. A device build asks when the customer returns to
   * the app.
   */
  private waitForConsent(): void {
    const { payment, method } = this.transaction();
    this.payOnce.markSent(payment);
    if (!this.layout.isPlatformBrowser() || factsOfMethod(method).place !== 'phone') return;
    merge(fromEvent(document, 'visibilitychange'), interval(CHECK_INTERVAL).pipe(take(CHECKS)))
      .pipe(
        filter(() => !document.hidden && !this.loading.isLoading() && this.isWaiting()),
        exhaustMap(() => this.progress.checkQuietly(this.transaction())),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((outcome) => this.end(outcome));
  }

  /**
   * Opens the bank's or wallet's page. The payment then counts as sent, because the app can't see what the customer
   * does on that page.
   */
  private openOutsidePage(): void {
    const { payment, redirectUrl } = this.transaction();
    const refused = () => this.showRefusal();
    if (!this.browser.openPaymentPage(redirectUrl?.value ?? '', { onRefused: refused })) return refused();
    isAsyncPaymentFlow.set('true');
    this.payOnce.markSent(payment);
    // Block the button that asks for the outcome while the bank's page opens: asking too early might close the order
    // before the customer can pay.
    this.blockChecks();
  }

  /**
   * Shows that the bank's page didn't open and that nothing was paid. If the bank asks the customer on their phone to
   * accept the payment, waits for that instead.
   */
  private showRefusal(): void {
    if (this.destroyRef.destroyed) return;
    const { payment, method } = this.transaction();
    if (factsOfMethod(method).place === 'phone') return this.waitForConsent();
    this.payOnce.allowAgain(payment);
    this.returnLink.remove('failed');
    this.isRefused.set(true);
    afterNextRender(() => this.alert().show('error', this.translate.instant(failureText(undefined))), {
      injector: this.injector,
    });
  }

  private async check(isPressed = false): Promise<void> {
    const tag = isPressed ? 'transction-progress-2' : 'transction-progress-4';
    const work = () => this.progress.check(this.transaction(), isPressed);
    const outcome = await this.loading.during(tag, work, BEING_CHECKED);
    this.end(outcome);
    if (!outcome) this.blockChecks();
  }

  private end(outcome: Outcome | undefined): void {
    if (!outcome) return;
    this.isOver = true;
    this.returnLink.remove(outcome);
  }

  private isWaiting(): boolean {
    return !this.isOver && this.router.url.includes(PaymentStepSuffixes.progress);
  }

  private blockChecks(): void {
    this.lock.setIntervalForOTP(this.transaction().payment.selectedAccountNumber, 'paymentflow');
  }

  /** Emits when the customer returns to this page from the bank's page or app. */
  private returns(): Observable<unknown> {
    const { method, isTokenBoxBanColumbiaTokenisedCardPay: isReopened } = this.transaction();
    // Don't wait for the customer's return if they pay without leaving this app, or if the previous page has already
    // asked for the outcome.
    if (factsOfMethod(method).place === 'code' || isReopened) return EMPTY;
    const returns: Observable<unknown> = this.layout.isPlatformBrowser()
      ? fromEvent<PageTransitionEvent>(window, 'pageshow').pipe(filter(({ persisted }) => persisted))
      : this.platform.resume;
    return returns.pipe(filter(() => this.isWaiting()));
  }
}
