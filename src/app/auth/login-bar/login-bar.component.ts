import { NgComponentOutlet } from '@angular/common';
import { Component, booleanAttribute, inject, input, output } from '@angular/core';
import { idToken } from '@core/storage/stored-keys';
import { lateComponent } from '@core/ui/lazy-code';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { AuthHeaderComponent } from '@shared/auth-header/auth-header.component';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { SingleTapDirective } from '@shared/single-tap/single-tap.directive';

export type BackButtonIds = readonly [phone: string, desktop: string];

/** Bar with the back button, at the top of the pages for user name and password. */
@Component({
  selector: 'kelda-login-bar',
  templateUrl: './login-bar.component.html',
  styleUrl: './login-bar.component.scss',
  imports: [AuthHeaderComponent, NgComponentOutlet, NavigateWebBackComponent, SingleTapDirective],
})
export class LoginBarComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  /** True for a user who signed in without a password and is now asked for it. */
  protected readonly isSignedIn = Boolean(idToken.get());
  protected readonly header = lateComponent(
    () => import('@shared/header/header.component').then((m) => m.HeaderComponent),
    () => this.isSignedIn && this.isDesktop(),
  );

  /** Page that the back button opens if the app was started on this page. */
  readonly parent = input.required<string>();
  /** Ids of the back button on phones and on wide screens. */
  readonly backButtonIds = input<BackButtonIds>(['back', 'backClickedBtn']);
  /** True if the page handles the back button itself, by the output `back`. */
  readonly handlesBack = input(false, { transform: booleanAttribute });
  /** Shows the logo on wide screens, unless the page's content has one. */
  readonly showLogo = input(true);
  readonly back = output();

  goBack(): void {
    if (this.handlesBack()) this.back.emit();
    else if (this.page.getPreviousScreen() === '/') void this.navigator.backTo(this.parent());
    else this.page.navigateBack();
  }
}
