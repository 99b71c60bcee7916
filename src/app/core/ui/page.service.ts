import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Title } from '@angular/platform-browser';
import { NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { EventsService } from '../events/events.service';
import { pageNameOf } from '../names/page-name';
import { LayoutService } from './layout.service';

/** The page that is shown: its name, its title, and where the user came from. */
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

  /** The last word of the route: how banner alerts and analytics name the page. */
  getPageName(): string {
    return pageNameOf(this.router.url);
  }

  /**
   * Path and query, accents encoded; `decodedPath` gives the route words. While a payment is followed, the browser shows
   * a link back to it in place of this.
   */
  getCurrentScreen(): string {
    return this.router.navigated ? this.router.url : this.location.path();
  }

  /** Written like the current screen; "/" on the first page. */
  getPreviousScreen(): string {
    // A page that is being opened already has its address, while the navigation hasn't ended yet.
    return this.router.url === this.current ? this.previous : this.current;
  }

  setPageTitle(title: string): void {
    this.title.setTitle(title);
  }

  navigateBack(): void {
    this.navigation.back();
  }

  /** The tab bar makes room while a list covers the page; the desktop layout has none to hide. */
  hideTabBar(state: 'hide' | 'show'): void {
    if (!this.layout.isDesktop()) this.events.publish('open_accounts', state);
  }

  /** Reads a query text as it stands, without decoding; the last of several values counts. */
  parseParams(query: string): Record<string, string | undefined> {
    return Object.fromEntries(
      query.split('&').map((pair) => {
        const [name, ...value] = pair.split('=');
        return [name, value.length ? value.join('=') : undefined];
      }),
    );
  }
}
