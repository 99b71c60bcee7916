import { Component, computed, inject, linkedSignal, signal, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import type { ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { EMPTY, switchMap } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import { originalRecord } from '@core/api/field-types';
import { isAppError } from '@core/api/verdict';
import { BrowserService } from '@core/browser/browser.service';
import { HeaderService } from '@core/events/header.service';
import { listOf } from '@core/format/values';
import { type PayingAccountStep, accountStepHandOver } from '@core/payment-flow/hand-overs';
import { orderIdOf } from '@core/payment-flow/open-order';
import { factsOfMethod } from '@core/payment/payment-facts';
import type { AsyncOrderAnswer, SubscribedAccount } from '@core/records/orders';
import { TokensService } from '@core/session/tokens.service';
import { PageVisitService } from '@core/ui/page-visit.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { pageData } from '@core/ui/page-entry';
import { AlertComponent } from '@shared/alert/alert.component';
import { emailMessage } from '@shared/forms/configured-field';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { NavigateBackComponent } from '@shared/navigate-back/navigate-back.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { MethodOptionComponent } from '../stored-methods/method-option.component';
import { type AccountPayment, AccountPaymentService } from '../order/account-payment.service';
import { AsyncOrdersService } from '../order/async-orders.service';
import { CheckoutService } from '../order/checkout.service';
import { OrderPoller } from '../order/order-poller.service';
import { PayOnceService } from '../order/pay-once.service';
import { labelOf } from '../order/shown-actions';
import { StoredMethodsService } from '../password/stored-methods.service';
import { PasswordRegistrationHeComponent } from '../password/password-registration-he.component';
import { TermsComponent } from '../terms/terms.component';
import { type TypedAccount, accountFormOf, typedAccountOf } from './account-form';
import { AccountStepReportsService } from './account-step-reports.service';
import { AccountSubscriptionService } from './account-subscription.service';

/**
 * Step on which the user chooses or enters an account at a bank or wallet. The account then pays an order, or is stored
 * so that it can pay later bills.
 */
@Component({
  selector: 'kelda-choose-nequi-payment',
  imports: [
    AlertComponent,
    FormFieldComponent,
    IonButton,
    MethodOptionComponent,
    NavigateBackComponent,
    PasswordRegistrationHeComponent,
    PaymentStepComponent,
    TermsComponent,
    TranslatePipe,
  ],
  providers: [AccountPaymentService, CheckoutService, OrderPoller],
  templateUrl: './choose-nequi-payment.component.html',
  styleUrl: './choose-nequi-payment.component.scss',
})
export class ChooseNequiPaymentComponent implements ViewWillEnter {
  private readonly accountPayments = inject(AccountPaymentService);
  private readonly browser = inject(BrowserService);
  private readonly checkout = inject(CheckoutService);
  private readonly pageVisit = inject(PageVisitService);
  private readonly header = inject(HeaderService);
  private readonly storedMethods = inject(StoredMethodsService);
  private readonly loading = inject(LoadingService);
  private readonly payOnce = inject(PayOnceService);
  private readonly orders = inject(AsyncOrdersService);
  private readonly reports = inject(AccountStepReportsService);
  private readonly subscriptions = inject(AccountSubscriptionService);
  private readonly tokens = inject(TokensService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  /** In a session without a password, asks for a new password if the new paying account is to be stored. */
  protected readonly newPassword = viewChild(PasswordRegistrationHeComponent);
  private isSubmitting = false;

  protected readonly pageData = pageData(accountStepHandOver)();
  private readonly facts = factsOfMethod(this.pageData.method);
  protected readonly title = this.facts.accountTitles?.[this.pageData.payment ? 0 : 1];
  protected readonly icon = `/assets/bill-pay-icons/${this.pageData.method}.png`;
  /**
   * Answer of the back end that contains the texts and the form of this page. For a payment, it also contains the
   * order.
   */
  private readonly answer = signal<AsyncOrderAnswer>(this.pageData.nequiForm);
  /** Payment that this page makes, with the amount of its order. Undefined if the page only stores an account. */
  protected readonly payment = signal(this.pageData.payment);
  protected readonly config = computed(() => this.answer().config ?? {});
  protected readonly submitLabel = computed(() => labelOf({ submit: this.config().actions?.['submit'] }, ['submit']));
  /**
   * True in a session without a password. The user sees their stored accounts only after they have set or entered their
   * password for Kelda.
   */
  private readonly isPasswordlessSession = signal(this.tokens.isHEOTPUserLoggedIn());
  protected readonly login = computed(() => {
    const isOffered = this.isPasswordlessSession() && this.pageData.payment && this.facts.keepsAccounts;
    return isOffered ? this.config().actions?.['login']?.label : undefined;
  });

  protected readonly accounts = computed(() =>
    this.pageData.payment ? listOf(this.config().accounts?.previousAccounts) : [],
  );
  protected readonly heading = computed(() =>
    // Yappy in Panama has one heading, whether an account is chosen or its number is entered.
    this.accounts().length || !this.facts.keepsAccounts ? 'NEQUI_PAYMENT.CARD_TITLE' : 'NEQUI_PAYMENT.ADD_NUMBER',
  );
  protected readonly chosen = linkedSignal<SubscribedAccount | undefined>(() => this.accounts()[0]);
  private readonly newAccountForm = computed(() => accountFormOf(this.answer(), this.pageData));
  protected readonly canAddAccount = computed(() => this.newAccountForm() !== undefined);
  /** True if there is a stored account to choose, or a form for a new one. */
  protected readonly canPay = computed(() => this.accounts().length > 0 || this.canAddAccount());
  /**
   * Form for a new paying account, undefined while a stored one is chosen. Each choice of a new account starts with an
   * empty form.
   */
  protected readonly form = computed(() => (this.chosen() ? undefined : accountFormOf(this.answer(), this.pageData)));
  private readonly change = toSignal(
    toObservable(this.form).pipe(switchMap((form) => (form ? form.group.events : EMPTY))),
  );
  protected readonly signUpForm = computed(() => {
    const { signUpForm } = this.config().forms ?? {};
    const isWanted = this.isPasswordlessSession() && this.pageData.payment && this.form() && signUpForm?.showForm;
    return isWanted ? signUpForm : undefined;
  });
  /**
   * Back end's description of the form for a new Bancolombia account. Only this form has a checkbox for storing the
   * account, and a note on security.
   */
  protected readonly asyncForm = computed(() =>
    this.facts.hasAccountForm && this.form() ? this.config().forms?.asyncForm : undefined,
  );
  protected readonly storesAccount = linkedSignal(
    () => !this.accounts().length || String(this.asyncForm()?.rememberSubscription?.defaultValue) === 'true',
  );

  protected readonly messageOf = emailMessage;
  protected readonly canSubmit = computed(() => {
    this.change();
    if (this.payOnce.isPaying()) return false;
    return (
      this.chosen() !== undefined || (this.form()?.group.valid === true && this.newPassword()?.isValid() !== false)
    );
  });

  constructor() {
    this.reports.track('Payment Subscription Form Loaded');
  }

  ionViewWillEnter(): void {
    const { pageData: step, title } = this;
    if (!title) return;
    this.header.showPageTitle(title);
    if (step.payment && this.isPasswordlessSession() && !this.tokens.isHEOTPUserLoggedIn()) void this.orderAgain(step);
  }

  protected choose(account: SubscribedAccount | undefined): void {
    this.chosen.set(account);
    const name = account?.maskedAccountId?.value;
    if (account) this.reports.account('Payment Account Selected', this.pageData.method, name ?? '');
  }

  protected useSavedCard(): void {
    if (this.pageData.payment) void this.storedMethods.useSavedCard(this.pageData.payment.paymentFlowName);
  }

  protected checkTermsConditions(): void {
    const { externalUrl, label } = this.config().termsAndConditions ?? {};
    if (externalUrl) void this.browser.openBrowser(externalUrl, label ?? '', '_system');
    else void this.browser.openTermsandConditions();
  }

  protected async showVerifySection(): Promise<void> {
    const step = this.pageData;
    if (this.isSubmitting || !this.canSubmit()) return;
    this.isSubmitting = true;
    this.alert().hideAlert();
    const form = this.form();
    const typed = form && typedAccountOf(form);
    this.reports.track('Payment Subscription Form Submitted', { msisdn: typed?.numberSubscription ?? '' });
    try {
      if (step.payment) await this.pay({ ...step, payment: this.payment() ?? step.payment }, typed);
      else if (typed) await this.subscriptions.add(step, typed);
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure)));
      // Rethrow errors of the app itself, so that the error handler reloads the page if a script could not be loaded.
      if (isAppError(failure)) throw failure;
    } finally {
      this.isSubmitting = false;
    }
  }

  private async pay(step: PayingAccountStep, typed: TypedAccount | undefined): Promise<void> {
    const { payment, method } = step;
    const account = this.accountOf(step, typed);
    const name =
      (this.facts.hasAccountForm && typed ? payment.selectedAccountNumber : account.numberSubscription) ?? '';
    if (typed?.numberSubscription || typed?.documentNumber) this.reports.account('Payment Account Added', method, name);
    this.reports.account('Payment Info Submitted', method, name);

    const page = this.pageVisit.leaveSignal;
    if ((await this.newPassword()?.register(typed?.nameSubscription)) === false) return;
    // Don't pay if the user left this page while their new password for Kelda was being set.
    if (page.aborted) return;
    const paid = { payment, method, isAsyncNequiNative: this.facts.confirmedHere };
    const { refusal } = await this.checkout.pay(paid, () => this.accountPayments.confirm(account));
    if (refusal) this.alert().show('error', refusal.text);
  }

  private accountOf({ payment, option, method }: PayingAccountStep, typed: TypedAccount | undefined): AccountPayment {
    const { maskedAccountId, tokenId: token } = this.chosen() ?? {};
    const tokenId = originalRecord(token)?.value ?? undefined;
    const { amount, ...subject } = this.orders.subjectOf(payment, option);
    const offerId = this.answer().data?.offerId?.value ?? subject.offerId;
    const { documentType, documentNumber, email } = typed ?? {};
    const rememberSubscription = this.storesAccount() && this.newPassword()?.storesMethod() !== false;
    const bancolombiaBody = {
      ...(typed ? { documentType, documentNumber, email, rememberSubscription } : { tokenId }),
      ...(amount === undefined ? { offerId } : { amount }),
    };
    return {
      payment,
      method,
      orderId: orderIdOf(this.answer()),
      use: typed ? 'new' : 'stored',
      numberSubscription: originalRecord(maskedAccountId)?.value ?? typed?.numberSubscription,
      tokenId,
      offerId,
      ...(this.facts.hasAccountForm && { bancolombiaBody }),
    };
  }

  /**
   * Creates a new order after the user has entered their password for Kelda, because only orders of a full session list
   * the stored accounts.
   */
  private async orderAgain({ originalPayment, option }: PayingAccountStep): Promise<void> {
    this.isPasswordlessSession.set(false);
    try {
      const ordered = await this.loading.during('choose-nequi-1', () => this.orders.create(originalPayment, option));
      if (!ordered) return;
      this.answer.set(ordered.order);
      this.payment.set(ordered.payment);
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure)));
    }
  }
}
