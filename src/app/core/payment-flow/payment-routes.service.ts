import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AccountsService } from '../accounts/accounts.service';
import { DataEventsService } from '../events/data-events.service';
import { EventsService } from '../events/events.service';
import { type StepOf, type SteppedFlow, paymentStepRoute } from '../names/payment-steps';
import type { PaymentFlowName } from '../names/payments';
import { RouteNames, decodedPath } from '../names/routes';
import { PurchaseStateService } from '../state/purchase-state.service';
import { AppStorageService } from '../storage/app-storage.service';
import { isOverTabs } from '../tabs/tab-place';
import { TabsService } from '../tabs/tabs.service';
import { LayoutService } from '../ui/layout.service';
import { HandOver } from '../ui/navigator.service';

/** To the purchases page over the tabs. */
export const purchasesHandOver = new HandOver<{ opensAnew: true }>();

const topUpSections: readonly (string | undefined)[] = ['recharges', 'recargas'];

/**
 * Where purchases and payments run: below the tab that the user is in or, on phones, below the purchases page
 * that lies over the tabs.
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

  /** The address of a payment step, such as "/movil/facturacion/pago-tarjeta". `start` is for who comes from elsewhere. */
  getPaymentRoute<Flow extends SteppedFlow>(flow: Flow, step: StepOf<Flow>, start = this.getStartRoute()): string {
    return `${start}/${paymentStepRoute(flow, step)}`;
  }

  /** The address of a page below the purchases page when that is open, else below the tab. */
  getRoutesPathFromCompras(page: string): string {
    return `${this.getStartRoute()}/${page}`;
  }

  /** Where the payment began: a payment that is cancelled, or can't go on, ends there. */
  getStartRoute(): string {
    return this.isOverTabs() ? this.purchasesPage() : this.tabs.pathUnderTab();
  }

  /** Whether the purchases page is open over the tabs (phones only), or a page below it. */
  isOverTabs(): boolean {
    return isOverTabs(decodedPath(this.router.url));
  }

  /** Where payments of a flow begin, for one that goes on there though this visit has not been there. */
  startRouteOf(flow: PaymentFlowName): string {
    const isPurchase = this.isPaymentFromComprasTab(flow);
    const index = isPurchase ? this.tabs.getTabIndexBasedOnComponentName('RechargeTypeComponent') : 0;
    const opensTab = !isPurchase || index < 0 || this.purchasesHaveTab();
    return opensTab ? `/${this.tabs.getTabRoute(index)}` : this.purchasesPage();
  }

  private purchasesPage(): string {
    return `/${this.accounts.getAccountTypeRoute()}/${RouteNames.modalPopup}`;
  }

  /** Opens the purchases tab or page on a section, or only prepares it when that page is already shown. */
  async navigateToComprar(section?: string, isAlreadyOpen = false): Promise<void> {
    if (topUpSections.includes(section)) this.startTopUp();
    this.dataEvents.setDataEvent('setActiveFloatingTab', section ?? null);
    const purchases = `/${this.accounts.getAccountTypeRoute()}/${RouteNames.mobileTab4}`;
    const opensTab = this.purchasesHaveTab();
    if (!opensTab) this.events.publish('toggle_tabbar', 'hide');
    // The section is only remembered for a reload: a full storage doesn't keep anyone from buying.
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

  /** On phones a line's purchases have the whole screen. */
  private purchasesHaveTab(): boolean {
    return this.layout.isDesktop() || this.accounts.selectedAccountType() === 'home';
  }

  /** A top-up starts with the selected line's own number. */
  private startTopUp(): void {
    this.purchase.topUpOwnLine();
    this.events.publish('hide_alert_component');
    this.events.publish('reset_form');
  }

  private async remember(section: string | undefined): Promise<void> {
    if (topUpSections.includes(section)) await this.appStorage.removeFromStorage('phoneNoForRecharge');
    if (section) await this.appStorage.setIntoStorage('setActiveFloatingTab', section);
    else await this.appStorage.removeFromStorage('setActiveFloatingTab');
  }
}
