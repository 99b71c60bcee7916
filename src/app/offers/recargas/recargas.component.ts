/*
 * Loads the top-up amounts for the receiving line, lets the customer pick or type one, and starts
 * the payment. The number comes from `ReceivingLine`, which the component provides itself, so that
 * `TopUpReports` sees the same line. The back end's answer feeds computed signals for the labels,
 * options and limits, and the customer's choice lives in two signals that are cleared when the
 * line or the answer changes. Changing the number on another page comes back through a callback,
 * which alters the line and thereby loads new amounts.
 */
import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { moneyOf, readAmount, sumIn, typedAmount } from '@core/format/money';
import { keepAmountsTogether } from '@core/format/line-breaks';
import { listOf } from '@core/format/values';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { withQuery } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { EventsService } from '@core/events/events.service';
import { countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import { otherNumberHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import type { RechargeAmounts } from '@core/records/offers';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { ReadAmountComponent } from '@shared/forms/read-amount.component';
import { TypedAsDirective } from '@shared/forms/typed-as.directive';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { DoubleRechargeComponent } from './double-recharge.component';
import { EasyRechargeComponent } from './easy-recharge.component';
import { canBePaid, isWithinLimits } from './other-amount';
import { ReceivingLine } from './receiving-line';
import { TopUpReports } from './top-up-reports.service';

/** Value of the radio button for an amount that the customer types. */
const OTHER = '0';

/**
 * Labels of the number that receives the top-up and of the button that changes it. Used until the back end sends its
 * own.
 */
const withoutAnswer = { msisdn: { show: true, label: 'Número' }, change: { show: true, label: 'Cambiar' } };

/** Tops up the customer's own line, or another line whose number they enter. */
@Component({
  selector: 'kelda-recargas',
  imports: [
    DoubleRechargeComponent,
    EasyRechargeComponent,
    IonButton,
    ReadAmountComponent,
    TranslatePipe,
    TypedAsDirective,
    WidgetCardComponent,
  ],
  providers: [ReceivingLine, TopUpReports],
  templateUrl: './recargas.component.html',
  styleUrl: './recargas.component.scss',
})
export class RecargasComponent {
  private readonly api = inject(KeldaApiService);
  private readonly events = inject(EventsService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly payments = inject(PaymentStartService);
  private readonly reports = inject(TopUpReports);
  private readonly routes = inject(PaymentRoutesService);
  private readonly money = moneyOf[inject(SETTINGS).countryCode];
  protected readonly line = inject(ReceivingLine);

  /**
   * Line whose amounts were requested last. Each request sets a new object, so that the offer of a double top-up is
   * requested again even for the same line.
   */
  protected readonly requestedLine = signal<{ readonly number: string } | undefined>(undefined);
  protected readonly amounts = widgetLoader({
    request: () => this.getRechargeAmounts(),
    failureText: () => 'RECARGAS.GENERIC_ERROR',
    // Hide the banner: it may still say that the number of another line was accepted, which is misleading after a
    // failure.
    onFailure: () => this.events.publish('hide_alert_component'),
  });
  private readonly config = computed(() => this.amounts.answer()?.config);
  /**
   * Empty if the title is hidden, missing or not loaded yet.
   */
  protected readonly title = computed(() => (this.config()?.title?.show && this.config()?.title?.value) || '');
  protected readonly actions = computed(() => this.config()?.actions);
  protected readonly detail = computed(() => this.config()?.form?.rechargeDetail);
  /**
   * Number that receives the top-up, with the button to change it. Shown even if there are no amounts, because they may
   * be missing for this number only.
   */
  protected readonly receiver = computed(() => {
    if (!this.amounts.answer()) return withoutAnswer;
    return { msisdn: this.detail()?.msisdn, change: this.actions()?.changeMsisdn };
  });
  /**
   * Leaves out options that are hidden, can't be read as a sum, or aren't above zero. Values
   * become text, such as '5' for 5, to match what `rechargeModel` holds; an option of zero would
   * also clash with `OTHER`.
   */
  protected readonly options = computed(() =>
    listOf(this.detail()?.rechargeAmounts?.options).flatMap((option) => {
      const sum = option.show ? sumIn(option, this.money) : undefined;
      return sum && sum.value > 0 ? [{ value: String(sum.amount), text: sum.text }] : [];
    }),
  );
  /**
   * Turns null into undefined, because the default of `isWithinLimits` replaces only undefined,
   * and taking limits out of null would throw.
   */
  protected readonly rules = computed(() => this.detail()?.otherAmount?.validations ?? undefined);
  protected readonly limits = computed(() => keepAmountsTogether(this.detail()?.otherAmount?.description ?? ''));

  /** Line and amounts that the card shows. When either changes, the customer's choice of an amount is cleared. */
  private readonly offered = computed(() => [this.line.number(), this.amounts.answer()]);
  /**
   * `offered` builds a new array whenever the line or the answer changes, so even an answer with
   * equal contents resets both signals. Between such changes they keep what the customer sets.
   */
  protected readonly rechargeModel = linkedSignal({ source: this.offered, computation: () => '' });
  protected readonly otherAmount = linkedSignal({ source: this.offered, computation: () => '' });
  /**
   * Missing or unreadable decimals count as 0, so only whole amounts can be typed then.
   */
  private readonly decimals = computed(() => Number(this.rules()?.decimals) || 0);
  /**
   * An arrow function keeps `this` when it is passed on as a value.
   */
  protected readonly asAmount = (text: string) => typedAmount(text, this.money, this.decimals());
  protected readonly isOther = computed(() => this.rechargeModel() === OTHER);
  protected readonly amount = computed(() =>
    this.isOther() ? readAmount(this.otherAmount(), this.money, this.decimals()) : this.rechargeModel(),
  );
  /**
   * An empty field isn't reported as an error, but text without a readable amount is. This is
   * weaker than `canContinue`: with a minimum of 0.1, an amount of 0.50 is within the limits, yet
   * can't be paid because it is less than one whole unit.
   */
  protected readonly isOutOfLimits = computed(
    () => this.otherAmount() !== '' && !(this.amount() && isWithinLimits(this.amount(), this.money, this.rules())),
  );
  /**
   * Options from the back end aren't checked against the limits, which apply to typed amounts
   * only. With nothing chosen, the amount is '' and counts as 0.
   */
  protected readonly canContinue = computed(() =>
    this.isOther() ? canBePaid(this.amount(), this.money, this.rules()) : Number(this.amount()) > 0,
  );

  /**
   * Evaluated once, when the widget is created.
   */
  protected readonly hasEasyRecharge =
    countryRules[inject(SETTINGS).countryCode].features.includes('scratchCards') &&
    inject(AccountsService).enablePrepaid();

  constructor() {
    inject(PurchaseStateService).setComponentJourney();
    // Loads the amounts again when the line differs from the one requested last. Before the first
    // request nothing happens here, so a line restored from storage doesn't cause a second load.
    effect(() => {
      const number = this.line.number();
      // Read without tracking, or each request would run this effect again by setting
      // `requestedLine`.
      const asked = untracked(this.requestedLine);
      if (asked && asked.number !== number) untracked(() => void this.amounts.load());
    });

    this.events
      .on('reset_form')
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.reset());
    // An event without a payload is ignored.
    this.events
      .on('reload_recarga')
      .pipe(takeUntilDestroyed())
      .subscribe((payload) => payload && void this.amounts.load());
    this.reports.cardShown();
  }

  /**
   * Choosing to type an amount starts with an empty field, even if something was typed there
   * before.
   */
  protected choose(value: string): void {
    this.rechargeModel.set(value);
    if (this.isOther()) this.otherAmount.set('');
  }

  protected async moveTopayment(): Promise<void> {
    // The form can be submitted before an allowed amount is chosen, so check again here.
    if (!this.canContinue()) return;
    this.events.publish('hide_alert_component');
    // Read once, so that the report and the payment carry the same amount.
    const enteredAmount = this.amount();
    this.reports.amountChosen(enteredAmount);
    const payment = {
      paymentFlowName: 'recargas',
      selectedAccountNumber: this.line.payer,
      thirdPartyNumber: this.line.other(),
      enteredAmount,
    } as const;
    await this.reading.during(() => this.payments.start(payment));
  }

  protected async thirdPartyRecharge(): Promise<void> {
    this.events.publish('hide_alert_component');
    const handOver = otherNumberHandOver.of({
      selectedPaymentFlowName: 'recargas',
      previousRoute: this.routes.getStartRoute(),
      // Runs later, when the page for the number accepts it. Choosing the line is enough to
      // refresh the card, because the effect in the constructor then loads its amounts.
      onAccepted: (number, message) => {
        this.line.choose(number);
        if (message) this.events.publish('show_alert_component', { type: 'success', message });
      },
    });
    await this.navigator.forward(this.routes.getRoutesPathFromCompras(RouteNames.thirdParty), handOver);
  }

  private async getRechargeAmounts(): Promise<RechargeAmounts | undefined> {
    // Wait for the stored line before reading the number. Otherwise the first request would ask
    // for the customer's own line, and a second would have to follow.
    await this.line.restored;
    const targetMsisdn = this.line.number();
    // Set before the request goes out, so that the effect compares later changes with the line
    // that is being loaded.
    this.requestedLine.set({ number: targetMsisdn });
    const query = { targetMsisdn, _format: 'json' };
    const url = this.api.appServer + withQuery('/api/v2.0/mobile/upselling/rechargeamounts', query);
    return this.api.getData(url, { errorEvent: 'recarga', endpointLabel: url });
  }

  /**
   * Clears the amount explicitly, because nothing else does so if the customer's own line was
   * already the receiver: neither the number nor the answer changes then.
   */
  private reset(): void {
    this.line.chooseOwn();
    this.rechargeModel.set('');
    this.otherAmount.set('');
  }
}
