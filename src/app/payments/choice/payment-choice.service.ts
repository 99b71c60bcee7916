import { Injectable, computed, inject, linkedSignal, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { failureText } from '@core/api/failure-text';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { moneyOf } from '@core/format/money';
import { getPriceValue } from '@core/format/values';
import {
  type OfferedMethod,
  type PackagePurchase,
  type PaymentOf,
  type TopUp,
  isPurchase,
} from '@core/payment/payment';
import { oneClickMethodOf, oneClickNames } from '@core/payment/one-click-offer';
import { assertPayable, noticeOf } from '@core/payment/payment-facts';
import { newestPayment } from '@core/payment-flow/newest-payment';
import { type ChoiceFlow, PaymentStartService } from '@core/payment-flow/payment-start.service';
import { costOf } from '@core/payment-flow/price';
import type { OrderDetails } from '@core/records/orders';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { trackInView } from '@core/ui/page-entry';
import { pagePart } from '@core/ui/page-parts';
import type { LabelValueRow } from '@shared/label-value/label-value-row';
import { DetailRowsService } from '../order/detail-rows.service';
import { choiceRows } from './choice-rows';
import { ChoiceReportsService } from './choice-reports.service';
import {
  type Frequency,
  type OfferedMethods,
  frequenciesOf,
  methodsOf,
  preselectedFrequency,
} from './payment-methods-offered';
import { RecommendedOfferService } from './recommended-offer/recommended-offer.service';

type ChosenPayment = PaymentOf<ChoiceFlow>;

/** Answer to the request for the details of a payment, or the failure of that request. */
interface Answer {
  payment: ChosenPayment;
  details?: OrderDetails;
  failure?: unknown;
}

/**
 * Data for the choice of a payment method. Everything is computed from the payment, so that rows, prices and methods
 * change together when another payment starts or another line gets the purchase. The page provides this service.
 */
@Injectable()
export class PaymentChoiceService {
  private readonly api = inject(PaymentsApiService);
  private readonly country = inject(CountryService);
  private readonly payments = inject(PaymentStartService);
  private readonly recommendation = inject(RecommendedOfferService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reports = inject(ChoiceReportsService);
  private readonly rowsService = inject(DetailRowsService);
  private readonly translate = inject(TranslateService);
  private readonly money = moneyOf[this.country.countryCode];
  private readonly flow: ChoiceFlow = inject(ActivatedRoute).snapshot.data['flow'];

  private preselected?: object;
  private readonly part = pagePart(() => this.load());

  /** False while another page, such as the next step, covers the page for choosing a payment method. */
  readonly isInView = trackInView();

  readonly start = computed(() => this.payments.latest(this.flow));
  /**
   * Payment that was started, with the changes that the customer has made since, such as another receiving line. The
   * choice between buying once and renewing automatically isn't part of it.
   */
  readonly subject = linkedSignal<ChosenPayment | undefined>(() => this.start()?.payment);

  private readonly lastAnswer = signal<Answer | undefined>(undefined);
  /** Latest answer with the details of the payment. Undefined if it belongs to another payment or another line. */
  private readonly answer = computed(() => {
    const answer = this.lastAnswer();
    return answer?.payment === this.subject() ? answer : undefined;
  });
  readonly details = computed(() => this.answer()?.details);
  readonly hasFailed = computed(() => this.answer()?.failure !== undefined);
  readonly isLoading = computed(() => {
    const payment = this.subject();
    return payment !== undefined && isPurchase(payment) && !this.answer();
  });

  private readonly config = computed((): OfferedMethods | null | undefined => {
    const payment = this.subject();
    if (payment?.paymentFlowName === 'factura') return payment.config;
    return payment?.paymentFlowName === 'autopayment' ? payment.enrollmentDetail.config : this.details()?.config;
  });
  readonly frequencyQuestion = computed(() => {
    const question = this.config()?.actions?.purchaseFrecuency;
    return question?.show ? { ...question, options: frequenciesOf(this.config()) } : undefined;
  });
  readonly frequency = linkedSignal(() => preselectedFrequency(this.config()));
  readonly renews = computed(() => this.frequency() === 'recurrent');
  /**
   * Stored method that can pay at one tap. Undefined for a package that renews itself, because a payment at one tap
   * pays only once.
   */
  readonly oneClickOffer = computed(() => {
    const offer = this.config()?.oneClickPayment;
    return !this.renews() && oneClickMethodOf(offer) ? offer : undefined;
  });
  /**
   * Payment from which an order is created, whatever the method. It has the latest price, and says whether a package
   * renews itself. If an order changes the amount, the new amount applies to that order only.
   */
  readonly payment = computed((): ChosenPayment | undefined => {
    const subject = this.subject();
    if (!subject || !isPurchase(subject)) return subject;
    const payment = newestPayment(subject, this.details()?.data, this.money);
    if (payment.paymentFlowName !== 'compras') return payment;
    const purchase = withOfferOf(payment, this.details());
    return this.renews() ? { ...purchase, renews: true } : purchase;
  });
  readonly methods = computed(() => methodsOf(this.config(), this.renews()));

  /**
   * Message that tells the customer why they can't choose a payment method. For automatic payments, the back end may
   * have sent it before this page opened.
   */
  readonly problem = computed((): string | undefined => {
    const payment = this.subject();
    if (this.hasFailed()) return this.translate.instant(failureText(this.answer()?.failure));
    const notice = noticeOf(this.config()?.actions?.paymentMethods);
    if (payment?.paymentFlowName !== 'autopayment') return notice;
    const { error, message } = payment.enrollmentDetail;
    const isEmpty = !notice && !this.methods().length;
    return error || isEmpty ? message || this.translate.instant(failureText(undefined)) : notice;
  });

  /** Requests the price and the methods of a package or top-up. Bills and enrolments already contain them. */
  async load(): Promise<void> {
    const payment = this.subject();
    if (!payment) return;
    const isFromComponent = payment.paymentFlowName === 'compras' && payment.isFromWcComp;
    this.purchase.setComponentJourney(isFromComponent ? payment.journey : undefined);
    if (payment.paymentFlowName === 'compras') this.recommendation.ask(payment);
    if (isPurchase(payment)) {
      this.lastAnswer.set(undefined);
      const answer = await this.ask(payment);
      if (this.subject() !== payment) return;
      if (!answer.failure) this.part.loaded();
      // Without a connection, keep the loading placeholders: the request is repeated when the connection is back.
      else if (this.part.failed(answer.failure) === 'connection') return;
      this.lastAnswer.set(answer);
      if (!answer.details) return;
    }
    this.purchase.setOneTapMethod(oneClickMethodOf(this.config()?.oneClickPayment));
    const reported = this.payment() ?? payment;
    if (reported.paymentFlowName !== 'autopayment') this.reports.infoLoaded(reported, this.frequency());
    this.reportRenewal();
    // Don't recommend another package to a user who has already gone on to the next page.
    if (payment.paymentFlowName !== 'compras' || !this.isInView()) return;
    const taken = await this.recommendation.offer(payment);
    if (taken && this.subject() === payment) this.subject.set(taken);
  }

  /**
   * Returns the rows that describe the chosen payment. If an order has changed the amount, `paid` contains the new one.
   */
  rowsOf(paid: Pick<ChosenPayment, 'cost' | 'formerCost'> | undefined): LabelValueRow[] {
    const payment = this.payment();
    if (!payment) return [];
    const { cost, formerCost } = paid ?? payment;
    return choiceRows(this.rowsService, { ...payment, cost, formerCost }, this.details());
  }

  /**
   * Returns the payment method that a deep link has named, so that the page chooses it. Returns it only once for each
   * payment that a link starts.
   */
  takePreselected(): OfferedMethod | undefined {
    const start = this.start();
    const name = start?.selectedPaymentMethodName?.toLowerCase();
    if (!start || !name || this.preselected === start) return undefined;
    this.preselected = start;
    const isAtOneTap = this.oneClickOffer() && oneClickNames.includes(name);
    if (start.payment.paymentFlowName === 'recargas' || isAtOneTap) return undefined;
    return this.methods().find((method) => method.paymentMethodName.toLowerCase() === name);
  }

  setFrequency(frequency: Frequency): void {
    this.frequency.set(frequency);
    this.reportRenewal();
  }

  /**
   * Sets the other line that receives the purchase. If the customer typed their own number, their own line receives it
   * again.
   */
  setReceiver(typedNumber: string): void {
    const number = this.country.prependCountryCode(this.country.getCurrentPhoneNumber(typedNumber));
    const payment = this.subject();
    if (!payment || !isPurchase(payment)) return;
    const isOwn = number === this.country.getDestinationAccountNumber(payment.selectedAccountNumber);
    this.subject.set({ ...payment, thirdPartyNumber: isOwn ? undefined : number });
  }

  private async ask(payment: PackagePurchase | TopUp): Promise<Answer> {
    try {
      const details = await this.api.getOrderDetails(payment, this.start()?.selectedPaymentMethodName);
      // Without `data`, the purchase costs what the shop has shown.
      if (details) assertPayable({ ...details, data: details.data ?? costOf(payment, undefined, this.money) });
      return { payment, details };
    } catch (failure) {
      return { payment, failure };
    }
  }

  private reportRenewal(): void {
    const payment = this.payment();
    if (payment && this.renews()) this.reports.recurringSelected(payment, this.details());
  }
}

/**
 * Adds name and price to the offer if a prepaid customer changes to a plan, because the back end may send them only
 * with the details of the order.
 */
function withOfferOf(purchase: PackagePurchase, details: OrderDetails | undefined): PackagePurchase {
  const { packageInfo, journey } = purchase;
  const { offerName, amount } = details?.data ?? {};
  if (journey?.toLowerCase() !== 'pre2post' || !amount || !getPriceValue({ amount }, 'amount')) return purchase;
  const known = { name: packageInfo.name ?? offerName?.value, price: packageInfo.price ?? amount };
  return { ...purchase, packageInfo: { ...packageInfo, ...known } };
}
