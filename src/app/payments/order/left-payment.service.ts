import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BalanceComponents, BillingComponents, ComponentName, ConsumptionComponents } from '@core/names/components';
import { type Outcome, paymentFlows } from '@core/purchases/payment-facts';
import type { Payment } from '@core/purchases/payment';
import { WidgetRegistryService } from '@core/session/widget-registry.service';
import { AlertsService } from '@core/ui/alerts.service';
import { RefreshTabsComponentsService } from '../summary/refresh-tabs-components.service';

/** Milliseconds in which two sentences can be read. */
const READING_TIME = 8000;

/** For a payment whose end has no summary: its page was left, or the session ended, before it was there. */
@Injectable({ providedIn: 'root' })
export class LeftPaymentService {
  private readonly alerts = inject(AlertsService);
  private readonly registry = inject(WidgetRegistryService);
  private readonly translate = inject(TranslateService);
  private readonly widgets = inject(RefreshTabsComponentsService);

  /** Says briefly what is known, and has the tabs show what may have changed, so that nobody pays again. */
  tell({ paymentFlowName }: Pick<Payment, 'paymentFlowName'>, outcome: Outcome): void {
    const { success, failed, warning } = paymentFlows[paymentFlowName].texts;
    const text = { success, failed: failed[0], warning: warning[1] }[outcome];
    this.widgets.refreshByComponentName('update_billing_card', BillingComponents);
    // Those that answered the refresh of an earlier purchase would sit this one out.
    this.registry.resetUpdateCallArray();
    this.widgets.refreshByComponentName('update_cards_data', [
      ComponentName.ActiveSubscriptionComp,
      ...ConsumptionComponents,
      ...BalanceComponents,
    ]);
    void this.alerts.showToast(this.translate.instant(text), READING_TIME);
  }
}
