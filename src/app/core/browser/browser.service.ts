import { Injectable, inject } from '@angular/core';
import { type BrowserOptions, InAppBrowser, type OpenedBrowser, SystemBrowserSheet } from '@platform/browsers';
import { openEmptyWindow } from '@platform/empty-window';
import { EMPTY, catchError, filter, firstValueFrom, from, timeout } from 'rxjs';
import { EventsService } from '../events/events.service';
import { countryRules } from '../names/countries';
import { SETTINGS, auth0Address, auth0ReturnAddress } from '../settings';
import { paymentsOnDisk } from '../storage/payment-database';
import { AlertsService } from '../ui/alerts.service';
import { LayoutService } from '../ui/layout.service';
import { LoadingService } from '../ui/loading.service';
import { parsedAddress } from './parsed-address';

type Target = '_blank' | '_system';

interface PaymentPageOptions {
  inNewWindow?: boolean;
  onRefused?: () => void;
}

const NO_PAGE = 'Esta página no está disponible en este momento.';
const NOT_OPENED = 'No pudimos abrir la página en este dispositivo.';

/**
 * Milliseconds for which further taps are ignored after a page was opened, so that a double tap doesn't open two pages.
 */
const OPENING_PAUSE = 2000;
/** Milliseconds after which `openUrl` closes its page, even if the page hasn't finished loading. */
const SHEET_TIME = 30_000;

const openSchemes = ['https:', 'http:', 'mailto:', 'tel:', 'market:', 'itms-apps:'];
/** URL schemes that are refused for payment pages, because they run scripts or can't belong to a bank's page or app. */
const unsafeSchemes = ['javascript:', 'vbscript:', 'data:', 'blob:', 'filesystem:', 'file:', 'about:', 'view-source:'];

/**
 * Tells whether an address may be opened. Addresses come from back ends and links, so those that would run a script are
 * refused.
 */
function isOpenable(address: string | null | undefined): address is string {
  // Refuse an empty address, because it would open the app itself.
  return Boolean(address) && openSchemes.includes(parsedAddress(address ?? '', document.baseURI)?.protocol ?? '');
}

/**
 * Tells whether an address may be opened to continue a payment. Banks' apps have schemes of their own, so any harmless
 * scheme is accepted.
 */
function isPaymentPage(address: string): boolean {
  const protocol = parsedAddress(address, document.baseURI)?.protocol;
  return protocol !== undefined && !unsafeSchemes.includes(protocol);
}

/** Opens pages outside the app, in the way that suits each platform. */
@Injectable({ providedIn: 'root' })
export class BrowserService {
  private readonly settings = inject(SETTINGS);
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly browserSheet = inject(SystemBrowserSheet);
  private readonly events = inject(EventsService);
  private readonly alerts = inject(AlertsService);
  private readonly loading = inject(LoadingService);
  private readonly layout = inject(LayoutService);

  /**
   * True for a moment after a device build has opened a page, so that a second tap has no effect. Code that must open a
   * page in any case sets this to false first.
   */
  isWebviewOpen = false;

  /**
   * Opens an outside page. If the address is missing or refused, an alert informs the user. `frame` allows wide screens
   * of the web build to show the page in a frame, in countries that permit it. On the web, the target "_self" replaces
   * the app with the page.
   */
  async openBrowser(
    address: string | null | undefined,
    title: string,
    target?: Target | '_self',
    frame = false,
  ): Promise<void> {
    if (!isOpenable(address)) {
      await this.alerts.presentCustomAlert('', NO_PAGE, [{ text: 'ENTENDIDO' }]);
      return;
    }
    if (this.layout.isPlatformBrowser()) {
      const { framesOutsidePages } = countryRules[this.settings.countryCode];
      if (frame && framesOutsidePages && this.layout.isDesktop()) {
        this.events.publish('load_iframe_event_handler', { url: address, title });
      } else {
        this.open(address, { title, target: target === '_self' ? target : '_blank', toolbar: true });
      }
      return;
    }
    await this.showBrowserUrlAlert(address);
    void this.openOnce(address, title, target === '_self' ? undefined : target);
  }

  /**
   * Opens an outside page whose address the app still has to create. Browsers block windows that open some time after
   * the tap, so the web build opens the window first.
   */
  async openWhenCreated(createAddress: () => Promise<string>, title: string): Promise<void> {
    const page = this.layout.isPlatformBrowser() ? openEmptyWindow() : null;
    try {
      const address = await createAddress();
      if (page) page.location.assign(address);
      else await this.openBrowser(address, title);
    } catch (failure) {
      page?.close();
      throw failure;
    }
  }

