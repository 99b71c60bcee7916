import { type Type, inject } from '@angular/core';
import type { CanActivateFn, Routes } from '@angular/router';
import type { PaymentFlowName } from '@core/names/payments';
import { type PaymentStep, type SteppedFlow, paymentStepRoute, stepsOfFlow } from '@core/names/payment-steps';
import { RouteNames } from '@core/names/routes';
import {
  accountStepHandOver,
  bankFormHandOver,
  cardStepHandOver,
  choiceHandOver,
  loansHandOver,
  openBillsHandOver,
  progressHandOver,
  qrHandOver,
  verificationHandOver,
} from '@core/payment-flow/hand-overs';
import type { StepHandOver } from '@core/payment-flow/payment-steps.service';
import { opensWith } from '@core/ui/page-entry';
import { PageTitles, getPaymentPageTitle } from '@core/ui/page-titles';
import { invoiceDataHandOver } from './invoice-data/invoice-data';
import { PayOnceService } from './order/pay-once.service';
import { summaryHandOver } from './order/summary-hand-over';
import { subscriptionChoiceHandOver } from './subscriptions/hand-overs';

type Page = () => Promise<Type<unknown>>;

const summary: Page = () => import('./summary/payment-summary.component').then((m) => m.PaymentSummaryComponent);

/**
 * Loads a page on which the user pays, and with it the summary: the summary then opens even if the connection is lost.
 */
const withSummary =
  (page: Page): Page =>
  () =>
    Promise.all([page(), summary()]).then(([component]) => component);

/** Page of each payment step. A step has the same page in all payment flows. */
const pages: Record<Exclude<PaymentStep, 'heLogin'>, Page> = {
  loans: () => import('./loans/loan-package.component').then((m) => m.LoanPackageComponent),
  choice: withSummary(() =>
    import('./choice/choose-payment-method.component').then((m) => m.ChoosePaymentMethodComponent),
  ),
  cardStep: () => import('./card-step/bill-pay.component').then((m) => m.BillPayComponent),
  verification: withSummary(() =>
    import('./verification/verify-detail.component').then((m) => m.VerifyDetailComponent),
  ),
  bankForm: withSummary(() => import('./bank-form/savings-account.component').then((m) => m.SavingsAccountComponent)),
  progress: withSummary(() =>
    import('./progress/transaction-progress.component').then((m) => m.TransactionProgressComponent),
  ),
  accountStep: withSummary(() =>
    import('./account-step/choose-nequi-payment.component').then((m) => m.ChooseNequiPaymentComponent),
  ),
  qr: withSummary(() => import('./qr/qr-payment.component').then((m) => m.QrPaymentComponent)),
  invoiceData: () => import('./invoice-data/invoice-details.component').then((m) => m.InvoiceDetailsComponent),
  summary,
};

/** Data from the previous page that the page of each payment step needs to open. */
const handOvers: { [Step in keyof typeof pages]: StepHandOver<Step, { payment?: object }> } = {
  loans: loansHandOver,
  choice: choiceHandOver,
  cardStep: cardStepHandOver,
  verification: verificationHandOver,
  bankForm: bankFormHandOver,
  progress: progressHandOver,
  accountStep: accountStepHandOver,
  qr: qrHandOver,
  invoiceData: invoiceDataHandOver,
  summary: summaryHandOver,
};

/**
 * Whether the payment was already sent. If so, its steps can't be opened again: the user returns to the page where the
 * payment began, which shows whether it was paid. False while the payment is being sent, so that the page with the pay
 * button stays open.
 */
function wasSent({ payment }: { payment?: object }): boolean {
  const once = inject(PayOnceService);
  return payment !== undefined && !once.isPaying() && once.wasSent(payment);
}
const guardOf = (step: keyof typeof pages): CanActivateFn =>
  opensWith(handOvers[step], step === 'progress' || step === 'summary' ? {} : { unless: wasSent });

/** First pages of the payment flows that don't begin with the choice of a payment method. */
const firstPages: Partial<Record<SteppedFlow, Page>> = {
  saldoTransfer: () => import('./transfer/transfer-balance.component').then((m) => m.TransferBalanceComponent),
};

/** Routes of the pages on which customers store cards and accounts for later payments. */
export const StoredMethodsRoutes: Routes = [
  {
    path: RouteNames.addCard,
    title: PageTitles.addCard,
    loadComponent: () => import('./stored-cards/add-tokenize-card.component').then((m) => m.AddTokenizeCardComponent),
  },
  {
    path: RouteNames.choose_subcription,
    canActivate: [opensWith(subscriptionChoiceHandOver)],
    loadComponent: () =>
      import('./subscriptions/choose-payment-subscription.component').then((m) => m.ChoosePaymentSubscriptionComponent),
  },
];

/** Data of each payment route. Pages read it from `inject(ActivatedRoute).snapshot.data`. */
export interface PaymentRouteData {
  flow: PaymentFlowName;
}

const flows = Object.keys(stepsOfFlow) as SteppedFlow[];

const steps: Routes = flows.flatMap((flow) =>
  stepsOfFlow[flow].flatMap((step) => {
    // Skip the step in which the user signs in, because its route belongs to the sign-in.
    if (step === 'heLogin') return [];
    const data: PaymentRouteData = { flow };
    const route = { path: paymentStepRoute(flow, step), title: getPaymentPageTitle(flow), data };
    const firstPage = step === 'choice' && firstPages[flow];
    if (firstPage) return [{ ...route, loadComponent: firstPage }];
    return [{ ...route, canActivate: [guardOf(step)], loadComponent: pages[step] }];
  }),
);

/** Routes of all payment pages. They are available below each tab and below the purchases page. */
export const PaymentRoutes: Routes = [
  ...steps,
  {
    path: RouteNames.multiple_account_payment_details,
    title: getPaymentPageTitle('factura'),
    canActivate: [opensWith(openBillsHandOver)],
    loadComponent: () =>
      import('./several-bills/multiple-account-payment-details.component').then(
        (m) => m.MultipleAccountPaymentDetailsComponent,
      ),
  },
];
