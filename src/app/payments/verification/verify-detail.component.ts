/*
 * Shows what will be paid and runs the payment when the customer presses the button. The payment
 * handed over is read once, at creation, and selects the check object that supplies texts, code
 * step and way of paying. A press goes through `showPaymentSummary` and takes one of three ways: a
 * separate page whose codes arrive later as events, a question on this page, or payment at once.
 * All three end in `checkOut`, which returns a refusal or nothing. `isPayOff` joins the states in
 * which a press must do nothing.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { take } from 'rxjs';
import { BrowserService } from '@core/browser/browser.service';
import { EventsService } from '@core/events/events.service';
import { HeaderService } from '@core/events/header.service';
import { hasStep } from '@core/names/payment-steps';
import { type DirectVerification, type Verification, verificationHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import { PageVisitService } from '@core/ui/page-visit.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { failureNotice } from '@shared/alert/page-alerts';
import { CommonLabelValueComponent } from '@shared/label-value/common-label-value.component';
import { NavigateBackComponent } from '@shared/navigate-back/navigate-back.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { CodeQuestionService } from '@shared/verify-code/code-question.service';
import { invoiceDataHandOver, invoiceFields, invoiceRows, missingInvoiceFields } from '../invoice-data/invoice-data';
import { CardPaymentService } from '../order/card-payment.service';
import { CheckoutService, type PayingWork, type Refusal } from '../order/checkout.service';
import { DirectPurchaseService } from '../order/direct-purchase.service';
import { OrderPoller } from '../order/order-poller.service';
import { PayOnceService } from '../order/pay-once.service';
import { WalletPaymentService } from '../order/wallet-payment.service';
import { TermsComponent } from '../terms/terms.component';
import { OneTimeCodeService } from './one-time-code.service';
import { NO_CARD_KEY } from './card-check.service';
import { type PaymentCode, commitmentOf, submitButtonLabel } from './payment-check';
import { checkOf, paymentChecks } from './payment-checks';
import { VerificationReportsService, reportedOf } from './verification-reports.service';

/** The check, last step of a payment: it shows what is paid and how, and has the button that pays. */
@Component({
  selector: 'kelda-verify-detail',
  imports: [
    AlertComponent,
    CommonLabelValueComponent,
    IonButton,
    NavigateBackComponent,
    PaymentStepComponent,
    TermsComponent,
    TranslatePipe,
  ],
  providers: [CardPaymentService, CheckoutService, OrderPoller, WalletPaymentService, ...paymentChecks],
  templateUrl: './verify-detail.component.html',
  styleUrl: './verify-detail.component.scss',
})
export class VerifyDetailComponent implements ViewWillEnter {
  private readonly browser = inject(BrowserService);
  private readonly checkout = inject(CheckoutService);
  private readonly codes = inject(OneTimeCodeService);
  private readonly directPurchases = inject(DirectPurchaseService);
  private readonly pageVisit = inject(PageVisitService);
  private readonly header = inject(HeaderService);
  private readonly events = inject(EventsService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly payOnce = inject(PayOnceService);
  private readonly page = inject(PageService);
  private readonly question = inject(CodeQuestionService);
  private readonly reports = inject(VerificationReportsService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  /**
   * Gets the signal and not its value, because a required view child can't be read before the view
   * exists.
   */
  private readonly tellFailure = failureNotice(this.alert);
  private readonly isInView = trackInView();

  /**
   * The order of these fields matters, since initializers run from top to bottom: the check is
   * chosen by the verification, the content comes from the check, and the label of the button from
   * the content.
   */
  protected readonly verification = pageData(verificationHandOver)();
  private readonly check = checkOf(this.verification);
  protected readonly content = this.check.contentOf(this.verification);
  protected readonly commitment = commitmentOf(this.verification);
  /**
   * `instant` needs a key that isn't empty, so a space stands in when there is no pay action, and
   * `trim` turns it into an empty label. A text such as 'Comprar' becomes 'COMPRAR'.
   */
  protected readonly payLabel = this.translate
    .instant(submitButtonLabel(this.content.actions) ?? ' ')
    .trim()
    .toUpperCase();
  /**
   * 'cancel' wins if the back end sends both names.
   */
  protected readonly cancelAction = this.content.actions['cancel'] ?? this.content.actions['summaryCancel'];

  /**
   * A signal, because `editInvoiceDetails` replaces the form while this page stays alive. It holds
   * undefined if the check has no invoice form.
   */
  private readonly billingData = signal(this.check.invoiceFormOf?.(this.verification) || undefined);
  protected readonly invoice = computed(() => invoiceRows(this.billingData()));
  /** Whether the invoice data is shown. Empty data is shown, too, if the customer can enter it here. */
  protected readonly isInvoiceShown = computed(
    () =>
      this.invoice().length > 0 ||
      (Boolean(this.content.invoiceEdit) && invoiceFields.some((name) => this.billingData()?.[name]?.show)),
  );

  /**
   * Covers the time in which a code is requested or typed, when no payment may be running yet.
   * Without it, a second press would request another code.
   */
  private readonly isAskingCode = signal(false);
  /**
   * True while the page that asks for the one-time code is open above this one. Codes that arrive at other times belong
   * to other payments and are ignored.
   */
  private isCodePageOpen = false;
  /** True if the pay button can't be used again, because the payment is made or the card can't be encrypted. */
  private readonly isOver = signal(false);
  /**
   * `isPaying` covers the request, `isAskingCode` the time before it, and `isOver` the time after
   * it.
   */
  protected readonly isPayOff = computed(() => this.payOnce.isPaying() || this.isAskingCode() || this.isOver());

  constructor() {
    const { verification } = this;
    // Only the first cancellation is reported. `takeUntilDestroyed` without an argument needs the
    // injection context, so it has to be called in the constructor.
    this.events
      .on('CANCEL_CLICKED')
      .pipe(take(1), takeUntilDestroyed())
      .subscribe(() => this.reports.cancelled(verification));
    // Also narrows the type, which the call of `buy` in the listener relies on.
    if (!needsCodePage(verification)) return;
    // Keep listening for one-time codes, because the customer may enter another one after a refused purchase.
    this.events
      .on('OTP_FINISHED')
      .pipe(takeUntilDestroyed())
      .subscribe(({ status, token }) => {
        // The flag isn't cleared when a code is used, so after a refusal the next code pays as
        // well.
        if (this.isCodePageOpen && status && token)
          void this.pay(verification, () => this.directPurchases.buy(verification, { status, token }));
      });
  }

  ionViewWillEnter(): void {
    const { verification } = this;
    // Entering this page means that the page for the code is closed. Until the next press opens it
    // again, arriving codes are ignored.
    this.isCodePageOpen = false;
    // If the customer comes from the wallet's page, the back button skips that page and leads to the start of the
    // payment.
    const previousRoute =
      verification.by === 'wallet' && verification.norvoMoneyCode ? this.routes.getStartRoute() : undefined;
    this.header.showPageTitle('BILLPAY.Verification_TITLE', previousRoute);
    this.reports.loaded(verification);
    const notice = this.content.notice;
    if (!notice) return;
    const { text, register, change } = notice;
    // The second button appears only if the notice has a text for changing; otherwise registering
    // is the only choice.
    this.alert().show('warning', text, {
      seconderyButton: register,
      primaryButton: change ? { text: change } : undefined,
    });
  }

  protected async showPaymentSummary(verification: Verification): Promise<void> {
    // Checks first whether the button is off, so that a press during a running payment does
    // nothing instead of leading away.
    if (this.isPayOff() || this.leavesSentPayment(verification)) return;
    this.alert().hideAlert();
    const invoice = this.billingData();
    // Gaps are looked for only where the customer can edit the invoice data here. Elsewhere the
    // warning would ask for something that can't be done on this page.
    const missing = this.content.invoiceEdit ? missingInvoiceFields(invoice) : [];
    if (missing.length) {
      const text = `Completa tus datos de facturación antes de pagar. Datos que faltan: ${missing.join(', ')}.`;
      return this.alert().show('warning', text);
    }
    // Comes after the checks above, so a press that they stop isn't counted as an attempt.
    this.reports.attempted(verification);
    // Read before the first `await`, so that the question belongs to the visit in which the button
    // was pressed, even if the customer leaves while the code is being sent.
    const page = this.pageVisit.leaveSignal;
    this.isAskingCode.set(true);
    try {
      if (needsCodePage(verification)) {
        // Set before the page opens, so that no code can arrive while the flag is still false.
        this.isCodePageOpen = true;
        // The `await` matters: without it, a rejection would bypass the `catch` below, and
        // `finally` would free the button before the page is open.
        return await this.codes.openCodePage(verification);
      }
      // A check without `codeFor`, or one that returns undefined here, pays at once below. A
      // promise that resolves to undefined is different: `askForCode` then ends without paying.
      const code = this.check.codeFor?.(verification, invoice);
      if (code) return await this.askForCode(verification, code, page);
    } catch (failure) {
      return this.tellFailure(failure);
    } finally {
      // Runs on every way out, also before the payment at once. No `await` lies between this line
      // and the call of the checkout, so no other press can come between them.
      this.isAskingCode.set(false);
    }
    // The work is handed over as a function, so that the checkout decides when the request starts.
    return this.pay(verification, async () => this.check.pay?.(verification, invoice));
  }

  protected editPaymentDetail(verification: Verification): void {
    if (verification.by === 'card') this.reports.cardEdited(verification);
    this.page.navigateBack();
  }

  protected editInvoiceDetails(verification: Verification): void {
    const form = this.billingData();
    const { payment } = verification;
    // Without a form there is nothing to edit, and a flow without the step 'invoiceData' has no
    // page to open for it.
    if (!form || !hasStep(payment.paymentFlowName, 'invoiceData')) return;
    // Handed over together with the form, so that the changed data comes back into this page. The
    // warning about missing fields may no longer hold and is hidden; the next press checks the
    // fields again.
    const save = (changed: typeof form) => {
      this.billingData.set(changed);
      this.alert().hideAlert();
    };
    void this.steps.open(payment.paymentFlowName, invoiceDataHandOver.of({ payment, form, save }));
  }

  protected chooseAnotherMethod(): void {
    this.page.navigateBack();
  }

  /**
   * Does nothing if the notice offers no registration.
   */
  protected openWalletAccount(): void {
    const register = this.content.notice?.register;
    if (register) void this.browser.openBrowser(register.url, register.text, '_system');
  }

  protected checkTermsConditions(): void {
    this.reports.termsOpened();
    void this.browser.openTermsandConditions();
  }

  /** Leaves this page if the payment was sent before. The page where the payment began shows whether it was paid. */
  private leavesSentPayment({ payment }: Verification): boolean {
    // A payment that is still running doesn't lead away, because its outcome is yet to be shown.
    if (this.payOnce.isPaying() || !this.payOnce.wasSent(payment)) return false;
    // Replaces the entry of this page in the history, so that the back button doesn't return to a
    // payment that was already sent.
    void this.navigator.backTo(this.routes.getStartRoute(), undefined, { replaceUrl: true });
    return true;
  }

  /**
   * Used for payment at once and for codes from the separate page. A refusal comes back as a value
   * and is shown on this page, whereas `askForCode` shows it in its question.
   */
  private async pay(verification: Verification, work: PayingWork): Promise<void> {
    this.alert().hideAlert();
    const refusal = await this.checkOut(verification, work);
    if (refusal) await this.showRefusal(verification, refusal);
  }

  /**
   * Asks the customer for the PIN or one-time code that confirms the payment. If the back end refuses it, the dialog
   * shows why, and the customer can correct it. Otherwise the dialog closes while the page waits for the outcome.
   */
  private async askForCode(
    verification: Verification,
    sent: Promise<PaymentCode | undefined>,
    page: AbortSignal,
  ): Promise<void> {
    // The request for the code is already running. The wrapper only shows that the page is loading
    // until it has settled.
    const code = await this.loading.during('verify-detail-1', () => sent);
    if (!code) return;
    // `pay` is taken out because the question gets `submit` in its place. The rest, such as the
    // template and the function to send the code again, is passed on unchanged.
    const { pay, ...question } = code;
    // Each typed code gets its own promise. `pay` may call `accepted` before the checkout has
    // finished, which closes the dialog early. A promise settles only once, so the later call has
    // no effect then.
    const submit = (typed: string, otp?: string) =>
      new Promise<void>((accepted, refused) => {
        const paying = this.checkOut(verification, () => pay({ code: typed, otp }, accepted));
        // A refusal rejects with its reason, and no refusal resolves. The last argument also
        // passes on a failure of `checkOut` itself, which would otherwise leave the dialog
        // waiting.
        paying.then((refusal) => (refusal ? refused(refusal.reason) : accepted()), refused);
      });
    await this.question.ask({ ...question, submit }, page);
  }

  private async checkOut(verification: Verification, work: PayingWork): Promise<Refusal | undefined> {
    const card = verification.by === 'card' ? verification.card : undefined;
    const facturaEnableEnrollment = verification.by === 'card' ? verification.enrollMe : undefined;
    const isBarCode = verification.by === 'scratchCard';
    // `reportedOf` makes a copy of the payment for a scratch card and for some loans. The original
    // is put back here, because `payOnce.wasSent` is asked about that same object afterwards.
    const paid = {
      ...reportedOf(verification),
      payment: verification.payment,
      card,
      isBarCode,
      facturaEnableEnrollment,
    };
    const { isNextPageOpen, refusal } = await this.checkout.pay(paid, work, this.content.paid);
    // Switches the button off only if another page opens and the payment was sent. After a request
    // without an answer the button stays usable, and the next press leads back to the start
    // through `leavesSentPayment`.
    if (isNextPageOpen) this.isOver.set(this.payOnce.wasSent(verification.payment));
    return refusal;
  }

  private async showRefusal({ payment }: Verification, { reason }: Refusal): Promise<void> {
    // This reason alone switches the button off. After any other refusal the customer can try
    // again.
    if (reason === NO_CARD_KEY) this.isOver.set(true);
    // If the customer has gone elsewhere in the meantime, the check is opened again first. The
    // `await` makes sure that the notice comes after the navigation.
    if (!this.isInView()) {
      await this.navigator.backTo(this.routes.getPaymentRoute(payment.paymentFlowName, 'verification'));
    }
    this.tellFailure(reason);
  }
}

/** Whether a separate page asks for the one-time code. Only some purchases from the balance need that page. */
function needsCodePage(verification: Verification): verification is DirectVerification {
  // `=== true` makes a missing `otpRequired` count as no. Another method, such as
  // 'invoiceChargeSecurity', gives false even if `otpRequired` is set, so the page for the code
  // isn't opened for it.
  return (
    verification.by === 'line' && verification.method === 'coreBalance' && verification.option.otpRequired === true
  );
}
