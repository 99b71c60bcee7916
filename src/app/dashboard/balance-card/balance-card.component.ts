import { Component, computed, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { EMPTY } from 'rxjs';
import type { AccountKindFlags } from '@core/accounts/account-rules';
import { AccountsService } from '@core/accounts/accounts.service';
import { fieldsOf } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { ConsumptionApiService } from '@core/api/consumption-api.service';
import { getLabel, listOf } from '@core/format/values';
import type { CountryCode } from '@core/names/countries';
import { PaymentRoutesService } from '@core/purchases/payment-routes.service';
import type { LendingBalance } from '@core/records/consumption';
import { SETTINGS } from '@core/settings';
import { AlertsService } from '@core/ui/alerts.service';
import { WidgetCardComponent } from '@shared/widget-host/widget-card.component';
import { widgetLoader } from '@shared/widget-host/widget-loader';
import { shown } from '../shown';

const FAILED = 'No podemos obtener su información de crédito en este momento, vuelva a intentarlo más tarde.';
const hybridCountries: readonly CountryCode[] = ['PA', 'PY', 'BO'];

/** What a line owes for balance loans, and how much it may still borrow. */
@Component({
  selector: 'kelda-balance-card',
  imports: [IonButton, WidgetCardComponent],
  templateUrl: './balance-card.component.html',
  styleUrl: './balance-card.component.scss',
})
export class BalanceCardComponent {
  private readonly alerts = inject(AlertsService);
  private readonly api = inject(ConsumptionApiService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly paymentRoutes = inject(PaymentRoutesService);
  private readonly tracking = inject(TrackingService);

  protected readonly canBorrow = canBorrow(inject(AccountsService).accountKindFlags(), this.country);
  protected readonly loans = widgetLoader({
    request: () => (this.canBorrow ? this.api.getUnaraDebtLoan() : EMPTY),
    noData: ({ data }) => (data?.totalDebt?.show || data?.creditAvailable?.show ? undefined : 'hide'),
    failureText: () => FAILED,
    onAnswer: (answer) => this.trackLoans(answer),
  });

  private readonly actions = computed(() => this.loans.answer()?.config?.actions?.actions);
  protected readonly heading = computed(() => getLabel(this.loans.answer()?.config?.title, 'Préstamos'));
  protected readonly tooltip = computed(() => shown(this.actions()?.info, 'label'));
  protected readonly debt = computed(() => this.loans.answer()?.data?.totalDebt);
  protected readonly credit = computed(() => this.loans.answer()?.data?.creditAvailable);
  protected readonly repayment = computed(() => {
    const isOwing = Number(listOf(this.debt()?.value)[0]?.amount) > 0;
    return isOwing ? shown(this.actions()?.purchase, 'label') : '';
  });

  protected showInfoMsg(): void {
    void this.alerts.presentCustomAlert(this.tooltip(), '', [{ text: 'CERRAR', role: 'cancel' }]);
  }

  protected repay(): void {
    void this.paymentRoutes.navigateToComprar(this.country === 'CO' ? 'recargas' : 'recharges');
  }

  private trackLoans({ data }: LendingBalance): void {
    const fields = {
      credit_available: shown(data?.creditAvailable, 'formattedValue'),
      debt_amount: shown(data?.totalDebt, 'formattedValue'),
    };
    this.tracking.segmentTrack('Loan Balance Loaded', fieldsOf(fields));
  }
}

/** Prepaid lines, and hybrid ones in some countries. */
export function canBorrow({ isPrepaid, isHybrid }: AccountKindFlags, country: CountryCode): boolean {
  return isPrepaid ? country !== 'NI' : isHybrid && hybridCountries.includes(country);
}
