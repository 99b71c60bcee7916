import { Component, computed, effect, inject, linkedSignal, signal } from '@angular/core';
import { Router } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { failureText } from '@core/api/failure-text';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { isRefusal, refusalIn } from '@core/api/verdict';
import type { CardLink } from '@core/events/data-events.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { moneyOf, moneyText, readAmount, sumIn, typedAmount } from '@core/format/money';
import { keepAmountsTogether } from '@core/format/line-breaks';
import { getFormattedValue, getLabel } from '@core/format/values';
import { countryRules } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { BackendAction } from '@core/records/backend';
import type { CurrentBill } from '@core/records/billing';
import { SETTINGS } from '@core/settings';
import { WebComponentDetailsService } from '@core/tabs/web-component-details.service';
import { ReadingService } from '@core/ui/reading.service';
import { ReadAmountComponent } from '@shared/forms/read-amount.component';
import { TypedAsDirective } from '@shared/forms/typed-as.directive';
import { ApiErrorCardComponent } from '@shared/error-card/api-error-card.component';
import { followCardLink } from '@shared/widget-host/card-link';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { BillFilesService } from '../bill-files.service';
import { BillReportsService, type FileEvent } from '../bill-reports.service';
import { InCardAlertComponent } from '../in-card-alert/in-card-alert.component';
import { noDataNotice } from '../no-data';
import { rowsOf } from './current-bill';
import {
  type BillPart,
  type PaymentLink,
  amountError,
  amountToPay,
  limitsOf,
  optionFor,
  paymentLinkOf,
} from './payment-choice';

/** Milliseconds to wait before a deep link starts the payment, so that the user sees the bill first. */
const LINK_PAUSE = 2000;

/** Shows the current bill: its amount, its files, and the choice to pay it in full or in part. */
@Component({
  selector: 'kelda-billing-card',
  imports: [
    ApiErrorCardComponent,
    InCardAlertComponent,
    IonButton,
    ReadAmountComponent,
    TranslatePipe,
    TypedAsDirective,
    WidgetCardComponent,
  ],
  templateUrl: './billing-card.component.html',
  styleUrl: './billing-card.component.scss',
})
export class BillingCardComponent {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(ConsumptionApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly money = moneyOf[this.country];
  private readonly eventEmit = inject(EventEmitService);
  private readonly files = inject(BillFilesService);
  private readonly reading = inject(ReadingService);
  private readonly orders = inject(PaymentsApiService);
  private readonly payments = inject(PaymentStartService);
  private readonly reports = inject(BillReportsService);
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);
  private readonly webComponents = inject(WebComponentDetailsService);

  /**
   * Number of the account that was selected when the widget was created. Selecting another account doesn't change it.
   */
  private readonly account = this.accounts.selectedAccountNumber();

  protected readonly loader = widgetLoader({
    request: () => this.getCurrentBillDetails(),
    noData: (answer) => (noDataNotice(answer)?.type === 'hide' ? 'hide' : undefined),
    onAnswer: (answer) => this.report(answer),
  });

  private readonly answer = computed(() => (this.loader.hasFailed() ? undefined : this.loader.answer()));
  protected readonly errorCard = computed(() => noDataNotice(this.answer()));
  protected readonly bill = computed(() => (this.errorCard() ? undefined : this.answer()));
  protected readonly alert = computed(() => {
    const alert = this.bill()?.data?.alert;
    return alert?.show && alert.class ? alert : undefined;
  });
  protected readonly heading = computed(() => getLabel(this.bill()?.config?.title, 'Tu factura'));
  protected readonly debt = computed(() => sumIn(this.bill()?.data?.dueAmount, this.money));
  protected readonly billAmount = computed(
    () => this.debt()?.text ?? getFormattedValue(this.bill()?.data, 'dueAmount'),
  );
  protected readonly rows = computed(() => rowsOf(this.bill()));
  protected readonly actions = computed(() => this.bill()?.config?.actions);
  protected readonly webComponent = computed(() => {
    const action = this.actions()?.showDetailWebComponent;
    return this.webComponents.isShowDetailWebComponent(action) ? action : undefined;
  });

  // The customer can choose between the whole bill (`total`) and a part of it (`partial`), if the back end offers both.
  protected readonly total = computed(() => optionFor(this.bill(), 'total'));
  protected readonly partial = computed(() => optionFor(this.bill(), 'partial'));
  protected readonly totalLabel = computed(() => {
    const amount = countryRules[this.country].namesBillTotal ? this.billAmount() : '';
    return keepAmountsTogether([this.total()?.label || 'Pagar el total', amount].filter(Boolean).join(' '));
  });
  protected readonly partialLabel = computed(() => keepAmountsTogether(this.partial()?.label || 'Pagar una parte'));
  /**
   * The customer's choice to pay the whole bill ("total") or a part of it ("partial"). The whole bill is selected
   * first, unless only a part can be paid. A choice that the bill still offers stays when the bill loads anew.
   */
  protected readonly part = linkedSignal<CurrentBill | undefined, BillPart>({
    source: this.bill,
    computation: (bill, previous) =>
      ([previous?.value ?? 'total', 'total', 'partial'] as const).find((part) => optionFor(bill, part)) ?? 'total',
  });
  protected readonly partialAmount = signal('');
  protected readonly isTyped = computed(() => this.part() === 'partial' && this.partial()?.isEditable !== false);
  protected readonly asAmount = (text: string) => typedAmount(text, this.money);
  protected readonly readPart = computed(() => readAmount(this.partialAmount(), this.money));
  /** Smallest and largest amount that can be typed, written as money. */
  protected readonly limits = computed(() =>
    limitsOf(this.partial(), this.money)?.map((limit) => moneyText(limit, this.money, this.debt()?.currency)),
  );
  /** Error of the typed amount. Undefined while the field is empty. */
  protected readonly error = computed(() => {
    const error = this.isTyped() ? amountError(this.partialAmount(), this.money, this.partial()) : undefined;
    return error === 'missing' ? undefined : error;
  });
  protected readonly amount = computed(() => {
    const bill = this.bill();
    return bill && amountToPay(bill, this.part(), this.partialAmount(), this.money);
  });

