import { Injectable, inject } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { filter, firstValueFrom, interval, take, takeUntil } from 'rxjs';
import { DataEventsService } from '../events/data-events.service';
import { EventsService } from '../events/events.service';
import type { ProcessorCardForm } from '../records/cards';
import { SessionState } from '../state/session-state';
import { SETTINGS } from '../settings';
import { LayoutService } from '../ui/layout.service';
import { BrowserService } from './browser.service';

/**
 * Maps each screen that can open the card processor's window to the message that tells the app that the window has
 * closed.
 */
const outcomeNames = {
  fromBillPaymentComponent: 'bancard_bill_payment',
  fromChoosePaymentComponent: 'bancard_bill_payment',
  fromManageCardComponent: 'bancard_manage_card',
  fromManageSubscriptionComponent: 'bancard_manage_card',
  fromChoosePaymentSubscriptionComponent: 'bancard_manage_card',
} as const;
export type CardWindowSource = keyof typeof outcomeNames;

export const CARD_ADDED = '¡Tarjeta añadida con éxito!';
/** Error message if the card processor's form can't be opened, or if it closes without a message of its own. */
export const banCardGenericErrorMessage = 'Hubo un error, inténtelo de nuevo más tarde.';

const hostPage = '/public/bancard.html';

/** Opens the card processor's own page, in which customers in Paraguay store cards and make some payments. */
@Injectable({ providedIn: 'root' })
export class CardProcessorService {
  private readonly settings = inject(SETTINGS);
  private readonly layout = inject(LayoutService);
  private readonly browser = inject(BrowserService);
  private readonly events = inject(EventsService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly router = inject(Router);
  private readonly session = inject(SessionState);

  private window?: Window;

  /**
   * Last outcome that the card processor's page reported: a message for the customer in the web build, a return address
   * in device builds.
   */
  readonly addBancardStatusUrl = this.session.value<string>();
  /** True if the card processor's page last reported a success, such as that it has stored a card. */
  readonly banCardPayWithNewCardSuccessMsg = this.session.value(false);

  /**
   * Opens the card processor's page. Returns false if `processId` or `library` is missing, or if the browser blocks new
   * windows.
   */
  loadBanCard(
    processId: string | undefined,
    library: string | undefined,
    payType: string,
    source: CardWindowSource,
  ): boolean {
    if (!processId || !library) return false;
    // Remove the outcome of an earlier window. Otherwise it would be shown again if the new window closes without an
    // outcome.
    this.addBancardStatusUrl.set(undefined);
    const address = this.windowAddress(processId, library, payType);
    if (this.layout.isPlatformBrowser()) return this.openWindow(address, source);
    void this.openOnDevice(address, source);
    return true;
  }

  /**
   * Opens the card processor's page for a payment. The promise resolves when the page has closed, whether or not the
   * customer has paid: only the status of the order tells the outcome. Returns undefined if the page could not be
   * opened.
   */
  pay({ processId, library }: ProcessorCardForm, payType: string): Promise<unknown> | undefined {
    const isOpen = this.loadBanCard(
      processId ?? undefined,
      library ?? undefined,
      payType,
      'fromChoosePaymentComponent',
    );
    return isOpen ? firstValueFrom(this.events.on('bancard_data_refresh')) : undefined;
  }

  validateBancardData(answer: { config?: { forms?: { newBancardForm?: ProcessorCardForm } } } | undefined): boolean {
    const form = answer?.config?.forms?.newBancardForm;
    return !!form?.processId && !!form.library;
  }

  /**
   * Returns the text that tells the customer whether the card processor has stored their new card. Also records whether
   * it has.
   */
  displayAddBancardStatusForWebMobile(stored = this.addBancardStatusUrl() ?? ''): string | undefined {
    const outcome = this.layout.isPlatformBrowser()
      ? { success: stored.includes('¡Tarjeta'), message: stored }
      : deviceOutcome(stored);
    this.banCardPayWithNewCardSuccessMsg.set(outcome.success);
    return outcome.message;
  }

  private windowAddress(processId: string, library: string, payType: string): string {
    const base = this.layout.isPlatformBrowser() ? location.origin : this.settings.bancardPageUrl.replace(hostPage, '');
    const script = `${base}/assets/bancard/${library}.js`;
    return `${base}${hostPage}?action=${script}&banCardProcessId=${processId}&bancardPayType=${payType}&hostname=${base}`;
  }

  private async openOnDevice(address: string, source: CardWindowSource): Promise<void> {
    const ending = await this.browser.openBrowserCondition(address, 'Bancard');
    // The customer may close the card processor's page before it reports an outcome. Ignore this while they store a
    // card, but tell the page that waits for a payment, because they may have paid already.
    if (!ending && source !== 'fromChoosePaymentComponent') return;
    this.addBancardStatusUrl.set(ending);
    this.report(source);
  }

  private openWindow(address: string, source: CardWindowSource): boolean {
    // Close an earlier window first, because the browser would reuse it, and the listeners below don't work in a reused
    // window.
    this.window?.close();
    const popup = window.open(address, 'Bancard_Add_card', 'width=350,height=550,left=50,top=50,toolbar=1,status=1,');
    if (!popup) return false;
    // The card processor's form must not reach the app through this window.
    popup.opener = null;
    this.window = popup;
    // Listen in the new window, because the card processor's form is a frame inside it and sends its messages there.
    popup.addEventListener('message', (message) => this.messageCallBack(message, popup, source));
    if (source === 'fromChoosePaymentComponent') this.reportClosing(popup, source);
    popup.addEventListener('pagehide', () => {
      // Ignore the "pagehide" of the blank page with which every window starts, before the card processor's page
      // replaces it.
      if (popup.location.href !== 'about:blank') this.unloadCallBack(source);
    });
    return true;
  }

  /**
   * Tells the page that waits for the payment if the customer closes the card processor's window without an outcome.
   * Also closes the window when the customer opens another page of the app. Otherwise the loading overlay would cover
   * the app until they find and close the window, which may be hidden.
   */
  private reportClosing(popup: Window, source: CardWindowSource): void {
    const reports = this.events.on('bancard_data_refresh');
    interval(500)
      .pipe(
        takeUntil(reports),
        filter(() => popup.closed),
        take(1),
      )
      .subscribe(() => this.report(source));
    this.router.events
      .pipe(
        takeUntil(reports),
        filter((event) => event instanceof NavigationStart),
      )
      .subscribe(() => popup.close());
  }

  private messageCallBack(message: MessageEvent<unknown>, popup: Window, source: CardWindowSource): void {
    const result = message.data as { message?: unknown; details?: unknown } | null;
    if (!this.isTrusted(message.origin) || typeof result?.message !== 'string' || !result.message) return;
    popup.close();
    if (source !== 'fromChoosePaymentComponent') this.checkCardStatus(result.message, result.details);
    this.report(source);
  }

  private isTrusted(origin: string): boolean {
    return origin === location.origin || this.settings.PROCESSOR_ORIGINS.includes(origin);
  }

  private checkCardStatus(message: string, details: unknown): void {
    if (message.includes('success')) this.addBancardStatusUrl.set(CARD_ADDED);
    else if (message.includes('fail')) this.addBancardStatusUrl.set(String(details ?? ''));
  }

  private unloadCallBack(source: CardWindowSource): void {
    if (source === 'fromBillPaymentComponent') {
      this.dataEvents.setDataEvent('bancard_window_close', 'bancard_window_close');
    }
  }

  private report(source: CardWindowSource): void {
    this.events.publish('bancard_data_refresh', outcomeNames[source]);
    if (source === 'fromChoosePaymentSubscriptionComponent') this.events.publish('go_to_subscription_tab', true);
  }
}

function deviceOutcome(address: string): { success: boolean; message?: string } {
  const query = new URLSearchParams(address.slice(address.indexOf('?') + 1));
  const status = query.get('status');
  if (status === 'add_new_card_success') return { success: true, message: CARD_ADDED };
  const description = status === 'add_new_card_fail' ? query.get('description') : undefined;
  return { success: false, message: description ?? undefined };
}
