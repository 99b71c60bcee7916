/*
 * Loads the enrolment for automatic payments and derives the title, card details and buttons from
 * the loader's latest answer. Registering or replacing a card first fetches the enrolment details
 * and then hands over to the payment flow. Removing one asks for confirmation, sends the request
 * and loads the enrolment again, and that fresh answer settles the result if the request itself
 * failed without a clear outcome. Loading and removal are both reported to tracking, with the
 * fields of the recurring payments journey.
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { getErrorSegmentObject } from '@core/analytics/failure-fields';
import { RECURRING_PAYMENTS_JOURNEY } from '@core/analytics/journeys';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { RecurringPaymentsApiService } from '@core/api/recurring-payments-api.service';
import { hadNoEffect, removalText } from '@core/api/verdict';
import { EventEmitService } from '@core/events/event-emit.service';
import { isOffered } from '@core/format/values';
import { getCardTypeImage } from '@core/format/cards';
import type { PaymentMethodCode } from '@core/names/payments';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import { type AutoPayment, type EnrollmentDetails, isEnrolled } from '@core/payment/auto-payment';
import { SetPasswordService } from '@core/session/set-password.service';
import { TokensService } from '@core/session/tokens.service';
import { hasPassword } from '@core/storage/stored-keys';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { ReadingService } from '@core/ui/reading.service';
import { noDataCard } from '@shared/error-card/no-data-card';
import { followCardLink } from '@shared/widget-host/card-link';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader, withData } from '@shared/widget-host/widget-loader';

const icon = { src: 'assets/imgs/autopay-no-data.svg', width: 24, height: 31 };
/**
 * The order of these names is the order in which the details appear.
 */
const rows = ['expirationDate', 'enrollmentId', 'customerName', 'email'] as const;

