import { Component, inject, input } from '@angular/core';
import { ZendeskService } from '@core/help/zendesk.service';
import { LogoComponent } from '../header/logo.component';

/** Header of the desktop pages that users see before they sign in. */
@Component({
  selector: 'kelda-auth-header',
  imports: [LogoComponent],
  template: `
    <header>
      @if (showLogo()) {
        <kelda-logo />
      }
      <button
        type="button"
        id="showFAQBtn"
        class="icon-button"
        aria-label="Ayuda para ingresar"
        (click)="showFAQLogin()"
      >
        <img src="assets/imgs/help.svg" alt="" />
      </button>
    </header>
  `,
  styles: `
    header {
      display: flex;
      align-items: center;
      min-height: 60px;
      padding: env(safe-area-inset-top) var(--page-inset) 0;
      background: var(--color-primary);
      color: var(--color-on-primary);
    }

    button {
      margin-inline-start: auto;
    }
  `,
})
export class AuthHeaderComponent {
  private readonly help = inject(ZendeskService);
  /** Whether to show the logo: false on pages whose content begins with one. */
  readonly showLogo = input(true);

  protected showFAQLogin(): void {
    void this.help.showFAQLogin();
  }
}
