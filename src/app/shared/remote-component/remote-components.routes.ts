import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PaymentFlow } from '@core/names/payments';
import { paymentStepRoute } from '@core/names/payment-steps';

export const componentPage = () => import('./master-detail.component').then((m) => m.MasterDetailComponent);

/**
 * Routes of the page that shows a remote component. The page opens from a tab, or from the check of a purchase that
 * needs a one-time code.
 */
export const RemoteComponentRoutes: Routes = [
  { path: RouteNames.masterDetail, loadComponent: componentPage },
  {
    path: `${paymentStepRoute(PaymentFlow.Compras, 'verification')}/${RouteNames.masterDetail}`,
    loadComponent: componentPage,
  },
];
