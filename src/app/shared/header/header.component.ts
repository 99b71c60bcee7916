import { Component, inject } from '@angular/core';
import { LayoutService } from '@core/ui/layout.service';
import { HelpButtonComponent } from './help-button.component';
import { LogoComponent } from './logo.component';
import { NotificationBellComponent } from './notification-bell.component';
import { ProfileButtonComponent } from './profile-button.component';
import { WebTopHeaderComponent } from './web-top-header.component';

/**
 * Header of pages that belong to no particular account, such as the list of accounts. Its content is the page's title:
 * `<kelda-header>Hola, Ana</kelda-header>`.
 */
@Component({
  selector: 'kelda-header',
  imports: [
    HelpButtonComponent,
    LogoComponent,
    NotificationBellComponent,
    ProfileButtonComponent,
    WebTopHeaderComponent,
  ],
  templateUrl: './header.component.html',
  styleUrls: ['./app-bar.scss', './header.component.scss'],
})
export class HeaderComponent {
  protected readonly isDesktop = inject(LayoutService).isDesktop;
}
