/*
 * Shows the form for the payer's data, sends it, and then either opens the next step or asks for a
 * one-time code. Orders without a form go straight to the code once the page has been entered.
 * Both paths run inside one wrapper that shows failures in the page's alert. The current order is
 * kept in a signal, because another code brings another order, and later submissions and the
 * cancel report have to use that one.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { ViewDidEnter, ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { take } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import { isAppError } from '@core/api/verdict';
import { BrowserService } from '@core/browser/browser.service';
import { EventsService } from '@core/events/events.service';
import { HeaderService } from '@core/events/header.service';
import { type BankStep, bankFormHandOver } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { PageService } from '@core/ui/page.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { AutoCompleteComponent } from '@shared/auto-complete/auto-complete.component';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { NavigateBackComponent } from '@shared/navigate-back/navigate-back.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { CodeQuestionService, sentCode } from '@shared/verify-code/code-question.service';
import { CardTermsService } from '../new-card/card-terms.service';
import { CheckoutService } from '../order/checkout.service';
import { labelOf } from '../order/shown-actions';
import { TermsComponent } from '../terms/terms.component';
import { bankFormOf, messageOf, payerOf, shownFields } from './bank-form';
import { BankPaymentService } from './bank-payment.service';

/**
 * Step with the form for the payer's data, which a bank or wallet requires before the payment. For DaviPlata, this step
 * also asks for the one-time code that confirms the payment.
 */
