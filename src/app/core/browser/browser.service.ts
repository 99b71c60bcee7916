import { Injectable, inject } from '@angular/core';
import { type BrowserOptions, InAppBrowser, type OpenedBrowser, SystemBrowserSheet } from '@platform/browsers';
import { EMPTY, catchError, filter, firstValueFrom, from, timeout } from 'rxjs';
import { EventsService } from '../events/events.service';
import { countryRules } from '../names/countries';
import { SETTINGS, auth0Address, auth0ReturnAddress } from '../settings';
import { AlertsService } from '../ui/alerts.service';
import { LayoutService } from '../ui/layout.service';
import { LoadingService } from '../ui/loading.service';
import { parsedAddress } from './parsed-address';

type Target = '_blank' | '_system';

interface PaymentPageOptions {
  beside?: boolean;
  refused?: () => void;
}

const NO_PAGE = 'Esta página no está disponible en este momento.';
const NOT_OPENED = 'No pudimos abrir la página en este dispositivo.';

/** Milliseconds in which a second tap opens nothing. */
const OPENING_PAUSE = 2000;
/** Milliseconds for a page that nobody has to read. */
const SHEET_TIME = 30_000;

const openSchemes = ['https:', 'http:', 'mailto:', 'tel:', 'market:', 'itms-apps:'];
/** They run as a script, or show what is no page of a bank's. */
const unsafeSchemes = ['javascript:', 'vbscript:', 'data:', 'blob:', 'filesystem:', 'file:', 'about:', 'view-source:'];

/** Addresses come from back ends and links: one that would run as a script is never opened. */
function isOpenable(address: string | null | undefined): address is string {
  // An empty one would open the app itself.
  return Boolean(address) && openSchemes.includes(parsedAddress(address ?? '', document.baseURI)?.protocol ?? '');
}

/** The page on which a payment goes on. It may be a bank's own app, which has a scheme of its own. */
function isPaymentPage(address: string): boolean {
  const protocol = parsedAddress(address, document.baseURI)?.protocol;
  return protocol !== undefined && !unsafeSchemes.includes(protocol);
}

/** Opens pages outside the app, in the way of each platform. */
@Injectable({ providedIn: 'root' })
export class BrowserService {
  private readonly settings = inject(SETTINGS);
  private readonly inAppBrowser = inject(InAppBrowser);
  private readonly browserSheet = inject(SystemBrowserSheet);
  private readonly events = inject(EventsService);
  private readonly alerts = inject(AlertsService);
  private readonly loading = inject(LoadingService);
  private readonly layout = inject(LayoutService);

  /** A device has just opened a browser; cleared by who must open one all the same. */
  isWebviewOpen = false;

  /**
   * The customer reads when there is no page to open: back ends leave out addresses, too.
   * `frame` lets a wide web page of some countries show it inside itself. On the web "_self" takes the app's place.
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

  /** On devices. True once the user has come back from the page; false when another was opened just before. */
  async openOnce(address: string, title: string, target?: Target): Promise<boolean> {
    if (this.isWebviewOpen) return false;
    this.isWebviewOpen = true;
    await this.openBrowserCondition(address, title, target);
    return true;
  }

  /**
   * Opens the device's browser, without regard to one that is open.
   * A page that reports an outcome ("…status=…") is closed, and its address returned; nothing when the user closes it.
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
   * Leaves the app for the page on which a payment goes on: on the web that takes the app's place, unless it is asked to
   * open beside it. False when the address is none that may be opened. `refused`: the device has nothing that opens it.
   */
  openPaymentPage(address: string, { beside = false, refused }: PaymentPageOptions = {}): boolean {
    if (!address || !isPaymentPage(address)) return false;
    const target = !this.layout.isPlatformBrowser() ? '_system' : beside ? '_blank' : '_self';
    this.open(address, { title: '', target, toolbar: true }, refused);
    return true;
  }

  /** Test builds show which address comes next. */
  async showBrowserUrlAlert(address: string): Promise<void> {
    if (this.settings.debugLogs !== 'true') return;
    const alert = await this.alerts.presentCustomAlert('', address, [{ text: 'OK' }]);
    // The overlay lies above alerts.
    this.loading.hideLoading();
    await alert.onDidDismiss();
  }

  /** Web views can't show a PDF file by themselves. */
  createUrlForPDF(address: string): string {
    const viewer = this.settings.documentViewerUrl;
    if (!viewer || !address.endsWith('.pdf')) return address;
    return encodeURI(`${viewer}/gview?embedded=true&url=${address}`);
  }

  /** `external` leaves the app for the system's browser. */
  openWebviewTermsConditions(address: string, external = false): void {
    if (!isOpenable(address)) return;
    this.open(address, { title: '', target: external ? '_system' : '_blank', toolbar: false });
  }

  openTermsandConditions(address = this.settings.termsUrl): Promise<void> {
    this.isWebviewOpen = false;
    return this.openBrowser(address, 'Términos y Condiciones');
  }

  /** The page that ends the Auth0 session of a device. */
  getRedirectUrl(): string {
    const [tenant, returnTo] = [auth0Address(this.settings), auth0ReturnAddress(this.settings)];
    return `${tenant}/v2/logout?client_id=${this.settings.AUTH0_CLIENT_ID}&returnTo=${returnTo}`;
  }

  /** Loads a page in the system's browser sheet and takes the sheet away. A sign-out goes on when that fails. */
  async openUrl(address: string): Promise<void> {
    if (!(await this.browserSheet.available())) return;
    try {
      await firstValueFrom(from(this.browserSheet.open(address)).pipe(timeout(SHEET_TIME)));
    } catch (failure) {
      console.warn('The browser sheet did not open', failure);
    }
    // The user may have closed it before.
    await this.browserSheet.hide().catch(() => undefined);
  }

  /** Says so when the device has nothing that opens the page. */
  private open(address: string, options: BrowserOptions, refused?: () => void): OpenedBrowser {
    const page = this.inAppBrowser.open(address, options);
    page.loadStart.subscribe({
      error: () => {
        void this.alerts.showToast(NOT_OPENED);
        refused?.();
      },
    });
    return page;
  }
}
