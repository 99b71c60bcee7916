/*
 * Maps widget names to dynamic imports, so a component's code is requested only when its `load`
 * runs, while its height is known beforehand.
 */
import type { WidgetTable } from '@shared/widget-host/widgets';

export const paymentsWidgets: WidgetTable = {
  ManageCardComponent: {
    load: () => import('./stored-cards/manage-card.component').then((m) => m.ManageCardComponent),
    height: 240,
  },
  ManagePaymentSubscriptionComponent: {
    load: () =>
      import('./subscriptions/manage-payment-subscription.component').then((m) => m.ManagePaymentSubscriptionComponent),
    height: 240,
  },
};