@Component({
  selector: 'kelda-savings-account',
  imports: [
    AlertComponent,
    AutoCompleteComponent,
    FormFieldComponent,
    IonButton,
    NavigateBackComponent,
    PaymentStepComponent,
    TermsComponent,
    TranslatePipe,
  ],
  providers: [CheckoutService],
  templateUrl: './savings-account.component.html',
  styleUrl: './savings-account.component.scss',
})
export class SavingsAccountComponent implements ViewWillEnter, ViewDidEnter {
  private readonly browser = inject(BrowserService);
  private readonly checkout = inject(CheckoutService);
  private readonly events = inject(EventsService);
  private readonly header = inject(HeaderService);
  private readonly loading = inject(LoadingService);
  private readonly page = inject(PageService);
  private readonly payments = inject(BankPaymentService);
  private readonly question = inject(CodeQuestionService);
  private readonly steps = inject(PaymentStepsService);
  private readonly terms = inject(CardTermsService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  /**
   * Requests can outlast the visit to this page, so this is checked after waiting and before
   * anything is opened or navigated.
   */
  private readonly isInView = trackInView();
  /**
   * True from a submission until all of its work has ended, including the question for the code.
   */
  private isSending = false;

  /**
   * Field initializers run from top to bottom, so this has to stay above the fields that read it.
   */
  protected readonly pageData = pageData(bankFormHandOver)();
  /**
   * Order that this page pays, and the payment for which it was created. A new order replaces it when the customer
   * requests another one-time code.
   */
  protected readonly step = signal<BankStep>(this.pageData);
  protected readonly method = this.pageData.option.paymentMethodName;
  private readonly facts = factsOfMethod(this.method);
  protected readonly texts = this.facts.form;
  protected readonly config = this.pageData.order.config ?? {};
  protected readonly submitLabel = labelOf(this.config.actions ?? {}, ['submit']);
  protected readonly hasForm = this.config.forms?.showForm === true;

  /**
   * The form, the visible fields and the payer's data are all derived from this one description,
   * so that they agree on values and rules.
   */
  private readonly description = this.config.forms?.asyncForm;
  protected readonly savingsAccountForm = bankFormOf(this.description);
  protected readonly fields = shownFields(this.description, this.savingsAccountForm);
  private readonly change = toSignal(this.savingsAccountForm.events);
  protected readonly isValid = computed(() => {
    // The form's validity is not a signal. Reading the latest form event here makes the computed
    // value run again after each change, and without it the first result would stay.
    this.change();
    return this.savingsAccountForm.valid;
  });
  protected readonly messageOf = messageOf;

  constructor() {
    // At most one cancellation is reported for this page. The step is read when the event arrives,
    // so a renewed order is reported instead of the first one.
    this.events
      .on('CANCEL_CLICKED')
      .pipe(take(1), takeUntilDestroyed())
      .subscribe(() => this.payments.reportCancelled(this.step()));
  }

  ionViewWillEnter(): void {
    this.header.showPageTitle(this.texts?.title ?? '');
  }

  ionViewDidEnter(): void {
    // Without a form there is nothing to submit, so the question for the code opens by itself.
    if (!this.hasForm) void this.telling(() => this.askForCode(this.step()));
  }

  protected async continueWithSavingsAccount(): Promise<void> {
    const step = this.step();
    // A second tap while the first submission is still running would send the payer's data twice.
    if (!this.savingsAccountForm.valid || this.isSending) return;
    this.isSending = true;
    const sending = this.telling(async () => {
      const payer = payerOf(this.savingsAccountForm, this.description);
      const next = await this.loading.during('savings-account-1', () => this.payments.sendPayer(step, payer));
      // Without an answer, or after the user has left the page, no further step opens.
      if (!next || !this.isInView()) return;
      // The returned promise keeps the question inside the wrapper, so its failures reach the
      // alert and the form stays locked until it ends.
      if (this.facts.place === 'code') return this.askForCode(step);
      await this.steps.open(step.payment.paymentFlowName, next.handOver);
    });
    // The lock is released after a failure too, so that the user can correct the data and send it
    // again.
    await sending.finally(() => (this.isSending = false));
  }

  protected checkTermsConditions(): void {
    const { externalUrl } = this.config.termsAndConditions ?? {};
    // Methods with their own terms open the link that came with the order, and the others show the
    // app's text.
    if (this.texts?.hasOwnTerms) this.openOutside(externalUrl);
    else void this.terms.openText();
  }

  protected openOutside(address: string | null | undefined): void {
    void this.browser.openBrowser(address, '', '_system');
  }

  /**
   * Asks for the one-time code from the bank, and pays the order with it. If the user requests another code, a new
   * order replaces this one and the question is repeated.
   */
  private async askForCode(step: BankStep): Promise<void> {
    // Each round reads the form again. If no form is shown, this holds the values that the back
    // end sent.
    const payer = payerOf(this.savingsAccountForm, this.description);
    const { payment, option, details } = step;
    const paid = { payment, method: option.paymentMethodName, data: details?.data };
    const answer = await this.question.askText({
      template: codeOf(step),
      orderAgain: () => this.payments.orderAgain(step, payer),
      send: async (code) => {
        const { refusal } = await this.checkout.pay(paid, () => this.payments.pay(step, code));
        // The checkout returns a refusal as a result. Throwing its reason makes sending the code
        // fail, where a normal return would count as success.
        if (refusal) throw refusal.reason;
      },
    });
    // An answer with a text means that the code was sent without a refusal, so nothing is left to
    // do here. An answer without one carries a renewed order.
    if (!this.isInView() || answer?.text !== undefined) return;
    // No answer at all means that the question was left, so the page goes back too.
    if (!answer) return this.page.navigateBack();
    // Set before the question is repeated, so that cancelling or submitting from now on refers to
    // the new order.
    this.step.set(answer.renewed);
    return this.askForCode(answer.renewed);
  }

  private async telling(work: () => Promise<void>): Promise<void> {
    // The message of an earlier attempt is removed first. The alert is a required view child, so
    // this may run only once the view exists.
    this.alert().hideAlert();
    try {
      await work();
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure)));
      // Rethrow errors of the app itself, so that the error handler reloads the page if a script could not be loaded.
      if (isAppError(failure)) throw failure;
    }
  }
}

/**
 * Returns the question for the one-time code that confirms the payment. The code is always required, whatever the order
 * says, because nothing is paid without it.
 */
function codeOf({ order: { config } }: BankStep) {
  const { otpForm } = config?.forms ?? {};
  // `required` comes after the spread so that it wins: `{ required: false, minLength: 6 }` becomes
  // `{ required: true, minLength: 6 }`.
  const validations = { ...otpForm?.validations, required: true };
  // The code's form replaces all forms of the order in this copy, while the rest of the
  // configuration is kept and the order itself stays unchanged.
  return sentCode({ ...config, forms: { otpForm: { ...otpForm, show: true, validations } } });
}
