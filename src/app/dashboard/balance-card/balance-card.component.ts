/*
 * Loads the loan balance of a line, and leads on to repaying a debt or requesting a loan. `loans`
 * holds the answer, and the heading, amounts and button labels are computed from it, so they
 * change together when it arrives. Repaying opens the country's section for top-ups. A loan
 * request first fetches the loans on offer, and then hands them to the payment flow "compras".
 */
import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { failureText } from '@core/api/failure-text';
import { UnusableAnswer } from '@core/api/verdict';
import { OffersApiService } from '@core/api/offers-api.service';
import { EventEmitService } from '@core/events/event-emit.service';
import { getLabel, listOf } from '@core/format/values';
import type { PlanKind } from '@core/names/accounts';
import { type CountryCode, countryRules } from '@core/names/countries';
import { loansHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStepsService } from '@core/payment-flow/payment-steps.service';
import type { LendingBalance } from '@core/records/consumption';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { LoadingService } from '@core/ui/loading.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { fieldText, screenText } from '../field-texts';

/**
 * Shown for a failed balance request, whatever the cause. A failed loan request gets its text from
 * `failureText` instead.
 */
const FAILED = 'No podemos obtener su información de crédito en este momento, vuelva a intentarlo más tarde.';

/** Shows how much the line owes for balance loans, and how much it may still borrow. */
@Component({
  selector: 'kelda-balance-card',
  imports: [IonButton, WidgetCardComponent],
  templateUrl: './balance-card.component.html',
  styleUrl: './balance-card.component.scss',
})
export class BalanceCardComponent {
  private readonly accounts = inject(AccountsService);
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(ConsumptionApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly eventEmit = inject(EventEmitService);
  private readonly offers = inject(OffersApiService);
  private readonly overlay = inject(LoadingService);
  private readonly paymentRoutes = inject(PaymentRoutesService);
  private readonly steps = inject(PaymentStepsService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly tracking = inject(TrackingService);

  private readonly translate = inject(TranslateService);

  /**
   * Read once when the component is created, so a later change of the plan doesn't reach this
   * instance. It has to stay below `accounts` and `country`, because fields are initialised in
   * order.
   */
  protected readonly canBorrow = canBorrow(this.accounts.planKind(), this.country);
  /**
   * If the plan may not borrow, `request` returns undefined and the API isn't called. One visible
   * amount is enough to keep the card: a debt with `show: true` and a credit of null still shows
   * it, and only if both are missing or hidden does `noData` return "hide".
   */
  protected readonly loans = widgetLoader({
    request: () => (this.canBorrow ? this.api.getUnaraDebtLoan() : undefined),
    noData: ({ data }) => (data?.totalDebt?.show || data?.creditAvailable?.show ? undefined : 'hide'),
    failureText: () => FAILED,
    onAnswer: (answer) => this.trackLoans(answer),
  });

  /**
   * The answer nests the buttons two levels deep, as `config.actions.actions`.
   */
  private readonly actions = computed(() => this.loans.answer()?.config?.actions?.actions);
  protected readonly heading = computed(() => getLabel(this.loans.answer()?.config?.title, 'Préstamos'));
  protected readonly tooltip = computed(() => screenText(this.actions()?.info, 'label'));
  protected readonly debt = computed(() => this.loans.answer()?.data?.totalDebt);
  protected readonly credit = computed(() => this.loans.answer()?.data?.creditAvailable);
  protected readonly repayment = computed(() => {
    // Only the first entry of the value counts, and its amount may be a number or a numeric text.
    // A missing amount becomes NaN, which isn't above 0. So an amount of 2 gives the button its
    // label, while 0 or no amount gives an empty one.
    const isOwing = Number(listOf(this.debt()?.value)[0]?.amount) > 0;
    return isOwing ? screenText(this.actions()?.purchase, 'label') : '';
  });

  /** Label of the button that requests a loan. Empty in countries where the app offers none. */
  protected readonly request = computed(() =>
    countryRules[this.country].features.includes('loanRequests')
      ? screenText(this.actions()?.availableLoans, 'label')
      : '',
  );

  protected showInfoMsg(): void {
    void this.alerts.presentCustomAlert(this.tooltip(), '', [{ text: 'CERRAR', role: 'cancel' }]);
  }

  /**
   * The section comes from the country's rules, so this code needs no case for each country.
   */
  protected repay(): void {
    void this.paymentRoutes.navigateToComprar(countryRules[this.country].sections.topUps);
  }

  /**
   * Fetches the loans, checks them, stores the flow and then opens its first step. Each step is
   * awaited inside the `try`, so a failure in opening the flow ends in the same alert as a failed
   * request.
   */
  protected async requestLoan(): Promise<void> {
    const method = 'Loan_Balance';
    try {
      const loans = await this.overlay.during('balance-card-1', () => this.offers.getAvailableLoans(method));
      // Without a result the method ends silently, and no alert appears.
      if (!loans) return;
      // An answer without products is no failed request, but is thrown as an error so that the
      // user gets a message instead of an empty list.
      if (!listOf(loans.data?.products).length) throw new UnusableAnswer('Nothing to borrow');
      const selectedAccountNumber = this.accounts.selectedAccountNumber();
      const payment = { paymentFlowName: 'compras', selectedAccountNumber, packageInfo: {} } as const;
      // Set before the step opens, so that the shared purchase state already names the flow by
      // then.
      this.purchase.setPaymentFlow('compras');
      await this.steps.open('compras', loansHandOver.of({ payment, method, loans }));
    } catch (failure) {
      this.eventEmit.showAlert(this.translate.instant(failureText(failure)), 'error');
    }
  }

  /**
   * Runs for the loader's answer and sends the formatted texts, such as "$5", not the plain
   * amounts.
   */
  private trackLoans({ data }: LendingBalance): void {
    const fields = {
      credit_available: fieldText(data?.creditAvailable, 'formattedValue'),
      debt_amount: fieldText(data?.totalDebt, 'formattedValue'),
    };
    this.tracking.segmentTrack('Loan Balance Loaded', fields);
  }
}

/**
 * The country's list `lendsTo` alone decides. For a kind that isn't in it, the card makes no
 * request.
 */
export function canBorrow(kind: PlanKind | '', country: CountryCode): boolean {
  return countryRules[country].lendsTo.some((borrower) => borrower === kind);
}
