import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Title } from '@angular/platform-browser';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { EventsService } from '../events/events.service';
import { pageNameOf } from '../names/page-name';
import { LayoutService } from './layout.service';

/** Name, address and title of the shown page, and the address of the page before it. */
@Injectable({ providedIn: 'root' })
export class PageService {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly title = inject(Title);
  private readonly navigation = inject(NavController);
  private readonly events = inject(EventsService);
  private readonly layout = inject(LayoutService);

  private current = this.router.navigated ? this.router.url : '/';
  private previous = '/';

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      this.previous = this.current;
      this.current = event.urlAfterRedirects;
    });
  }

  /** Returns the last segment of the page's path. Banners and analytics identify the page by it. */
  getPageName(): string {
    return pageNameOf(this.router.url);
  }

  /**
   * Returns path and query of the shown page. Accents are encoded, and `decodedPath` decodes them. The browser's
   * address bar can differ: while the app waits for the outcome of a payment, it shows a link back to the payment.
   */
  getCurrentScreen(): string {
    return this.router.navigated ? this.router.url : this.location.path();
  }

  /** Returns path and query of the page before the shown one, or "/" on the first page. */
  getPreviousScreen(): string {
    // Until the next page has opened, `current` is still the page before it, although the router already has the new
    // address.
    return this.router.url === this.current ? this.previous : this.current;
  }

  setPageTitle(title: string): void {
    this.title.setTitle(title);
  }

  navigateBack(): void {
    this.navigation.back();
  }

  /** Hides the tab bar while a list covers the page, or shows it again. The desktop layout has no such bar. */
  hideTabBar(state: 'hide' | 'show'): void {
    if (!this.layout.isDesktop()) this.events.publish('open_accounts', state);
  }

  /** Parses a query string without decoding it. If a name occurs several times, its last value counts. */
  parseParams(query: string): Record<string, string | undefined> {
    return Object.fromEntries(
      query.split('&').map((pair) => {
        const [name, ...value] = pair.split('=');
        return [name, value.length ? value.join('=') : undefined];
      }),
    );
  }
}
