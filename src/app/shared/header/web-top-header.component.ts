import { Component, inject } from '@angular/core';
import { ZendeskService } from '@core/help/zendesk.service';
import { UserInfoService } from '@core/session/user-info.service';
import { SETTINGS } from '@core/settings';
import { ProfileMenuService } from './profile-menu.service';

/**
 * Dark bar at the top of desktop pages, above the header. It contains the links to help and the button of the side
 * menu.
 */
@Component({
  selector: 'kelda-web-top-header',
  templateUrl: './web-top-header.component.html',
  styleUrl: './web-top-header.component.scss',
  host: { class: 'always-usable' },
})
export class WebTopHeaderComponent {
  protected readonly displayName = inject(UserInfoService).displayName;
  protected readonly help = inject(ZendeskService);
  protected readonly menu = inject(ProfileMenuService);
  protected readonly portalUrl = inject(SETTINGS).portalUrl;
}
