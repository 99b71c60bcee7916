/*
 * Keeps at most one accounts drawer open and follows it from the request to its dismissal.
 * `openAccounts` renews an expired token, presents the modal, hides the tab bar and waits until
 * the modal goes. `close` only dismisses the modal, and the waiting `openAccounts` then resets the
 * shared state.
 */
import { Injectable, inject, signal } from '@angular/core';
import { NavigationStart, Router } from '@angular/router';
import { filter } from 'rxjs';
import { TrackingService } from '@core/analytics/tracking.service';
import { RefreshTokenHandlerService } from '@core/session/refresh-token-handler.service';
import { renewalConsequences } from '@core/session/renewal-results';
import { ModalsService } from '@core/ui/modals.service';
import { PageService } from '@core/ui/page.service';

/** Opens and closes the drawer "Mis Cuentas". All headers share one drawer, which closes when the page changes. */
@Injectable({ providedIn: 'root' })
export class AccountsDrawerService {
  private readonly modals = inject(ModalsService);
  private readonly page = inject(PageService);
  private readonly refreshTokens = inject(RefreshTokenHandlerService);
  private readonly tracking = inject(TrackingService);
  /**
   * Holds the promise instead of the modal, so that `close` can also wait for a drawer that is
   * still loading.
   */
  private opening?: Promise<HTMLIonModalElement>;

  readonly isOpen = signal(false);

  constructor() {
    inject(Router)
      .events.pipe(filter((event) => event instanceof NavigationStart))
      .subscribe(() => void this.close());
  }

  async openAccounts(): Promise<void> {
    if (this.isOpen()) return;
    // Set before the first `await`, so that a second call at the same moment returns at once.
    this.isOpen.set(true);
    try {
      // The drawer needs a valid session. If the tokens can't be renewed, a message tells the user that the session has
      // ended.
      const { refreshTokens } = this;
      if (refreshTokens.isTokenExpired() && renewalConsequences[await refreshTokens.callRefreshToken()].endsSession)
        return;
      this.tracking.segmentTrack('Accounts Drop Down Menu Clicked', { journey: 'user interface' });
      this.opening = this.present();
      const drawer = await this.opening;
      this.page.hideTabBar('hide');
      await drawer.onWillDismiss();
      this.page.hideTabBar('show');
    } finally {
      // Also runs after the early return and after an error, so the drawer can be opened again.
      this.opening = undefined;
      this.isOpen.set(false);
    }
  }

  async close(): Promise<void> {
    await (await this.opening)?.dismiss();
  }

  private async present(): Promise<HTMLIonModalElement> {
    // Loaded on demand, which also avoids a static import cycle, since the component imports this
    // service.
    const { AccountsDrawerComponent } = await import('./accounts-drawer.component');
    const htmlAttributes = { 'aria-label': 'Mis Cuentas' };
    return this.modals.open({ component: AccountsDrawerComponent, cssClass: 'kelda-accounts-drawer', htmlAttributes });
  }
}
