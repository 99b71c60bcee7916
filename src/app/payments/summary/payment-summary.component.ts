import { Component, ElementRef, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { ViewDidEnter, ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { takeUntil, timer } from 'rxjs';
import { HeaderService } from '@core/events/header.service';
import { isOneClickMethod } from '@core/payment/one-click-offer';
import { renewsItself } from '@core/payment/payment';
import { factsOfMethod } from '@core/payment/payment-facts';
import { MenuService } from '@core/session/menu.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { SessionState } from '@core/state/session-state';
import {
  currentUser,
  lastSelectedPaymentMethod,
  norvoMoneyPayerAccount,
  paymentTypeForDeeplink,
} from '@core/storage/stored-keys';
import { BackButtonService } from '@core/ui/back-button.service';
import { LayoutService } from '@core/ui/layout.service';
import { pageData } from '@core/ui/page-entry';
import { PaymentStepComponent } from '@shared/payment-step/payment-step.component';
import type { PaymentSummary } from '../order/summary.service';
import { summaryHandOver } from '../order/summary-hand-over';
import { type DetailBlock, blockOf, paidSum, detailsOf } from './detail-blocks';
import { PaymentSummaryInfoComponent } from './payment-summary-info.component';
import { resultTexts } from './result-texts';
import { ReturnToTabsService } from './return-to-tabs.service';
import { actionsOf } from './summary-facts';
import { SummaryReportsService } from './summary-reports.service';

const icons = {
  success: atHand('assets/icon/ok.png'),
  warning: atHand('assets/imgs/warning.svg'),
  failed: atHand('assets/imgs/failure.svg'),
};

/**
 * Loads a picture as soon as this file is loaded. That happens before the payment, because the connection may be lost
 * afterwards.
 */
function atHand(src: string): HTMLImageElement {
  return Object.assign(new Image(), { src });
}

/** Summary: tells the outcome of a payment and what was paid, and leads back to the tabs. */
@Component({
  selector: 'kelda-payment-summary',
  imports: [IonButton, PaymentStepComponent, PaymentSummaryInfoComponent, TranslatePipe],
  templateUrl: './payment-summary.component.html',
  styleUrl: './payment-summary.component.scss',
})
export class PaymentSummaryComponent implements ViewWillEnter, ViewDidEnter, ViewWillLeave {
  private readonly backButton = inject(BackButtonService);
  private readonly header = inject(HeaderService);
  private readonly layout = inject(LayoutService);
  private readonly menu = inject(MenuService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly reports = inject(SummaryReportsService);
  private readonly returnToTabs = inject(ReturnToTabsService);

  protected readonly summary = pageData(summaryHandOver)();
  protected readonly content = contentOf(this.summary);
  protected readonly isDesktop = this.layout.isDesktop;
  /** True if the details of the payment are unfolded. The desktop layout always shows them. */
  protected readonly isReadMore = signal(this.summary.payment.paymentFlowName !== 'factura');
  protected readonly isLeaving = signal(false);
  protected readonly columns = computed(() => withIds(this.content?.columns ?? [], this.isDesktop()));
  private readonly result = viewChild<ElementRef<HTMLElement>>('result');

  constructor() {
    setLastSelectedPaymentMethod(this.summary);
    paymentTypeForDeeplink.remove();
    norvoMoneyPayerAccount.remove();
    this.reports.report(this.summary);
    if (this.layout.isPlatformBrowser()) {
      timer(1000)
        .pipe(takeUntilDestroyed())
        .subscribe(() => window.KAMPYLE_ONSITE_SDK?.updatePageView?.());
    }
    this.setTimerForSignOut(this.summary);
  }

  ionViewWillEnter(): void {
    // Block Android's back key, because the previous page says that the payment is still being processed.
    this.backButton.preventBackNavigationAndroid();
    this.header.setHeaderProperties({
      shouldShowBackButton: false,
      titleHeader: '',
      showSimpleHeader: true,
      hideSimpleHeaderForDesktop: true,
    });
  }

  ionViewDidEnter(): void {
    // Move the focus to the outcome, so that screen readers read it first.
    this.result()?.nativeElement.focus({ preventScroll: true });
  }

  ionViewWillLeave(): void {
    this.purchase.resetOneTap();
    this.backButton.unsubscribeAndroidBackPrevent();
  }

  protected async redirectToFactura(summary: PaymentSummary): Promise<void> {
    if (this.isLeaving()) return;
    this.isLeaving.set(true);
    try {
      await this.returnToTabs.redirectToFactura(summary);
    } finally {
      this.isLeaving.set(false);
    }
  }

  protected signOutAfterPayment(): void {
    void this.menu.doAuth0Logout();
  }

  /** Signs the user out some time after the payment if the back end asks for it, whichever page is open then. */
  private setTimerForSignOut(summary: PaymentSummary): void {
    const { show, timerDuration } = actionsOf(summary).signout ?? {};
    const seconds = Number.parseInt(String(timerDuration?.value), 10);
    if (!show || !timerDuration?.show || !(seconds >= 0)) return;
    timer(seconds * 1000)
      .pipe(takeUntil(inject(SessionState).ended))
      .subscribe(() => void this.menu.doAuth0Logout());
  }
}

function contentOf(summary: PaymentSummary) {
  const { orderStatus, response, selectedCard, payment } = summary;
  const { header, columns, ...topUp } = detailsOf(summary);
  const email = selectedCard?.email || currentUser.get();
  const { signout, home, submit } = actionsOf(summary);
  const isEnrollment = payment.paymentFlowName === 'autopayment';
  const back = isEnrollment ? submit : home;
  const hasDetails = orderStatus === 'success' && !response?.['subscriptionDeleted'];
  const renewal = renewsItself(payment)
    ? [...blockOf(response, ['nextPayment']), { label: 'Renovación:', text: 'Automática' }]
    : [];
  const sum = hasDetails ? paidSum(summary) : undefined;
  const outcome = resultTexts(summary, topUp, email);
  // If the outcome has no title, its first text becomes the title.
  const [title = outcome.title, ...texts] = [outcome.title, ...outcome.texts].filter(({ words }) =>
    words.some(Boolean),
  );
  return {
    sum,
    icon: icons[orderStatus].src,
    title,
    texts,
    header: hasDetails ? [...header, ...renewal] : [],
    columns: hasDetails ? columns.filter((blocks) => blocks.some((block) => block.length)) : [],
    signsOut: !isEnrollment && signout?.show === true,
    signOutLabel: signout?.label || 'SUMMARY.SIGNOUT',
    backLabel: (back?.show && back.label) || 'SUMMARY.BACKTOTOP',
  };
}

/** Returns the blocks of details that have rows, each with an element id that depends on its position. */
function withIds(columns: readonly (readonly DetailBlock[])[], isDesktop: boolean) {
  let position = 0;
  return columns.map((blocks, column) =>
    blocks
      .map((data, row) => ({ data, titleId: isDesktop ? desktopId(column, row) : `title0${position++}` }))
      .filter(({ data }) => data.length > 0),
  );
}

/**
 * Returns the element id of a block of details in the desktop layout. In the right column, "title2" is followed by
 * "title20", "title21" … for the bills that were paid.
 */
function desktopId(column: number, row: number): string {
  if (column === 0) return `title${row}`;
  return row === 0 ? 'title2' : `title2${row - 1}`;
}

/** Remembers the method of a successful payment, which is offered first the next time. */
function setLastSelectedPaymentMethod({ payment, method, orderStatus, isAsyncNequiNative }: PaymentSummary): void {
  if (!['compras', 'recargas', 'factura'].includes(payment.paymentFlowName)) return;
  const canBeOffered = isOneClickMethod(method) && (!factsOfMethod(method).confirmedHere || isAsyncNequiNative);
  lastSelectedPaymentMethod.set(canBeOffered && orderStatus === 'success' ? method : undefined);
}
