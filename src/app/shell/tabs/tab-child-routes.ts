import type { Routes } from '@angular/router';
import { RemoteComponentRoutes } from '@shared/remote-component/remote-components.routes';
import { BillingRoutes } from '../../billing/billing.routes';
import { DashboardRoutes } from '../../dashboard/dashboard.routes';
import { HeLoginRoutes } from '../../auth/auth.routes';
import { OffersRoutes } from '../../offers/offers.routes';
import { PaymentRoutes, StoredMethodsRoutes } from '../../payments/payments.routes';

/** Pages that open inside a tab. They are the same below every tab, and each loads when it is opened. */
export const TabChildRoutes: Routes = [
  ...PaymentRoutes,
  ...StoredMethodsRoutes,
  ...HeLoginRoutes,
  ...OffersRoutes,
  ...BillingRoutes,
  ...DashboardRoutes,
  ...RemoteComponentRoutes,
];