/** Shows the payment card that pays the account's bills automatically, or invites the customer to register one. */
@Component({
  selector: 'kelda-auto-payment',
  imports: [IonButton, TranslatePipe, WidgetCardComponent],
  templateUrl: './auto-payment.component.html',
  styleUrl: './auto-payment.component.scss',
})
export class AutoPaymentComponent {
  private readonly accounts = inject(AccountsService);
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(RecurringPaymentsApiService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly loading = inject(LoadingService);
  private readonly reading = inject(ReadingService);
  private readonly payments = inject(PaymentStartService);
  private readonly setPassword = inject(SetPasswordService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  protected readonly enrollment = widgetLoader({
    request: async () => {
      const answer = await this.api.getLastEnrollments();
      // Answers that say no card is registered, by the code 404 or by `noData` in `config`, may
      // lack data and pass as they are. Any other answer goes through `withData`, so `data: null`
      // ends as a failed load with a button for another try, not as an invitation to register.
      return isNoneEnrolled(answer) || answer?.config?.data?.noData ? answer : withData(answer);
    },
    noData: (answer) => this.noDataNotice(answer),
    onAnswer: (answer) => {
      // The code 404 is not reported as a loaded status, although the widget treats it as an
      // answer.
      if (isNoneEnrolled(answer)) return;
      this.report('Recurring Payments Status Loaded', {
        payment_account: this.accounts.selectedAccountNumber(),
        automatic_payment_enabled: Boolean(answer.data?.enrollmentId),
      });
    },
    onFailure: (failure) =>
      this.tracking.segmentTrack('Recurring Payments Status Failed', {
        ...getErrorSegmentObject(failure),
        ...RECURRING_PAYMENTS_JOURNEY,
      }),
  });
  private readonly config = computed(() => this.enrollment.answer()?.config);
  protected readonly data = computed(() => this.enrollment.answer()?.data);
  /**
   * Falls back to an empty object while nothing is loaded or `config` is null, so that single
   * actions can be looked up without further checks.
   */
  protected readonly actions = computed(() => this.config()?.actions ?? {});
  /**
   * Templates can reach only members of the class, so the imported function needs this field.
   */
  protected readonly isOffered = isOffered;
  protected readonly title = computed(() => (this.config()?.title?.show && this.config()?.title?.value) || '');
  protected readonly brandIcon = computed(() => getCardTypeImage(this.data()?.cardType?.value ?? ''));
  /**
   * A field that is missing, or that the back end doesn't mark to be shown, is left out without a
   * gap.
   */
  protected readonly details = computed(() =>
    rows.flatMap((name) => {
      const field = this.data()?.[name];
      return field?.show ? [field] : [];
    }),
  );

  constructor() {
    // The last function tells whether the enrolment has been loaded. The link depends on it,
    // because `actions` is empty before that and the link would seem to ask for something that
    // isn't offered. If the answer shows neither action, the link starts nothing.
    followCardLink(
      'DEEPLINK_AUTO_PAYMENT',
      ({ selectedPaymentMethodName }) => {
        const { addEnrollment, editEnrollment } = this.actions();
        if (addEnrollment?.show || editEnrollment?.show) void this.addOrEditEnrollments(selectedPaymentMethodName);
      },
      () => this.enrollment.answer() !== undefined,
    );
  }

  /**
   * Registers a payment card, or replaces the registered one. `method` is the payment method that a deep link names.
   */
  protected async addOrEditEnrollments(method?: PaymentMethodCode): Promise<void> {
    if (this.tokens.isHEOTPUserLoggedIn() && hasPassword.get() === true) {
      return this.setPassword.navigateToSignUpForSetPassword();
    }
    // The number is kept from before the wait, because the customer may switch accounts while the
    // details load. In that case the flow stops, since the details of one account must not start a
    // payment for another.
    const selectedAccountNumber = this.accounts.selectedAccountNumber();
    const enrollmentDetail = await this.reading.during(() => this.detailsOfEnrollment());
    if (!enrollmentDetail || selectedAccountNumber !== this.accounts.selectedAccountNumber()) return;
    // Details without an amount, such as those that carry only an error message, count as 0.
    const enteredAmount = enrollmentDetail.amount || 0;
    const payment = { paymentFlowName: 'autopayment', selectedAccountNumber, enteredAmount, enrollmentDetail } as const;
    await this.payments.start(payment, method);
  }

  protected async removeEnrollments(): Promise<void> {
    // Read before the dialog and the later reload, which replaces `data`. `remove` needs the old
    // id to tell whether the same enrolment is still there.
    const id = this.data()?.enrollmentId?.value ?? '';
    const isSure = await this.alerts.confirms({
      header: 'AUTOPAY.REMOVE_AUTO_PAYMENT_MEMBERSHIP',
      message: 'Podrás activarla de nuevo cuando quieras.',
      no: 'CANCELAR',
      yes: 'BORRAR',
      deletes: true,
    });
    if (!isSure) return;
    // Collected once before the request, so that the attempt and its outcome are reported for the
    // same account even if the selection changes meanwhile.
    const subject = {
      payment_account: this.accounts.selectedAccountNumber(),
      payment_method: 'credit_card',
      destination_options: null,
      payment_contract: this.accounts.selectedAccountType(),
      destination_msisdn: null,
    };
    this.report('Recurring Payment Cancel Attempted', subject);
    try {
      const text = await this.loading.during('auto-payment-2', () => this.remove(id));
      // Undefined and an empty text differ here: undefined ends without a message or a report of
      // success, while an empty text is a success that gets the default message.
      if (text === undefined) return;
      this.report('Recurring Payment Cancel Succeeded', subject);
      this.eventEmit.showAlert(text || 'Tu afiliación a pago automático ha sido eliminada', 'success');
    } catch (failure) {
      this.report('Recurring Payment Cancel Failed', subject, getErrorSegmentObject(failure));
      this.eventEmit.showAlert(this.translate.instant(failureText(failure)), 'error');
    }
  }

  /**
   * Ends the automatic payment. Returns the text to show, or undefined if the session has ended meanwhile. Rejects if
   * the card still pays.
   */
  private async remove(id: string): Promise<string | undefined> {
    let problem: unknown;
    let text = '';
    try {
      const answer = await this.api.removeEnrollment(id);
      if (!answer) return undefined;
      text = removalText(answer);
    } catch (failure) {
      // The failure is kept instead of thrown at once, so that the widget is loaded again in
      // either case and the decision can use the result.
      problem = failure;
    }
    // Load the automatic payment even if the back end has refused to end it, because the customer may have changed it
    // in another browser tab.
    const now = await this.enrollment.load();
    // If the back end hasn't answered the request to end the automatic payment, the loaded data tell whether it has
    // ended.
    if (hadNoEffect(problem) || (problem && (!now || now.data?.enrollmentId?.value === id))) throw problem;
    return text;
  }

  /**
   * Loads the data for registering a payment card. If that fails, returns the error message, which the page with the
   * payment methods shows.
   */
  private async detailsOfEnrollment(): Promise<EnrollmentDetails | undefined> {
    try {
      return await this.api.getEnrollmentDetails();
    } catch (failure) {
      // As an object, this passes the check for missing details in `addOrEditEnrollments`, so the
      // payment flow still opens and can show the message.
      return { error: true, message: this.translate.instant(failureText(failure)) };
    }
  }

  private noDataNotice(answer: AutoPayment) {
    const message = this.translate.instant('AUTOPAY.AUTO_PAYMENT_LABEL');
    const card = noDataCard(answer, { icon, message }, !isEnrolled(answer));
    // No card means that there is an enrolment to show. Neither that result nor `hide` has buttons
    // to fill in.
    if (!card || card === 'hide') return card;
    const { addEnrollment, login, convergent } = answer.config?.actions ?? {};
    const isEmpty = card.type === 'empty';
    // An empty card invites the customer to register, even if the back end describes no such
    // button: a missing `addEnrollment` counts as offered and gets the label AFILIARME. Other
    // cards show the `convergent` button, which needs an explicit `show`. The login button appears
    // just on an empty card, and only if the back end sends one.
    return {
      ...card,
      comprarBtn: isEmpty
        ? { show: isOffered(addEnrollment), name: addEnrollment?.label || 'AFILIARME', value: 'autopayment' }
        : { show: convergent?.show, name: convergent?.label, value: '' },
      ingresarBtn:
        isEmpty && login ? { show: login.show, name: login.label, type: login.type ?? undefined } : undefined,
    };
  }

  private report(event: string, fields: object, more: Properties = {}): void {
    // Later fields win: `more` replaces equal names in `fields`, and the journey's own fields
    // replace both.
    this.tracking.segmentTrack(event, { ...fields, ...more, ...RECURRING_PAYMENTS_JOURNEY });
  }
}

/** Some back ends send the code 404 instead of data if no card is registered. */
const isNoneEnrolled = (answer: AutoPayment | undefined): boolean => Number(answer?.code) === 404;