  private readonly isStarting = signal(false);
  protected readonly canPay = computed(
    () => this.actions()?.payment?.show === true && this.amount() !== undefined && !this.isStarting(),
  );

  private readonly link = signal<(PaymentLink & { page: string }) | undefined>(undefined);

  constructor() {
    followCardLink('DEEPLINK_BILL_PAYMENT', (asked) => this.processDeeplinkEvent(asked));

    effect((onCleanup) => {
      const link = this.link();
      if (!link || this.loader.isLoading()) return;
      const timer = setTimeout(() => void this.continueWithBillPay(link), LINK_PAUSE);
      onCleanup(() => clearTimeout(timer));
    });
  }

  protected getPaymentTypes(part: BillPart): void {
    const bill = this.bill();
    if (!bill) return;
    this.part.set(part);
    this.reports.partSelected(part, bill);
  }

  protected async pay(method?: PaymentMethodCode): Promise<void> {
    const bill = this.bill();
    const cost = this.amount();
    if (!bill || !cost || !this.canPay() || !this.isOfSelectedAccount()) return;
    this.link.set(undefined);
    const page = this.router.url;
    const part = this.part();
    const payment = {
      paymentFlowName: 'factura',
      selectedAccountNumber: this.account,
      enteredAmount: cost.amount,
      cost,
      isPartialPayment: part === 'partial',
      segmentInvoiceAmount: this.debt()?.amount ?? 0,
    } as const;
    this.isStarting.set(true);
    this.eventEmit.hideAlert();
    this.reports.paymentClicked(part, cost.amount, bill);
    try {
      const details = await this.reading.during(() => this.orders.getBillDetails(payment));
      // Don't open the payment if the user has left the page or selected another account in the meantime.
      if (!details || this.router.url !== page || !this.isOfSelectedAccount()) return;
      await this.payments.start({ ...payment, purchaseOrderDetail: details.data, config: details.config }, method);
      this.partialAmount.set('');
    } catch (failure) {
      const text = failureText(failure, 'Te recomendamos intentes realizar el pago más tarde.');
      this.eventEmit.showAlert(this.translate.instant(text), 'error');
      // The bill on this card is outdated if the customer has paid it elsewhere.
      if (isRefusal(failure)) void this.loader.load();
    } finally {
      this.isStarting.set(false);
    }
  }

  protected async onClickOpenFile(type: 'pdf' | 'xml', url: string | null | undefined): Promise<void> {
    const bill = this.bill();
    if (!bill) return;
    this.eventEmit.hideAlert();
    const report = (event: FileEvent) => this.reports.billEvent(event, bill);
    const notice = await this.files.openFile({ type, url }, bill.data, report);
    if (notice) this.eventEmit.showAlert(notice.message, notice.type);
  }

  protected openDetail(action: BackendAction): void {
    void this.webComponents.showDetailWebComponentBtnClick(action);
  }

  private async getCurrentBillDetails(): Promise<CurrentBill | undefined> {
    const type = this.accounts.selectedAccountType() ?? 'home';
    const answer = await this.api.getDebtConsultationInvoice(type, this.accounts.getSubscriberId(this.account));
    if (!answer || noDataNotice(answer)) return answer;
    // Check for a refusal, because the back end also sends failures with the status 200.
    if (answer.data && !refusalIn(answer)) return answer;
    this.reports.billFailed(answer);
    throw Object.assign(new Error('No bill'), { error: answer.error });
  }

  private report(answer: CurrentBill): void {
    const noData = noDataNotice(answer);
    if (noData) this.reports.noData(noData);
    else this.reports.billEvent('Billing Loaded', answer);
  }

  private processDeeplinkEvent(state: CardLink['state']): void {
    this.link.set({ ...paymentLinkOf(state), page: this.router.url });
    // Load the bill again, because the one on the screen may be hours old.
    if (!this.loader.isLoading()) void this.loader.load();
  }

  /**
   * Selects the part of the bill and the amount that the deep link names. Then starts the payment, if the button to pay
   * would be enabled.
   */
  private async continueWithBillPay({ part, amount, method, page }: PaymentLink & { page: string }): Promise<void> {
    this.link.set(undefined);
    const isOffered = part === 'total' ? this.total() || !this.partial() : this.partial();
    if (this.router.url !== page || !isOffered) return;
    this.getPaymentTypes(part);
    if (this.isTyped()) this.partialAmount.set(amount);
    if (this.canPay()) await this.pay(method);
  }

  private isOfSelectedAccount(): boolean {
    return this.accounts.selectedAccountNumber() === this.account;
  }
}