  /**
   * Opens a page in device builds. Resolves with true once the user has returned from the page, or with false if
   * another page was opened just before.
   */
  async openOnce(address: string, title: string, target?: Target): Promise<boolean> {
    if (this.isWebviewOpen) return false;
    this.isWebviewOpen = true;
    await this.openBrowserCondition(address, title, target);
    return true;
  }

  /**
   * Opens the device's browser, even if another page was opened just before. When the browser loads an address that
   * contains an outcome ("…status=…"), closes the browser and returns this address. Returns undefined if the user
   * closes the browser.
   */
  async openBrowserCondition(address: string, title: string, target: Target = '_blank'): Promise<string | undefined> {
    setTimeout(() => (this.isWebviewOpen = false), OPENING_PAUSE);
    if (!isOpenable(address)) return undefined;
    const page = this.open(this.createUrlForPDF(address), { title, target, toolbar: true });
    const reported = page.loadStart.pipe(
      filter((url) => url.includes('status=')),
      catchError(() => EMPTY),
    );
    const outcome = await firstValueFrom(reported, { defaultValue: undefined });
    if (outcome) page.close();
    return outcome;
  }

  /**
   * Opens the outside page on which a payment continues. On the web, this page replaces the app or, with `inNewWindow`,
   * opens in a new window. Returns false if the address may not be opened. Calls `onRefused` if the device has no app
   * for the address.
   */
  openPaymentPage(address: string, { inNewWindow = false, onRefused }: PaymentPageOptions = {}): boolean {
    if (!address || !isPaymentPage(address)) return false;
    const target = !this.layout.isPlatformBrowser() ? '_system' : inNewWindow ? '_blank' : '_self';
    const open = () => void this.open(address, { title: '', target, toolbar: true }, onRefused);
    // Write the record of the payment to the disk first: a page that replaces the app interrupts the writing. Don't wait
    // with a new window, because browsers only open it within the tap.
    const onDisk = inNewWindow ? undefined : paymentsOnDisk();
    if (onDisk) void onDisk.then(open);
    else open();
    return true;
  }

  /** Shows the address in an alert before it opens, in test builds only. */
  async showBrowserUrlAlert(address: string): Promise<void> {
    if (this.settings.debugLogs !== 'true') return;
    const alert = await this.alerts.presentCustomAlert('', address, [{ text: 'OK' }]);
    // Hide the loading overlay, because it would cover the alert.
    this.loading.hideLoading();
    await alert.onDidDismiss();
  }

  /**
   * Returns the address at which an online viewer shows a PDF file, because web views can't show PDF files by
   * themselves. Other addresses are returned unchanged.
   */
  createUrlForPDF(address: string): string {
    const viewer = this.settings.documentViewerUrl;
    if (!viewer || !address.endsWith('.pdf')) return address;
    return encodeURI(`${viewer}/gview?embedded=true&url=${address}`);
  }

  /** Opens a page with terms and conditions. `external` opens it in the system's browser instead of the app's. */
  openWebviewTermsConditions(address: string, external = false): void {
    if (!isOpenable(address)) return;
    this.open(address, { title: '', target: external ? '_system' : '_blank', toolbar: false });
  }

  openTermsandConditions(address = this.settings.termsUrl): Promise<void> {
    this.isWebviewOpen = false;
    return this.openBrowser(address, 'Términos y Condiciones');
  }

  /** Returns the address of the page that ends the Auth0 session of a device build. */
  getRedirectUrl(): string {
    const [tenant, returnTo] = [auth0Address(this.settings), auth0ReturnAddress(this.settings)];
    return `${tenant}/v2/logout?client_id=${this.settings.AUTH0_CLIENT_ID}&returnTo=${returnTo}`;
  }

  /**
   * Opens a page in the system's browser above the app, such as the one that ends the Auth0 session, and closes it as
   * soon as it has loaded. Failures are only logged, so that a sign-out can continue.
   */
  async openUrl(address: string): Promise<void> {
    if (!(await this.browserSheet.available())) return;
    try {
      await firstValueFrom(from(this.browserSheet.open(address)).pipe(timeout(SHEET_TIME)));
    } catch (failure) {
      console.warn('The browser sheet did not open', failure);
    }
    // Ignore the error that occurs if the user has already closed the page.
    await this.browserSheet.hide().catch(() => undefined);
  }

  /** Opens a web page or another app, such as a bank's. Informs the user if the device has no app for the address. */
  private open(address: string, options: BrowserOptions, onRefused?: () => void): OpenedBrowser {
    const page = this.inAppBrowser.open(address, options);
    page.loadStart.subscribe({
      error: () => {
        void this.alerts.showToast(NOT_OPENED);
        onRefused?.();
      },
    });
    return page;
  }
}
