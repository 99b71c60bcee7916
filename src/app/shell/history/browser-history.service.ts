import { Injectable, inject } from '@angular/core';
import { Title } from '@angular/platform-browser';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { AccountsService } from '@core/accounts/accounts.service';
import { DataEventsService } from '@core/events/data-events.service';
import { decodedPath } from '@core/names/routes';
import { DataService } from '@core/session/data.service';
import { type VisitedPage, browserForwardHistory, browserHistory } from '@core/storage/stored-keys';
import { tabNumberName } from '@core/tabs/tab-names';
import { tabPlaceOf } from '../tabs/tab-pages';
import { type Visits, move, visit } from './visited-pages';

/** Keeps the pages visited, and decides by them where the browser's back and forward buttons lead. */
@Injectable({ providedIn: 'root' })
export class BrowserHistoryService {
  private readonly accounts = inject(AccountsService);
  private readonly data = inject(DataService);
  private readonly dataEvents = inject(DataEventsService);
  private readonly router = inject(Router);
  private readonly title = inject(Title);

  start(): void {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationStart) {
        this.dataEvents.setDataEvent('close_popup', true);
        if (event.navigationTrigger === 'popstate') this.onBrowserButton(event.url);
        else this.keepTitle();
      } else if (event instanceof NavigationEnd && this.isByApp()) {
        this.store({ past: visit(this.stored().past, this.page(event.urlAfterRedirects)) });
      }
    });
  }

  private onBrowserButton(target: string): void {
    // A question that was asked on one page does not stay over the next.
    void [...document.querySelectorAll('ion-alert')].at(-1)?.dismiss();

    const { instead, ...visits } = move(this.stored(), target, this.data.selectedAccount() !== undefined);
    this.store(visits);
    if (instead === undefined) return;
    const title = visits.past.at(-1)?.title;
    void this.router.navigateByUrl(instead).then(() => title && this.title.setTitle(title.replaceAll('|', '-')));
  }

  /** A page sets its title some time after it was opened. */
  private keepTitle(): void {
    const { past } = this.stored();
    const shown = past.at(-1);
    if (shown && this.router.navigated) {
      this.store({ past: [...past.slice(0, -1), { ...shown, title: this.title.getTitle() }] });
    }
  }

  private page(url: string): VisitedPage {
    const place = tabPlaceOf(decodedPath(url));
    return {
      url,
      title: this.title.getTitle(),
      name: place?.isTabItself && this.data.selectedAccount() ? this.tabNumber(place.tab) : url,
    };
  }

  private tabNumber(tab: string): string {
    return tabNumberName(tab, this.accounts.getSelectedAccountType(), this.accounts.isPrepaidAndBoliviaParaguay());
  }

  private isByApp(): boolean {
    return this.router.currentNavigation()?.trigger !== 'popstate';
  }

  private stored(): Visits {
    return { past: browserHistory.get() ?? [], left: browserForwardHistory.get() ?? [] };
  }

  private store({ past, left }: Partial<Visits>): void {
    if (past) browserHistory.set(past);
    if (left) browserForwardHistory.set(left);
  }
}
