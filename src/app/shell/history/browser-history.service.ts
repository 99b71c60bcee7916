import { Location } from '@angular/common';
import { DestroyRef, Injectable, type WritableSignal, effect, inject } from '@angular/core';
import { Title } from '@angular/platform-browser';
import {
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  Router,
} from '@angular/router';
import { Platform } from '@ionic/angular/platform';
import { AccountsService } from '@core/accounts/accounts.service';
import { DataEventsService } from '@core/events/data-events.service';
import { RouteNames, SignInPages, decodedPath } from '@core/names/routes';
import { DataService } from '@core/state/data.service';
import { SessionState } from '@core/state/session-state';
import { type VisitedPage, browserForwardHistory, browserHistory } from '@core/storage/stored-keys';
import { isOverTabs, parseTabPath } from '@core/tabs/tab-paths';
import { TabsService } from '@core/tabs/tabs.service';
import { dashboardHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { tabPages } from '../tabs/tab-pages';
import { NumberedEntries } from './numbered-entries';
import { type Move, type Visits, addVisit, decideMove } from './visited-pages';

const dashboard = `/${RouteNames.dashboard}`;
/**
 * Data that tell the list of accounts to stay open. By default, the list opens the account of a user who has only one.
 */
const forList = dashboardHandOver.of({ isFromMoreOptions: true });

/**
 * Key in the browser's history state. It marks the history entries of covers: content that is shown over a page, at the
 * same address.
 */
const COVER = 'isCover';

/**
 * Records the visited pages. This record decides which page opens when the user presses the browser's back or forward
 * button, or the back key of an Android device.
 */
@Injectable({ providedIn: 'root' })
export class BrowserHistoryService {
  private readonly accounts = inject(AccountsService);
  private readonly data = inject(DataService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly entries = inject(NumberedEntries);
  private readonly layout = inject(LayoutService);
  private readonly location = inject(Location);
  private readonly navigator = inject(NavigatorService);
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly tabs = inject(TabsService);
  private readonly title = inject(Title);

  /**
   * Pages that the user has visited. They are stored so that they survive a reload, but read from storage only at the
   * start, because other browser tabs overwrite them.
   */
  private visits: Visits = { past: browserHistory.get() ?? [], left: browserForwardHistory.get() ?? [] };

  /** Visits before the user pressed a back button. Undefined once the page to which it leads has opened. */
  private before?: Visits;
  /** True if the page to which a back button leads can't open any more, so that its guard names another page. */
  private isRefused = false;

  /**
   * Content that is shown over the open page, such as a web page within a tab. The signal is undefined while no such
   * content is shown.
   */
  private cover?: WritableSignal<unknown>;

  constructor() {
    inject(SessionState).onEnd(() => {
      this.visits = { past: [], left: [] };
      this.before = undefined;
    });
  }

  start(): void {
    this.entries.backFromFirst = () => this.goBack();
    if (this.layout.getPlatform() === 'android') {
      // Replace the framework's handler of Android's back button, because it can't go back from the first tab that was
      // opened, and because it returns to tabs of other accounts and to pages that can't open any more.
      this.platform.backButton.subscribeWithPriority(0, (next) => {
        if (this.previousPage() === this.visits.past.at(-1)?.url) next();
        else void this.goBack();
      });
    }
    // If the back or forward button must not leave the open page, restore the page's address before the router handles
    // the change, because the framework uses the address to decide which pages stay drawn.
    this.location.subscribe(({ url = '' }) => {
      if (this.isAboutCover(url)) return;
      const shown = this.visits.past.at(-1)?.url;
      if (shown && this.moveTo(url).redirectTo === shown) this.location.go(shown);
    });
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        this.dataEvents.setDataEvent('close_popup', true);
        if (event.navigationTrigger === 'popstate') this.onBrowserButton(event.url);
        else if (this.isRefused) this.skipRefused(event.url);
        else if (!this.before) this.keepTitle();
      } else if (event instanceof NavigationCancel) {
        this.isRefused = this.before !== undefined && event.code === NavigationCancellationCode.Redirect;
      } else if (event instanceof NavigationError) {
        if (this.before) this.store(this.before);
        this.before = undefined;
      } else if (event instanceof NavigationEnd) {
        this.before = undefined;
        if (this.isByApp())
          this.store({ past: addVisit(this.visits.past, this.page(event.urlAfterRedirects)), left: [] });
      }
    });
  }

  /**
   * Makes the browser's back button close the content that covers a page, such as a web page within a tab, before it
   * leaves the page. The forward button doesn't show that content again.
   */
  closeFirst(cover: WritableSignal<unknown>): void {
    this.cover = cover;
    inject(DestroyRef).onDestroy(() => this.cover === cover && (this.cover = undefined));
    effect(() => {
      // Content that covers the page has its own entry in the browser's history. If the user closed it with a button of
      // the page, the browser is still at this entry. Use the entry again for the next content.
      if (cover() && !this.isOnCoverEntry()) history.pushState({ ...history.state, [COVER]: true }, '');
    });
  }

  /** Returns the address of the page from which the open one was opened. */
  pageBefore(): string | undefined {
    return this.visits.past.at(-2)?.url;
  }

  /** Goes back to the page from which the open one was opened, or to the list of accounts. */
  async goBack(): Promise<void> {
    const page = this.previousPage();
    this.keepTitle();
    this.leaveTo({ past: this.openPages().slice(0, -1), left: [] });
    await this.navigator.backTo(page, page === dashboard ? forList : undefined);
  }

  private previousPage(): string {
    return this.openPages().at(-2)?.url ?? (this.data.selectedAccount() ? dashboard : SignInPages.methods);
  }

  private leaveTo(visits: Visits): void {
    this.before ??= this.visits;
    this.store(visits);
  }

  /**
   * Goes further back if the previous page can't open any more, for example because a verification has ended. `instead`
   * is the page that its guard names. It opens if the user has visited it before, or if it belongs to another part of
   * the app than the page that the user leaves. Otherwise it could be the very page that they want to leave.
   */
  private skipRefused(instead: string): void {
    this.isRefused = false;
    const left = decodedPath(this.before?.past.at(-1)?.url ?? '');
    const past = this.visits.past.slice(0, -1);
    this.store({ past });
    const page = past.at(-1)?.url;
    const isSamePart = `${left}/`.startsWith(`${decodedPath(instead)}/`);
    if (page && isSamePart && !past.some(({ url }) => url === instead)) this.open(page);
  }

  private open(page: string): void {
    void this.router.navigateByUrl(page, { info: page === dashboard ? forList : undefined });
  }

  private onBrowserButton(target: string): void {
    // Close an alert that is still open, because it belongs to the page that the user leaves.
    void [...document.querySelectorAll('ion-alert')].at(-1)?.dismiss();

    if (this.isAboutCover(target)) return this.cover?.set(undefined);
    const { redirectTo, ...visits } = this.moveTo(target);
    this.leaveTo(visits);
    if (redirectTo === undefined) return;
    const title = visits.past.at(-1)?.title;
    // Give the browser tab the title that was recorded for this page, because the routes of some pages have none.
    if (title) this.title.setTitle(title.replaceAll('|', '-'));
    this.open(redirectTo);
  }

  /**
   * Tells whether the browser has only moved between the two history entries of the open page: the page itself, and the
   * content that covers it.
   */
  private isAboutCover(target: string): boolean {
    return target === this.visits.past.at(-1)?.url && (Boolean(this.cover?.()) || this.isOnCoverEntry());
  }

  private isOnCoverEntry(): boolean {
    return Boolean((this.location.getState() as Record<string, unknown> | null)?.[COVER]);
  }

  private moveTo(target: string): Move {
    const hasAccount = this.data.selectedAccount() !== undefined;
    const visits = { past: this.openPages(), left: this.visits.left };
    return decideMove(visits, { target, isForward: this.entries.isForward, hasAccount });
  }

  /**
   * Returns the visited pages. Leaves out tabs that the selected account doesn't have, because they belong to another
   * account.
   */
  private openPages(): readonly VisitedPage[] {
    const { past } = this.visits;
    const root = this.data.selectedAccount() && this.accounts.getAccountTypeRoute();
    return past.filter((page) => {
      const path = decodedPath(page.url);
      const [, pageRoot] = path.split('/');
      if (page === past.at(-1) || !Object.hasOwn(tabPages, pageRoot)) return true;
      // While the account's template isn't loaded, assume that the account has every visited tab. The template is
      // missing after a reload, which doesn't change the account.
      const isOpen = !this.tabs.templateApiData() || isOverTabs(path) || this.tabs.isTabPathExists(path);
      return pageRoot === root && isOpen;
    });
  }

  /**
   * Records the title of the open page when the user leaves it, because pages set their title some time after they
   * open.
   */
  private keepTitle(): void {
    const { past } = this.visits;
    const shown = past.at(-1);
    if (shown && this.router.navigated) {
      this.store({ past: [...past.slice(0, -1), { ...shown, title: this.title.getTitle() }] });
    }
  }

  private page(url: string): VisitedPage {
    const place = parseTabPath(decodedPath(url));
    return {
      url,
      title: this.title.getTitle(),
      name: place?.isTabItself && this.data.selectedAccount() ? this.tabs.numberNameOf(place.tab) : url,
    };
  }

  private isByApp(): boolean {
    return this.router.currentNavigation()?.trigger !== 'popstate';
  }

  private store(visits: Partial<Visits>): void {
    this.visits = { ...this.visits, ...visits };
    browserHistory.set(this.visits.past);
    const { left } = this.visits;
    browserForwardHistory.set(left.length ? left : undefined);
  }
}
