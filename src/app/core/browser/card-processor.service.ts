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

/** The screen that opens the window, and the name under which it hears of the outcome. */
const outcomeNames = {
  fromBillPaymentComponent: 'bancard_bill_payment',
  fromChoosePaymentComponent: 'bancard_bill_payment',
  fromManageCardComponent: 'bancard_manage_card',
  fromManageSubscriptionComponent: 'bancard_manage_card',
  fromChoosePaymentSubscriptionComponent: 'bancard_manage_card',
} as const;
export type CardWindowSource = keyof typeof outcomeNames;

export const CARD_ADDED = '¡Tarjeta añadida con éxito!';
/** Shown when the processor's form or its outcome is missing. */
export const banCardGenericErrorMessage = 'Hubo un error, inténtelo de nuevo más tarde.';

const hostPage = '/public/bancard.html';

/** In Paraguay cards are stored, and some payments made, in the card processor's own page. */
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

  /** How the last window ended: on the web a text, on devices the address that the page ended at. */
  readonly addBancardStatusUrl = this.session.value<string>();
  /** The outcome read last was a success. */
  readonly banCardPayWithNewCardSuccessMsg = this.session.value(false);

  /** False when no window could be opened: a value is missing, or the browser blocks windows. */
  loadBanCard(
    processId: string | undefined,
    library: string | undefined,
    payType: string,
    source: CardWindowSource,
  ): boolean {
    if (!processId || !library) return false;
    // An outcome without a word of its own must not repeat that of an earlier window.
    this.addBancardStatusUrl.set(undefined);
    const address = this.windowAddress(processId, library, payType);
    if (this.layout.isPlatformBrowser()) return this.openWindow(address, source);
    void this.openOnDevice(address, source);
    return true;
  }

  /**
   * A payment that is made in that page. What is given resolves once the page is left, in whatever way: only the order
   * knows how that ended. Nothing when no window could be opened.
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

  /** The message that tells of a stored outcome. */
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
    // A payment may have been made, however its page was left.
    if (!ending && source !== 'fromChoosePaymentComponent') return;
    this.addBancardStatusUrl.set(ending);
    this.report(source);
  }

  private openWindow(address: string, source: CardWindowSource): boolean {
    // The browser would show the new page in a window that is still open, and nothing heard there before hears that.
    this.window?.close();
    const popup = window.open(address, 'Bancard_Add_card', 'width=350,height=550,left=50,top=50,toolbar=1,status=1,');
    if (!popup) return false;
    this.window = popup;
    // The processor's frame reports to the page around it, which is that window.
    popup.addEventListener('message', (message) => this.messageCallBack(message, popup, source));
    if (source === 'fromChoosePaymentComponent') this.reportClosing(popup, source);
    popup.addEventListener('pagehide', () => {
      // The blank page that every window starts with goes first.
      if (popup.location.href !== 'about:blank') this.unloadCallBack(source);
    });
    return true;
  }

  /**
   * The user may close the window before it has told anything. Who goes elsewhere in the app has left it, too: the app
   * would stay covered until it closes, and it may be hidden.
   */
  private reportClosing(popup: Window, source: CardWindowSource): void {
    const told = this.events.on('bancard_data_refresh');
    interval(500)
      .pipe(
        takeUntil(told),
        filter(() => popup.closed),
        take(1),
      )
      .subscribe(() => this.report(source));
    this.router.events
      .pipe(
        takeUntil(told),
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
