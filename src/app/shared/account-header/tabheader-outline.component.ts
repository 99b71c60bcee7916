/*
 * Draws the header while an account is being opened, from the little that is known about it. With
 * an account it shows icon, label and number as plain content hidden from screen readers. Without
 * one it shows the logo, which the desktop layout shows in both cases.
 */
import { Component, inject, input } from '@angular/core';
import type { UserAccount } from '@core/records/account';
import { LayoutService } from '@core/ui/layout.service';
import { HelpButtonComponent } from '../header/help-button.component';
import { LogoComponent } from '../header/logo.component';
import { ProfileButtonComponent } from '../header/profile-button.component';
import { WebTopHeaderComponent } from '../header/web-top-header.component';
import { accountImage } from './account-image';

/** Header of an account that is about to open. Help and menu work already, but the account can't be pressed yet. */
@Component({
  selector: 'kelda-tabheader-outline',
  imports: [HelpButtonComponent, LogoComponent, ProfileButtonComponent, WebTopHeaderComponent],
  template: `
    @if (isDesktop()) {
      <kelda-web-top-header />
    }
    <header>
      @if (isDesktop() || !account()) {
        <kelda-logo />
      }
      @if (account(); as account) {
        <span class="account" aria-hidden="true">
          <img class="icon" [src]="getImageType(account)" alt="" />
          <span class="label">
            <span>{{ account.displayLabel || account.planName }}</span>
            <strong>{{ account.displayId }}</strong>
          </span>
          <img class="icon" src="assets/imgs/web-down-arrow.svg" alt="" />
        </span>
      }
      @if (!isDesktop()) {
        <div class="end">
          <kelda-help-button />
          <kelda-profile-button />
        </div>
      }
    </header>
  `,
  styleUrls: ['../header/app-bar.scss', './tabheader.component.scss'],
})
export class TabheaderOutlineComponent {
  /**
   * A signal that the template calls, so the header changes with the layout.
   */
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  /**
   * Makes the imported function available to the template, which can only use members of the
   * class.
   */
  protected readonly getImageType = accountImage;
  /**
   * Optional. If the label is missing or empty, the plan name takes its place.
   */
  readonly account = input<UserAccount>();
}
