import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationStart, Router } from '@angular/router';
import { filter, take, takeUntil, timer } from 'rxjs';
import { SegmentService } from '@core/analytics/segment.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { LiveTokensService } from '@core/state/live-tokens.service';
import { injectRenewal } from '@core/session/inject-renewal';
import { renewalConsequences } from '@core/session/renewal-results';
import { isTokenExpired } from '@core/session/token-expiry';
import { SETTINGS } from '@core/settings';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { TabsService } from '@core/tabs/tabs.service';
import { LayoutService } from '@core/ui/layout.service';
import { PageService } from '@core/ui/page.service';
import { ReadingService } from '@core/ui/reading.service';

/** Opens and closes the side menu. The headers and the menu itself follow `isOpen`. */
@Injectable({ providedIn: 'root' })
export class ProfileMenuService {
  private readonly configuration = inject(AppConfigurationService).configApiData;
  private readonly isDesktop = inject(LayoutService).isDesktop;
  private readonly page = inject(PageService);
  private readonly reading = inject(ReadingService);
  private readonly renew = injectRenewal();
  private readonly router = inject(Router);
  private readonly segment = inject(SegmentService);
  private readonly settings = inject(SETTINGS);
  private readonly tabs = inject(TabsService);
  private readonly tracking = inject(TrackingService);
  private readonly token = inject(LiveTokensService).idToken;
  private readonly isDisabled = toSignal(inject(DataEventsService).getDataEvent('disable_header'));

  readonly isOpen = signal(false);

  constructor() {
    // Close the menu when another page opens. Keep it open if that page was still loading behind the menu, because the
    // user may be using the menu.
    const isOpened = (event: NavigationStart) => event.navigationTrigger === 'popstate' || !this.reading.hasOutlines();
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationStart),
        filter(isOpened),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.isOpen.set(false));
  }

  /** Leaves a page that was opened from the menu. On phones the menu then opens again, above the previous page. */
  readonly backToMenu = (leave: () => unknown = () => this.page.navigateBack()): void => {
    if (!this.isDesktop()) {
      // Open the menu only after the navigation has ended, because every navigation closes it when it starts.
      const left = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
      left.pipe(take(1), takeUntil(timer(1000))).subscribe(() => this.isOpen.set(true));
    }
    leave();
  };

  /**
   * Whether headers show the button of the side menu: only for signed-in users, in a supported browser, and not during
   * maintenance.
   */
  readonly isOffered = computed(
    () => this.token() !== '' && !this.isDisabled() && !this.configuration()?.maintenance?.enable,
  );

  /**
   * Opens the side menu. If the user's token has expired, the first press only renews it, and the next press opens the
   * menu. If the token can't be renewed now, the menu opens at once, because the user may want to sign out there.
   */
  async openDrawer(): Promise<void> {
    if (isTokenExpired()) {
      const end = await this.renew();
      if (end === 'renewed' || renewalConsequences[end].endsSession) return;
    }
    this.tracking.segmentTrack('Profile Clicked', this.tracking.getSegmentObjectForProfile());
    const page = {
      name: 'Profile Page',
      version: this.settings.appVersion,
      tab_position: this.tabs.selectedTabNumber(),
    };
    this.segment.setPage(this.tracking.appendPlanIdSegmentTrackProperties(page, 'page'));
    this.isOpen.set(true);
  }
}
