import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { AccountSyncService } from '@core/linked-accounts/account-sync.service';
import { RouteNames } from '@core/names/routes';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { unlink } from '@core/storage/stored-keys';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';

/** Performs the actions of the buttons beside the list of accounts: linking another account, and updating the list. */
@Injectable({ providedIn: 'root' })
export class AccountChangesService {
  private readonly accountSync = inject(AccountSyncService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);

  /**
   * Opens the page that links an account. Only a full session can link one: in a session without a password, the user
   * is asked to sign in first.
   */
  addServices(): void {
    this.tracking.segmentTrack('Add a New Service Clicked');
    if (this.tokens.isHEOTPUserLoggedIn()) return void this.askForSignIn();
    unlink.set('false');
    void this.navigator.forward(`/${RouteNames.addServices}`, undefined, { replaceUrl: true });
  }

  /**
   * Makes the back end look up the user's accounts again. Returns whether that worked, or undefined if the session has
   * ended.
   */
  syncAccounts(): Promise<boolean | undefined> {
    return this.loading.during('dashboard-6', () => this.accountSync.syncAccounts());
  }

  private askForSignIn(): Promise<void> {
    const texts = {
      title: this.translate.instant('ADD_SERVICES.ACCOUNT_LINK_ALERT.TITLE'),
      message: this.translate.instant('ADD_SERVICES.ACCOUNT_LINK_ALERT.MESSAGE'),
      cancel: 'CANCELAR',
      confirm: 'INGRESAR',
    };
    return this.sessionEnd.showLogoutConfirmationAlert(texts, true);
  }
}
