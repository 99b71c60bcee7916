import type { Type } from '@angular/core';
import type { Routes } from '@angular/router';
import type { PaymentFlowName } from '@core/names/payments';
import { type PaymentStep, type SteppedFlow, paymentStepRoute, stepsOfFlow } from '@core/names/payment-steps';
import { RouteNames } from '@core/names/routes';
import { PageTitles, getPaymentPageTitle } from '@core/ui/page-titles';

type Page = () => Promise<Type<unknown>>;

const summary: Page = () => import('./summary/payment-summary.component').then((m) => m.PaymentSummaryComponent);

/** For a page that pays: the summary must open whatever becomes of the connection meanwhile. */
const withSummary =
  (page: Page): Page =>
  () =>
    Promise.all([page(), summary()]).then(([component]) => component);

/** The page of each step; every flow that has the step opens it. */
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

/** Flows that begin with a page of their own, and not with the choice of a method. */
const firstPages: Partial<Record<SteppedFlow, Page>> = {
  saldoTransfer: () => import('./transfer/transfer-balance.component').then((m) => m.TransferBalanceComponent),
};

/** What the customer keeps for later payments. */
export const KeptMethodsRoutes: Routes = [
  {
    path: RouteNames.addCard,
    title: PageTitles.addCard,
    loadComponent: () => import('./stored-cards/add-tokenize-card.component').then((m) => m.AddTokenizeCardComponent),
  },
  {
    path: RouteNames.choose_subcription,
    loadComponent: () =>
      import('./subscriptions/choose-payment-subscription.component').then((m) => m.ChoosePaymentSubscriptionComponent),
  },
];

/** What a page of a payment reads of its route: `inject(ActivatedRoute).snapshot.data`. */
export interface PaymentRouteData {
  flow: PaymentFlowName;
}

const flows = Object.keys(stepsOfFlow) as SteppedFlow[];

const steps: Routes = flows.flatMap((flow) =>
  stepsOfFlow[flow].flatMap((step) => {
    // Its page stands among those of the sign-in.
    if (step === 'heLogin') return [];
    const loadComponent = (step === 'choice' && firstPages[flow]) || pages[step];
    const data: PaymentRouteData = { flow };
    return [{ path: paymentStepRoute(flow, step), title: getPaymentPageTitle(flow), loadComponent, data }];
  }),
);

/** The pages of all payments, for below a tab and below the purchases page. */
export const PaymentRoutes: Routes = [
  ...steps,
  {
    path: RouteNames.multiple_account_payment_details,
    title: getPaymentPageTitle('factura'),
    loadComponent: () =>
      import('./several-bills/multiple-account-payment-details.component').then(
        (m) => m.MultipleAccountPaymentDetailsComponent,
      ),
  },
];
