import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { PageTitlePrefix, PageTitles } from '@core/ui/page-titles';

/** What lies behind the cards; the pages open below a tab. */
export const BillingRoutes: Routes = [
  {
    path: RouteNames.invoiceHistory,
    title: PageTitlePrefix + PageTitles.invoiceHistory,
    loadComponent: () => import('./invoice-history/invoice-history.component').then((m) => m.InvoiceHistoryComponent),
  },
  {
    path: RouteNames.autopackDetail,
    title: PageTitles.autopackDetail,
    loadComponent: () => import('./renewals/autopack-detail.component').then((m) => m.AutopackDetailComponent),
  },
];
