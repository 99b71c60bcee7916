import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { AccountSwitchService } from '@core/linked-accounts/account-switch.service';
import { EXPRESS_LOGIN_BACK_CLICKED } from '@core/names/routes';
import { DataService } from '@core/state/data.service';
import { SessionEndService } from '@core/session/session-end.service';
import { LayoutService } from '@core/ui/layout.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { HelpButtonComponent } from '../header/help-button.component';
import { LogoComponent } from '../header/logo.component';
import { NotificationBellComponent } from '../header/notification-bell.component';
import { ProfileButtonComponent } from '../header/profile-button.component';
import { WebTopHeaderComponent } from '../header/web-top-header.component';
import { SingleTapDirective } from '../single-tap/single-tap.directive';
import { accountImage } from './account-image';
import { AccountsDrawerService } from './accounts-drawer.service';

/**
 * Header of signed-in pages. It shows either the open account, with a button that lists the other accounts, or the
 * page's title. Each page creates its own header, so the state that all headers share is kept in services.
 */
@Component({
  selector: 'kelda-tabheader',
  imports: [
    HelpButtonComponent,
    LogoComponent,
    NotificationBellComponent,
    ProfileButtonComponent,
    TranslatePipe,
    SingleTapDirective,
    WebTopHeaderComponent,
  ],
  templateUrl: './tabheader.component.html',
  styleUrls: ['../header/app-bar.scss', './tabheader.component.scss'],
})
export class TabheaderComponent {
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly sessionEnd = inject(SessionEndService);
  protected readonly drawer = inject(AccountsDrawerService);

  /** Shows a back arrow, except in the desktop layout. */
  readonly shouldShowBackButton = input<boolean>();
  /** Address that the back arrow opens. By default it opens the previous page. */
  readonly previousRoute = input<string>();
  /** Shows the page's title, or nothing, instead of the account. */
  readonly showSimpleHeader = input(false, { transform: booleanAttribute });
  readonly hideSimpleHeaderForDesktop = input<boolean>();
  readonly titleHeader = input<string>();
  readonly isTranslationRequired = input<boolean>();
  readonly hidden = input<boolean>();

  protected readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly selectedItem = inject(DataService).selectedAccount;
  protected readonly canShowHeaderTitle = computed(
    () => this.showSimpleHeader() && !(this.isDesktop() && this.hideSimpleHeaderForDesktop()),
  );
  protected readonly getImageType = accountImage;

  constructor() {
    // Create `AccountSwitchService` on every page that has this header, because the service must receive the events that
    // request another account.
    inject(AccountSwitchService);
  }

  protected onBackPress(): void {
    const route = this.previousRoute();
    if (route === EXPRESS_LOGIN_BACK_CLICKED) void this.sessionEnd.clearSession();
    else if (route) void this.navigator.backTo(route);
    else this.page.navigateBack();
  }
}
