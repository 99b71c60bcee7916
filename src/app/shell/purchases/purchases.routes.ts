import type { Routes } from '@angular/router';
import { type PaymentStep, type SteppedFlow, paymentStepRoute, stepsOfFlow } from '@core/names/payment-steps';
import { RouteNames } from '@core/names/routes';
import { TabChildRoutes } from '../tabs/tab-child-routes';
import { tabPages } from '../tabs/tab-pages';
import { ModalPopupComponent } from './modal-popup.component';

/**
 * Payment steps that open below the purchases page. Of the steps for paying a bill, only a few are listed, because
 * bills are usually paid below the billing tab.
 */
const stepsHere: Partial<Record<SteppedFlow, readonly PaymentStep[]>> = {
  compras: stepsOfFlow.compras,
  recargas: stepsOfFlow.recargas,
  factura: stepsOfFlow.factura.filter((step) => !['choice', 'cardStep', 'summary'].includes(step)),
  autopayment: ['heLogin'],
};

export const pagesBelowPurchases: ReadonlySet<string | undefined> = new Set([
  ...Object.entries(stepsHere).flatMap(([flow, steps]) =>
    steps.map((step) => paymentStepRoute(flow as SteppedFlow, step)),
  ),
  `${paymentStepRoute('compras', 'verification')}/${RouteNames.masterDetail}`,
  RouteNames.summary,
  RouteNames.thirdParty,
  RouteNames.multiple_account_payment_details,
  RouteNames.network_quality_details,
]);

/** Routes of the purchases page, which covers the tabs on phones, and of the pages that open from it. */
export const PurchasesModalRoutes: Routes = [
  { path: '', component: ModalPopupComponent, data: { page: tabPages.movil['compras'] } },
  ...TabChildRoutes.filter(({ path }) => pagesBelowPurchases.has(path)),
];
