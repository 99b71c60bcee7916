/*
 * Maps the paths of the detail pages to components that are imported on demand, so that their code
 * is fetched when such a page is first opened.
 */
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { componentPage } from '@shared/remote-component/remote-components.routes';

/**
 * Calls and messages share this page. The component can't tell them apart by its class, only by
 * the route or the data it is opened with.
 */
const usageDetails = () => import('./usage-details/usage-details.component').then((m) => m.UsageDetailsComponent);
/**
 * Used with and without an `:id`, so the page has to work when that parameter is absent.
 */
const premiumPage = () => import('./premium/premium.component').then((m) => m.PremiumComponent);

/** Detail pages that the widgets about usage open. Each opens below the tab of its widget. */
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
