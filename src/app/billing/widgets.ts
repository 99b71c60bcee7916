/*
 * Maps the names of the billing widgets to functions that load their components, along with the
 * heights for them. The dynamic imports keep each component out of the initial bundle until its
 * `load` is called, so a static import of one of them here would undo that.
 */
import type { WidgetTable } from '@shared/widget-host/widgets';

/**
 * Each `load` resolves to the class itself, not to its module.
 */
export const billingWidgets: WidgetTable = {
  AutoPaymentComponent: {
    load: () => import('./auto-payment/auto-payment.component').then((m) => m.AutoPaymentComponent),
    height: 220,
  },
  AccountStatementComponent: {
    load: () => import('./account-statement/account-statement.component').then((m) => m.AccountStatementComponent),
    height: 260,
  },
  ActiveSubscriptionComponent: {
    load: () =>
      import('./active-subscription/active-subscription.component').then((m) => m.ActiveSubscriptionComponent),
    height: 200,
  },
  AutopacksComponent: {
    load: () => import('./renewals/autopacks.component').then((m) => m.AutopacksComponent),
    height: 200,
  },
  BillingCardComponent: {
    load: () => import('./billing-card/billing-card.component').then((m) => m.BillingCardComponent),
    height: 420,
    settledHeight: 267,
  },
  MultipleAccountPaymentComponent: {
    load: () =>
      import('./multiple-account-payment/multiple-account-payment.component').then(
        (m) => m.MultipleAccountPaymentComponent,
      ),
    height: 180,
  },
};
