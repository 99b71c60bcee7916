import { Component, Injectable, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { UserInfoService } from '@core/session/user-info.service';
import { ReadingService } from '@core/ui/reading.service';
import { OutlineComponent } from '@shared/outline/outline.component';

/**
 * Loads the user's data for a page, so that the page shows the state after the last change. Each page provides its own
 * instance.
 */
@Injectable()
export class UserReload {
  private readonly reading = inject(ReadingService);
  private readonly users = inject(UserInfoService);

  readonly hasFailed = signal(false);
  readonly user = computed(() => (this.hasFailed() ? undefined : this.users.userInfo()?.digitalIdentity));

  /**
   * Loads the user's data. Returns whether that succeeded, or undefined if the session has ended meanwhile. `quietly`
   * loads in the background, because the current data can still be shown.
   */
  async load({ quietly = false } = {}): Promise<boolean | undefined> {
    const read = () => this.users.fetchUserInfo();
    const isKnown = await (quietly ? read() : this.reading.during(read));
    this.hasFailed.set(isKnown === false);
    return isKnown;
  }
}

/** Shows a placeholder instead of the user's data while they load, and a message if they can't be loaded. */
@Component({
  selector: 'kelda-user-missing',
  imports: [OutlineComponent, TranslatePipe],
  template: `
    @if (reload.hasFailed()) {
      <p role="alert">{{ 'ERROR_MESSAGES.DEFAULT_ERROR_MSG' | translate }}</p>
      <button type="button" class="link-button" id="reloadUser" (click)="reload.load()">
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
