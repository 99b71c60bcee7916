/*
 * Draws a button that passes each press on to the shared menu service. That service decides
 * whether the button is shown at all, and whether a press opens the menu or only renews an expired
 * token. `aria-expanded` follows the service's `isOpen`.
 */
import { Component, inject } from '@angular/core';
import { UserInfoService } from '@core/session/user-info.service';
import { ProfileMenuService } from './profile-menu.service';

/** Button that opens the side menu. On wide windows it also greets the user. */
@Component({
  selector: 'kelda-profile-button',
  template: `
    @if (menu.isOffered()) {
      <button
        type="button"
        id="openDrawer"
        class="icon-button"
        aria-haspopup="dialog"
        [attr.aria-expanded]="menu.isOpen()"
        (click)="menu.openDrawer()"
      >
        <img src="assets/imgs/profile.svg" alt="Mi perfil" />
        <span class="greeting">Hola{{ displayName() ? ', ' + displayName() : '' }}</span>
      </button>
    }
  `,
  styles: `
    .greeting {
      display: none;
    }

    @media (min-width: 769px) {
      .greeting {
        display: inline;
      }
    }
  `,
  styleUrl: './header-button.scss',
  host: { class: 'always-usable' },
})
export class ProfileButtonComponent {
  protected readonly menu = inject(ProfileMenuService);
  /**
   * While the name is empty, the template shows a plain "Hola" without the comma.
   */
  protected readonly displayName = inject(UserInfoService).displayName;
}
