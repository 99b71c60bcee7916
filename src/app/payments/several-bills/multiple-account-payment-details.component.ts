/*
 * Lets the customer choose among the open bills handed over by the previous page, and starts one
 * payment for the chosen ones. The bills are converted once, at construction, and the `chosen`
 * signal holds the selection from which the total, the button state and the analytics events
 * follow. `pay` fetches the details for the selection from the back end and passes them on with
 * the payment. If a payment was made since the page was created, the next entry goes back to the
 * start and doesn't show the list again.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import type { ViewDidEnter, ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslateService } from '@ngx-translate/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { SEVERAL_BILLS_JOURNEY } from '@core/analytics/journeys';
import type { Properties } from '@core/analytics/track-records';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { PaymentsApiService } from '@core/api/payments-api.service';
import { HeaderService } from '@core/events/header.service';
import { getLabel } from '@core/format/values';
import { openBillsHandOver } from '@core/payment-flow/hand-overs';
import { PaymentRoutesService } from '@core/payment-flow/payment-routes.service';
import { PaymentStartService } from '@core/payment-flow/payment-start.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import { type BillToPay, billsToPay, inPesos, paidTogether, reportOf, totalOf } from './bills-to-pay';

/**
 * Page on which the customer selects bills of several accounts and pays them together. Its texts come from the back
 * end.
 */
@Component({
  selector: 'kelda-multiple-account-payment-details',
  imports: [AlertComponent, IonButton, PaymentStepComponent],
  templateUrl: './multiple-account-payment-details.component.html',
  styleUrl: './multiple-account-payment-details.component.scss',
})
export class MultipleAccountPaymentDetailsComponent implements ViewWillEnter, ViewDidEnter {
  private readonly accounts = inject(AccountsService);
  private readonly api = inject(PaymentsApiService);
  private readonly header = inject(HeaderService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly payments = inject(PaymentStartService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly routes = inject(PaymentRoutesService);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  private readonly alert = viewChild.required(AlertComponent);
  /**
   * `pay` asks this after its request, because the customer may have left the page in the
   * meantime.
   */
  private readonly isInView = trackInView();

  private readonly details = pageData(openBillsHandOver)();
  /**
   * Time of the user's last payment before this page opened. After a newer payment, the listed bills may already be
   * paid.
   */
  private readonly paidBefore = this.purchase.paidAt();
  protected readonly config = this.details.config;
  protected readonly title = getLabel(this.config?.title, 'Pagar varias facturas');
  protected readonly previousRoute = `/${this.tabs.getTabRoute(0)}`;

  /**
   * Converted only once, because `chosen` holds these same objects and `toggle` finds a bill by
   * identity. A new conversion would make selected bills look unselected.
   */
  private readonly home = billsToPay(this.details, 'home');
  private readonly mobile = billsToPay(this.details, 'mobile');
  protected readonly groups = [
    { title: this.config?.homeTitle, icon: 'assets/imgs/fijio-icon.svg', bills: this.home },
    { title: this.config?.mobileTitle, icon: 'assets/imgs/movil-icon.svg', bills: this.mobile },
  ].filter(({ bills }) => bills.length);

  /** The selected bills, in the order in which the customer selected them. */
  protected readonly chosen = signal<readonly BillToPay[]>([]);
  private readonly totalAmount = computed(() => totalOf(this.chosen()));
  protected readonly total = computed(() => inPesos(this.totalAmount()));
  /**
   * True from the press on the pay button until the attempt has ended. It blocks a second press,
   * which would otherwise send the request again.
   */
  private readonly isStarting = signal(false);
  protected readonly canPay = computed(() => this.chosen().length > 0 && !this.isStarting());

  ionViewWillEnter(): void {
    if (this.purchase.paidAt() !== this.paidBefore) {
      // Replaces the history entry, so that the back button doesn't return to the outdated list.
      void this.navigator.backTo(this.routes.getStartRoute(), undefined, { replaceUrl: true });
      return;
    }
    // Each entry selects all listed bills again, so deselections from an earlier visit are lost.
    // Mobile bills come first, and this order carries over into the request and the events.
    this.chosen.set([...this.mobile, ...this.home]);
    this.header.showPageTitle(this.title, this.previousRoute);
  }

  ionViewDidEnter(): void {
    if (this.isInView()) this.report('Displayed', reportOf(this.chosen()));
  }

  protected toggle(bill: BillToPay): void {
    // Determined before the update, because the event below needs to know which way the bill was
    // switched.
    const isTicked = !this.chosen().includes(bill);
    // A bill that is selected again goes to the end: from M0, M1, pressing M0 twice gives M1, M0.
    // A new array is made each time, so that the signal notices the change.
    this.chosen.update((bills) => (isTicked ? [...bills, bill] : bills.filter((other) => other !== bill)));
    const { kind, reportedId } = bill;
    // Uses the same names as `reportOf`, but with a single value in place of a list.
    const id = kind === 'home' ? { selected_contract_id: reportedId } : { selected_msisdn: reportedId };
    this.report(isTicked ? 'Selected' : 'Unselected', { selected_business_category: kind, ...id });
  }

  protected async pay(): Promise<void> {
    if (!this.canPay()) return;
    // The list is taken once. Amount, invoices and event then describe the same bills, even if the
    // customer changes the selection while the request runs.
    const bills = this.chosen();
    const amount = totalOf(bills);
    const payment = {
      paymentFlowName: 'factura',
      selectedAccountNumber: this.accounts.selectedAccountNumber(),
      enteredAmount: amount,
      segmentInvoiceAmount: amount,
      isPartialPayment: false,
      invoices: paidTogether(bills),
    } as const;
    this.isStarting.set(true);
    this.alert().hideAlert();
    this.report('Clicked', reportOf(bills));
    try {
      const details = await this.reading.during(() => this.api.getSeveralBillsDetails(payment));
      // Stops without a message if there are no details or the page was left. The `finally` block
      // still runs and makes the button usable again.
      if (!details || !this.isInView()) return;
      // The back end's details are added to the payment, but the entered amount remains the sum of
      // the bills chosen here.
      await this.payments.start({ ...payment, purchaseOrderDetail: details.data, config: details.config });
    } catch (failure) {
      this.alert().show('error', this.translate.instant(failureText(failure)));
    } finally {
      // Runs after success as well, so the button works if the customer comes back to this page
      // without having paid.
      this.isStarting.set(false);
    }
  }

  private report(what: 'Displayed' | 'Selected' | 'Unselected' | 'Clicked', fields: Properties): void {
    // The journey is spread last, so its values win over fields of the same name.
    this.tracking.segmentTrack(`Multiple Payments ${what}`, { ...fields, ...SEVERAL_BILLS_JOURNEY });
  }
}
