import { Component, Injectable, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UserInfoService } from '@core/session/user-info.service';
import { ReadingService } from '@core/ui/reading.service';
import { OutlineComponent } from '@shared/outline/outline.component';

/** The user as a page shows them, which provides this for itself: read anew after a change, and never older than that. */
@Injectable()
export class UserReload {
  private readonly reading = inject(ReadingService);
  private readonly users = inject(UserInfoService);

  readonly hasFailed = signal(false);
  readonly user = computed(() => (this.hasFailed() ? undefined : this.users.userInfo()?.digitalIdentity));

  /** Says whether it went well; nothing when the session ended meanwhile. `quietly`: what is shown will do until then. */
  async now({ quietly = false } = {}): Promise<boolean | undefined> {
    const read = () => this.users.fetchUserInfo();
    const isKnown = await (quietly ? read() : this.reading.during(read));
    this.hasFailed.set(isKnown === false);
    return isKnown;
  }
}

/** Stands in place of the page's user while they aren't known. */
@Component({
  selector: 'kelda-user-missing',
  imports: [OutlineComponent, TranslatePipe],
  template: `
    @if (reload.hasFailed()) {
      <p role="alert">{{ 'ERROR_MESSAGES.DEFAULT_ERROR_MSG' | translate }}</p>
      <button type="button" class="link-button" id="reloadUser" (click)="reload.now()">
        {{ 'OFFLINE_SCREEN.BUTTON' | translate }}
      </button>
    } @else {
      <kelda-outline />
    }
  `,
  styles: ':host { display: block; text-align: center; }',
})
export class UserMissingComponent {
  protected readonly reload = inject(UserReload);
}
