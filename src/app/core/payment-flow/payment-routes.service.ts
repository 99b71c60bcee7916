import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AccountsService } from '../accounts/accounts.service';
import { DataEventsService } from '../events/data-events.service';
import { EventsService } from '../events/events.service';
import { type FlowWith, type PaymentStep, paymentStepRoute } from '../names/payment-steps';
import type { PaymentFlowName } from '../names/payments';
import { RouteNames, decodedPath } from '../names/routes';
import { PurchaseStateService } from '../state/purchase-state.service';
import { AppStorageService } from '../storage/app-storage.service';
import { isOverTabs } from '../tabs/tab-paths';
import { TabsService } from '../tabs/tabs.service';
import { LayoutService } from '../ui/layout.service';
import { HandOver } from '../ui/navigator.service';

/**
 * Tells the purchases page that the user has just opened it. The page receives no such data if the user returns to it
 * from a step of a purchase.
 */
export const purchasesHandOver = new HandOver<{ opensAnew: true }>();

const topUpSections: readonly (string | undefined)[] = ['recharges', 'recargas'];

/**
 * Finds the addresses of purchases and payments. They are below the open tab or, on phones, below the purchases page
 * that covers the tabs.
 */
@Injectable({ providedIn: 'root' })
export class PaymentRoutesService {
  private readonly router = inject(Router);
  private readonly accounts = inject(AccountsService);
  private readonly tabs = inject(TabsService);
  private readonly layout = inject(LayoutService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly events = inject(EventsService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly appStorage = inject(AppStorageService);

  /**
   * Returns the address of a payment step, such as "/movil/facturacion/pago-tarjeta". `start` is the page where the
   * payment begins, if that isn't the open one.
   */
  getPaymentRoute<Step extends PaymentStep>(flow: FlowWith<Step>, step: Step, start = this.getStartRoute()): string {
    return `${start}/${paymentStepRoute(flow, step)}`;
  }

  /** Returns the address of `page` under the purchases page if that is open, otherwise under the open tab. */
  getRoutesPathFromCompras(page: string): string {
    return `${this.getStartRoute()}/${page}`;
  }

  /** Returns the page where the payment began. A payment that is cancelled or can't go on returns there. */
  getStartRoute(): string {
    return this.isOverTabs() ? this.purchasesPage() : this.tabs.pathUnderTab();
  }

  /** True if the purchases page, or a page that was opened from it, covers the tabs. This happens only on phones. */
  isOverTabs(): boolean {
    return isOverTabs(decodedPath(this.router.url));
  }

  /** Returns the page where payments of a flow begin, for a payment that was started in an earlier visit. */
  startRouteOf(flow: PaymentFlowName): string {
    const isPurchase = this.isPaymentFromComprasTab(flow);
    const index = isPurchase ? this.tabs.getTabIndexBasedOnComponentName('RechargeTypeComponent') : 0;
    const opensTab = !isPurchase || index < 0 || this.purchasesHaveTab();
    return opensTab ? `/${this.tabs.getTabRoute(index)}` : this.purchasesPage();
  }

  private purchasesPage(): string {
    return `/${this.accounts.getAccountTypeRoute()}/${RouteNames.modalPopup}`;
  }

  /** Opens the purchases tab or page at a section. If the page is already open, this only selects the section. */
  async navigateToComprar(section?: string, isAlreadyOpen = false): Promise<void> {
    if (topUpSections.includes(section)) this.startTopUp();
    this.dataEvents.setDataEvent('setActiveFloatingTab', section ?? null);
    const purchases = `/${this.accounts.getAccountTypeRoute()}/${RouteNames.mobileTab4}`;
    const opensTab = this.purchasesHaveTab();
    if (!opensTab) this.events.publish('toggle_tabbar', 'hide');
    // Ignore a failure to store which section of the purchases page is open: only a reload needs it, and a full storage
    // must not prevent a purchase.
    await this.remember(section).catch(() => undefined);
    if (opensTab) await this.router.navigateByUrl(purchases);
    else if (!isAlreadyOpen) {
      this.dataEvents.setDataEvent('coreBalanceData', '--');
      await this.router.navigateByUrl(this.purchasesPage(), { info: purchasesHandOver.of({ opensAnew: true }) });
    }
  }

  isPaymentFromComprasTab(flow: string): boolean {
    return flow === 'compras' || flow === 'recargas';
  }

  /** Whether the purchases are shown in a tab. On phones, the purchases of a line take the whole screen instead. */
  private purchasesHaveTab(): boolean {
    return this.layout.isDesktop() || this.accounts.selectedAccountType() === 'home';
  }

  /** Prepares a top-up of the selected line, even if the last top-up was for another line. */
  private startTopUp(): void {
    this.purchase.requestOwnLineTopUp();
    this.events.publish('hide_alert_component');
    this.events.publish('reset_form');
  }

  private async remember(section: string | undefined): Promise<void> {
    if (topUpSections.includes(section)) await this.appStorage.removeFromStorage('phoneNoForRecharge');
    if (section) await this.appStorage.setIntoStorage('setActiveFloatingTab', section);
    else await this.appStorage.removeFromStorage('setActiveFloatingTab');
  }
}
