import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectorRef,
  Component,
  DestroyRef,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewDidLeave, ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { failureText } from '@core/api/failure-text';
import { getFormattedValue } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import { renewsItself } from '@core/payment/payment';
import { HeaderService } from '@core/events/header.service';
import { type CardOrder, type ChosenCard, cardStepHandOver, verificationHandOver } from '@core/payment-flow/hand-overs';
import { factsOfMethod } from '@core/payment/payment-facts';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import { PurchaseOrdersService } from '@core/payment-flow/purchase-orders.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { currentUser, hasPassword } from '@core/storage/stored-keys';
import { PageVisitService } from '@core/ui/page-visit.service';
import { LayoutService } from '@core/ui/layout.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { ReadingService } from '@core/ui/reading.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { NavigateBackComponent } from '@shared/navigate-back/navigate-back.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { AutoPaymentQuestionService, canAsk } from '../auto-payment-question/auto-payment-question.service';
import { DeviceFingerprintComponent } from '../choice/device-fingerprint.component';
import { AddTokenizeBodyComponent } from '../new-card/add-tokenize-body.component';
import type { TypedCard } from '../new-card/new-card-form';
import { CardRegistrationService, type Registration } from '../stored-methods/card-registration.service';
import { StoredMethodsService } from '../password/stored-methods.service';
import { PasswordRegistrationHeComponent } from '../password/password-registration-he.component';
import { PendingOrdersService } from '../order/pending-orders.service';
import { CardStepReportsService } from './card-step-reports.service';
import {
  type CardChoice,
  cancelAction,
  chosenNewCard,
  chosenStoredCard,
  continueLabel,
  needsCode,
  newCardLabel,
} from './card-step-rules';
import { StoredCardsComponent } from './stored-cards.component';

/**
 * Step on which the user chooses the card that pays: a stored one or a new one. Money moves only in the check that
 * follows.
 */
