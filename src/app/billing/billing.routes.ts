/*
 * Maps the paths of two billing pages to components that load on demand. The package page also has
 * a guard, built from its hand-over, that runs before the page opens.
 */
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { opensWith } from '@core/ui/page-entry';
import { PageTitlePrefix, PageTitles } from '@core/ui/page-titles';
import { renewedPackageHandOver } from './renewals/hand-over';

/** Detail pages that the billing widgets open. Each opens below the tab of its widget. */
export const BillingRoutes: Routes = [
  {
    path: RouteNames.invoiceHistory,
    title: PageTitlePrefix + PageTitles.invoiceHistory,
    // The import is inside a function, so the page's code is fetched only when the route is
    // opened.
    loadComponent: () => import('./invoice-history/invoice-history.component').then((m) => m.InvoiceHistoryComponent),
  },
  {
    path: RouteNames.autopackDetail,
    title: PageTitles.autopackDetail,
    canActivate: [opensWith(renewedPackageHandOver)],
    loadComponent: () => import('./renewals/autopack-detail.component').then((m) => m.AutopackDetailComponent),
  },
];
