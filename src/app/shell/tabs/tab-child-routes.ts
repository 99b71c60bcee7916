import type { Routes } from '@angular/router';
import { RemoteComponentRoutes } from '@shared/remote-component/remote-components.routes';
import { BillingRoutes } from '../../billing/billing.routes';
import { DashboardRoutes } from '../../dashboard/dashboard.routes';
import { HeLoginRoutes } from '../../auth/auth.routes';
import { OffersRoutes } from '../../offers/offers.routes';
import { PaymentRoutes, StoredMethodsRoutes } from '../../payments/payments.routes';

/** Pages that open below a tab. Every tab has the same ones. The code of each page loads when it is opened. */
export const TabChildRoutes: Routes = [
  ...PaymentRoutes,
  ...StoredMethodsRoutes,
  ...HeLoginRoutes,
  ...OffersRoutes,
  ...BillingRoutes,
  ...DashboardRoutes,
  ...RemoteComponentRoutes,
];