@Component({
  selector: 'kelda-bill-pay',
  imports: [
    AddTokenizeBodyComponent,
    AlertComponent,
    DeviceFingerprintComponent,
    IonButton,
    NavigateBackComponent,
    NgTemplateOutlet,
    PasswordRegistrationHeComponent,
    PaymentStepComponent,
    StoredCardsComponent,
    TranslatePipe,
  ],
  templateUrl: './bill-pay.component.html',
})
export class BillPayComponent implements ViewWillEnter, ViewDidLeave {
  private readonly changes = inject(ChangeDetectorRef);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly pageVisit = inject(PageVisitService);
  private readonly header = inject(HeaderService);
  private readonly reading = inject(ReadingService);
  private readonly storedMethods = inject(StoredMethodsService);
  private readonly orders = inject(PurchaseOrdersService);
  private readonly page = inject(DestroyRef);
  private readonly pendingOrders = inject(PendingOrdersService);
  private readonly question = inject(AutoPaymentQuestionService);
  private readonly registrations = inject(CardRegistrationService);
  private readonly reports = inject(CardStepReportsService);
  private readonly steps = inject(PaymentStepsService);
  private readonly tokens = inject(TokensService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  /** Asks users who have never set a password to do so if the new card is to be stored. */
  protected readonly newPassword = viewChild(PasswordRegistrationHeComponent);
  private readonly newCard = viewChild(AddTokenizeBodyComponent);
  private registration?: Subscription;
  private readonly isInView = trackInView();
  private isSubmitting = false;

  protected readonly pageData = pageData(cardStepHandOver)();
  private readonly flow = this.pageData.payment.paymentFlowName;
  private readonly isEnrollment = this.flow === 'autopayment';
  protected readonly title = this.isEnrollment ? 'BILLPAY.AUTOPAY_CARDS_TITLE' : 'BILLPAY.PAY_CARDS_TITLE';
  protected readonly usesProcessor = factsOfMethod(this.pageData.method).usesProcessor === true;
  /**
   * URL of the script or image with which the payment gateway recognises the customer's device. It is needed here only
   * for the renewal of a package, because other payments have loaded it on the page for choosing the payment method.
   */
  protected readonly fingerprint =
    this.flow === 'autoPacks' ? this.pageData.order.config.params?.fingerPrint?.link : undefined;

  /**
   * Order that this page pays, and the payment for which it was created. Undefined while a new order is being created
   * to replace it, and if that has failed.
   */
  private readonly ordered = signal<CardOrder | undefined>(this.pageData);
  /** True if a new order could not be created. The user can then try again. */
  protected readonly hasOrderFailed = signal(false);
  protected readonly order = computed(() => this.ordered()?.order);
  protected readonly payment = computed(() => this.ordered()?.payment ?? this.pageData.payment);
  protected readonly description = computed(() => getFormattedValue(this.order()?.config, 'description'));
  protected readonly actions = computed(() => this.order()?.config.actions ?? {});
  protected readonly cancel = computed(() => cancelAction(this.actions()));
  protected readonly continueLabel = computed(() => continueLabel(this.actions()));
  protected readonly newCardLabel = computed(() => newCardLabel(this.actions(), this.isEnrollment));
  /** True for a session without a password. The user can set or enter one here. */
  protected readonly isPasswordlessSession = signal(this.tokens.isHEOTPUserLoggedIn());
  /** Automatic payment is offered only for bills, and only in a full session. */
  private readonly canEnroll = computed(() => this.flow === 'factura' && !this.isPasswordlessSession());
  /** True if the card has to be stored, because later payments will charge it again. */
  protected readonly keepsCard = this.isEnrollment || renewsItself(this.pageData.payment);
  protected readonly asksForPassword = computed(() => this.isPasswordlessSession() && hasPassword.get() !== true);
  protected readonly newCardForm = computed(() => {
    const form = this.order()?.newCardForm;
    if (!form) return undefined;
    const { enrollMe, rememberCard, ...fields } = form;
    return {
      ...fields,
      ...(this.canEnroll() && { enrollMe }),
      // Leave out the checkbox for storing the card if the user is asked for a new password, because the form for the
      // password lets them choose this, too.
      ...(!this.asksForPassword() && { rememberCard }),
    };
  });

  protected readonly chosen = signal<CardChoice>(undefined);
  protected readonly code = signal('');
  protected readonly storedCard = computed(() => {
    const card = this.chosen();
    return card && card !== 'addNewCard' ? card : undefined;
  });
  protected readonly canContinue = computed(() => {
    const card = this.storedCard();
    return card !== undefined && (!needsCode(card) || this.code().length >= 3);
  });
  /** Error text if the user can neither choose a card nor enter one. */
  protected readonly problem = computed(() => {
    const { cards = [], newBancardForm, newCardForm, config } = this.order() ?? {};
    const isStuck = this.usesProcessor
      ? !cards.length && !newBancardForm
      : this.chosen() === 'addNewCard' && !newCardForm;
    return isStuck ? config?.message || failureText(undefined) : undefined;
  });

  constructor() {
    effect(() => {
      const card = this.storedCard();
      if (card) untracked(() => this.reports.storedCardSelected(card));
    });
    // Tell the customer the outcome of earlier pending payments here only for the renewal of a package, which begins
    // with this step. Other payments do so on the page for choosing the payment method.
    if (this.flow === 'autoPacks') void this.pendingOrders.showOutcomes();
  }

  ionViewWillEnter(): void {
    if (this.isPasswordlessSession() && !this.tokens.isHEOTPUserLoggedIn()) void this.orderAgain();
    else this.chooseFirst();
    this.header.showPageTitle(this.title);
  }

  /**
   * Removes the chosen card and its security code, also from the document, which Angular doesn't update by itself after
   * the user has left the page.
   */
  ionViewDidLeave(): void {
    this.chosen.set(undefined);
    this.code.set('');
    this.changes.detectChanges();
  }

  protected choose(card: CardChoice): void {
    this.chosen.set(card);
    // Move the focus to the card number only after the browser has moved it to the tapped radio button.
    if (card === 'addNewCard') setTimeout(() => this.enterNewCard());
  }

  protected continueToPayBill(): void {
    const card = this.storedCard();
    if (card && this.canContinue()) void this.openCheck(chosenStoredCard(card, this.code()));
  }

  protected payWithNewCard(typed: TypedCard): void {
    const keeps = this.keepsCard || this.newPassword()?.storesMethod() === true;
    // In countries that also have the older content back end, the confirmation of a paid bill is sent to the email
    // address with which the user signed in.
    const isOwnEmail = this.canEnroll() && !countryRules[this.country].unified;
    const email = isOwnEmail ? currentUser.get() : undefined;
    void this.openCheck(chosenNewCard(typed, keeps, email), typed.enrollMe);
  }

  protected useSavedCard(): void {
    void this.storedMethods.useSavedCard(this.pageData.payment.paymentFlowName);
  }

  protected registerCard(): void {
    const order = this.order();
    if (!order) return;
    this.alert().hideAlert();
    this.chosen.set(undefined);
    this.registration?.unsubscribe();
    this.registration = this.registrations
      .register(order.newBancardForm, this.pageData.method)
      .pipe(takeUntilDestroyed(this.page))
      .subscribe((outcome) => void this.showCards(outcome));
  }

  /**
   * Moves the focus to the number field of the new card, except for keyboard users: their arrow keys select every card
   * on the way, so the focus has to stay in the list.
   */
  private enterNewCard(): void {
    if (!document.activeElement?.matches('[type=radio]:focus-visible')) this.newCard()?.focusNumber();
  }

  private chooseFirst(): void {
    this.chosen.set(this.order()?.cards[0] ?? (this.usesProcessor ? undefined : 'addNewCard'));
  }

  /** Creates a new order after the user has entered a password, because the new order lists their stored cards. */
  protected async orderAgain(): Promise<void> {
    this.alert().hideAlert();
    this.isPasswordlessSession.set(false);
    this.ordered.set(undefined);
    this.hasOrderFailed.set(false);
    try {
      const { originalPayment, method, details } = this.pageData;
      const order = () => this.orders.createCardOrder(originalPayment, method, details);
      this.ordered.set(await this.reading.during(order));
      this.chooseFirst();
    } catch (failure) {
      this.hasOrderFailed.set(true);
      this.alert().show('error', this.translate.instant(failureText(failure)));
    }
  }

  /**
   * Shows whether a card was registered, and the new list of cards. The page may be in the background: the user sees
   * both when they return to it.
   */
  private async showCards({ isAdded, message }: Registration): Promise<void> {
    const ordered = this.ordered();
    if (!ordered) return;
    const { payment, order } = ordered;
    this.alert().show(isAdded ? 'success' : 'error', message);
    try {
      const read = () => this.orders.reloadCards(payment, order);
      // Block taps while the cards load, but only if this page is open, because taps on another page must still work.
      const refreshed = await (this.isInView() ? this.reading.during(read) : read());
      // Keep the card that the user has chosen meanwhile, as long as it is still listed.
      const chosen = this.storedCard()?.tokenizedCardId?.value;
      this.ordered.set({ ...ordered, order: refreshed });
      this.chosen.set(refreshed.cards.find(({ tokenizedCardId }) => tokenizedCardId?.value === chosen));
      if (!order.cards.length) this.chooseFirst();
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure)));
    }
  }

  /**
   * Opens the check. Before that, sets the new password if the user has typed one on this page, and offers automatic
   * payment if the back end asks for it.
   */
  private async openCheck(card: ChosenCard, enrolls?: boolean): Promise<void> {
    const ordered = this.ordered();
    if (!ordered || this.isSubmitting) return;
    const { payment, order } = ordered;
    const { method } = this.pageData;
    const { popupEnrollment } = order.config;
    const page = this.pageVisit.leaveSignal;
    this.isSubmitting = true;
    try {
      const fullName = 'name' in card ? card.name : undefined;
      if ((await this.newPassword()?.register(fullName)) === false) return;
      let enrollMe = enrolls;
      if (this.canEnroll() && !enrolls && canAsk(popupEnrollment)) {
        enrollMe = await this.question.ask(popupEnrollment, page);
        if (enrollMe === undefined) return;
      }
      // Don't open the check if the user has left the page meanwhile.
      if (page.aborted) return;
      if (this.isEnrollment) this.reports.enrollmentAttempted(card);
      const verification = verificationHandOver.of({ by: 'card', payment, method, order, card, enrollMe });
      await this.reading.during(() => this.steps.open(payment.paymentFlowName, verification));
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure)));
      // Rethrow the failure, so that the error handler reloads the page if a script could not be loaded.
      throw failure;
    } finally {
      this.isSubmitting = false;
    }
  }
}
