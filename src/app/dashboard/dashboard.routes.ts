import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { componentPage } from '@shared/remote-component/remote-components.routes';

const usageDetails = () => import('./usage-details/usage-details.component').then((m) => m.UsageDetailsComponent);
const premiumPage = () => import('./premium/premium.component').then((m) => m.PremiumComponent);

/** What lies behind the cards; the pages open below a tab. */
export const DashboardRoutes: Routes = [
  {
    path: RouteNames.network_quality_details,
    loadComponent: () =>
      import('./network-quality/network-quality-details.component').then((m) => m.NetworkQualityDetailsComponent),
  },
  { path: RouteNames.callConsumptionDetail, loadComponent: usageDetails },
  { path: RouteNames.msgConsumptionDetail, loadComponent: usageDetails },
  {
    path: RouteNames.dataConsumptionDetail,
    loadComponent: () =>
      import('./consumption-details/consumption-details.component').then((m) => m.ConsumptionDetailsComponent),
  },
  { path: RouteNames.premium, loadComponent: premiumPage },
  { path: `${RouteNames.premium}/:id`, loadComponent: premiumPage },
  { path: `${RouteNames.premium}/:id/${RouteNames.masterDetail}`, loadComponent: componentPage },
];
