/*
 * Lets the user end all sessions with one button and reports the outcome in the page frame. A
 * press runs as a single guarded task: it clears the old message, tracks the attempt, calls the
 * session service under the loading indicator and then shows success or an error. If the service
 * returns no result, the page shows nothing. The page itself neither clears the current session
 * nor navigates away.
 */
import { Component, inject, viewChild } from '@angular/core';
import type { ViewWillLeave } from '@ionic/angular/common';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { LoadingService } from '@core/ui/loading.service';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { SessionSecurityService } from './session-security.service';

const fields = { logout_method: 'global logout', journey: 'login' };

/** Page that ends the user's sessions on all devices. The current session continues until its token expires. */
@Component({
  selector: 'kelda-global-logout',
  imports: [PageFrameComponent, TranslatePipe],
  template: `
    <kelda-page-frame title="GLOBAL_LOGOUT.LOGOUT_TITLE">
      <h2>{{ 'GLOBAL_LOGOUT.LOGOUT_SUBTITLE' | translate }}</h2>
      <h3>{{ 'GLOBAL_LOGOUT.CONTENT_TITLE' | translate }}</h3>
      <p>{{ 'GLOBAL_LOGOUT.CONTENT' | translate }}</p>
      <p class="muted">{{ 'GLOBAL_LOGOUT.CONTENT_FOOTER' | translate }}</p>
      <div class="card-actions">
        <button type="button" id="globalLogoutButtonClick" class="link-button" (click)="doGlobalLogout()">
          {{ 'GLOBAL_LOGOUT.LOGOUT_BUTTON_TITLE' | translate }}
        </button>
      </div>
    </kelda-page-frame>
  `,
  styles: `
    h2 {
      color: var(--color-muted);
      font-size: var(--text-small);
    }

    .muted {
      font-size: var(--text-small);
    }

    .link-button {
      margin-inline-start: auto;
    }
  `,
})
export class GlobalLogoutComponent implements ViewWillLeave {
  private readonly loading = inject(LoadingService);
  private readonly sessions = inject(SessionSecurityService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);
  /**
   * One instance for the life of the page, because it has to remember between clicks whether a
   * press is still being handled.
   */
  private readonly press = new OnePress();

  ionViewWillLeave(): void {
    // Ionic can keep the page alive, so an old message would otherwise greet the user on the next
    // visit.
    this.frame().hideAlert();
  }

  protected doGlobalLogout(): Promise<void> {
    return this.press.run(async () => {
      // A second attempt starts without the message of the first, so an old success cannot be
      // mistaken for the new outcome.
      this.frame().hideAlert();
      this.tracking.segmentTrackWithAccountDetails('Logout Attempted', fields);
      try {
        // Without a result, only 'Logout Attempted' is tracked. The success event and message need
        // a truthy result.
        if (!(await this.loading.during('global-logout-1', () => this.sessions.endAllSessions()))) return;
      } catch {
        // Any failure gets the same text, and the return skips the success steps below.
        return this.frame().show('error', this.translate.instant('GLOBAL_LOGOUT.ERROR_MESSAGE'));
      }
      this.tracking.segmentTrackWithAccountDetails('Logout Succeeded', fields);
      this.frame().show('success', this.translate.instant('GLOBAL_LOGOUT.SUCCESS_MESSAGE'));
    });
  }
}
