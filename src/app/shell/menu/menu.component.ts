import { Component, computed, inject } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { TrackingService } from '@core/analytics/tracking.service';
import { countryRules } from '@core/names/countries';
import { RouteNames } from '@core/names/routes';
import { MenuService } from '@core/session/menu.service';
import { SessionEndService } from '@core/session/session-end.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { NotificationsService } from '@core/analytics/notifications.service';
import { CountBadgeComponent } from '@shared/header/count-badge.component';
import { BusinessUsersService } from './business-users.service';

interface Entry {
  id: string;
  text: string;
  icon: string;
  isShown: boolean;
  count?: number;
  open: (event: Event) => void;
}

const pictures = 'assets/imgs/menu-list-imgs';

/**
 * Entries of the side menu. They are created again each time the menu opens. A click on any of them closes the menu,
 * except on those that show an alert above it.
 */
@Component({
  selector: 'kelda-menu',
  imports: [CountBadgeComponent],
  templateUrl: './menu.component.html',
  styleUrl: './menu.component.scss',
})
export class MenuComponent {
  private readonly businessUsers = inject(BusinessUsersService);
  private readonly configuration = inject(AppConfigurationService);
  protected readonly reading = inject(ReadingService);
  private readonly menuService = inject(MenuService);
  private readonly navigator = inject(NavigatorService);
  private readonly notifications = inject(NotificationsService);
  private readonly router = inject(Router);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly unviewedCards = inject(EngagementService).unviewedCardCount;
  private readonly hasNoPassword = inject(TokensService).isHEOTPUserLoggedIn();

  protected readonly appVersion = this.settings.appVersion;
  protected readonly build = ['', 'prod'].includes(this.settings.releaseEnv.toLowerCase())
    ? undefined
    : this.settings.buildNumber;

  protected readonly entries = computed(() => this.allEntries().filter((entry) => entry.isShown));

  protected logout(): void {
    void this.menuService.doAuth0Logout();
  }

  private allEntries(): Entry[] {
    return [
      {
        id: 'notification',
        text: 'Centro de notificaciones',
        icon: 'assets/imgs/notification.png',
        isShown: this.configuration.getConfigApiEnableStatusByKey('notification_center') === true,
        count: this.unviewedCards(),
        open: () => void this.notifications.navigateToNotifications(),
      },
      {
        id: 'onModifyProfile',
        text: 'Modificar perfil',
        icon: `${pictures}/user-icon/modify-profile.svg`,
        isShown: true,
        open: (event) => this.onModifyProfile(event),
      },
      {
        id: 'onClickUser',
        text: this.translate.instant('USERS.USUARIOS'),
        icon: `${pictures}/roles/users.png`,
        isShown: this.settings.enableUserRoles !== 'false',
        open: () => this.onClickUser(),
      },
      {
        id: 'onGlobalLogout',
        text: 'Seguridad',
        icon: `${pictures}/global-logout-icons/profile-icons-modify-profile.png`,
        isShown: true,
        open: (event) => this.onGlobalLogout(event),
      },
      {
        id: 'privacy',
        text: 'Privacidad',
        icon: `${pictures}/global-logout-icons/Shield_Check.png`,
        isShown: countryRules[this.settings.countryCode].features.includes('networkMeasurement'),
        open: () => this.goToPrivacy(),
      },
      {
        id: 'gotTologin',
        text: this.translate.instant('LOGIN.LOGIN_WITH_PASSWORD'),
        icon: 'assets/imgs/at.svg',
        isShown: this.hasNoPassword,
        open: (event) => this.goToLoginWithEmail(event),
      },
    ];
  }

  private onModifyProfile(event: Event): void {
    if (this.hasNoPassword) return this.askForPassword(event);
    const page = `/${RouteNames.profile}`;
    if (this.router.url === page) return;
    this.tracking.segmentTrackWithAccountDetails('Profile Modify Clicked', this.tracking.getSegmentObjectForProfile());
    this.open(page);
  }

  private onGlobalLogout(event: Event): void {
    if (this.hasNoPassword) return this.askForPassword(event);
    this.open(`/${RouteNames.seguridad}`);
  }

  private onClickUser(): void {
    this.tracking.segmentTrack('Menu Item Clicked', { journey: 'user interface', flag: 'Usuarios' });
    void this.businessUsers.open();
  }

  private goToPrivacy(): void {
    this.tracking.segmentTrack('Privacy Item Clicked', { journey: 'user interface' });
    this.open(`/${RouteNames.privacidad}`);
  }

  private goToLoginWithEmail(event: Event): void {
    event.stopPropagation();
    const text = (key: string): string => this.translate.instant(`LOGIN.${key}`);
    const texts = {
      title: text('LOGIN_WITH_PASSWORD'),
      message: text('MESSAGE'),
      cancel: text('CANCEL'),
      confirm: text('OK'),
    };
    void this.sessionEnd.showLogoutConfirmationAlert(texts, true);
  }

  private askForPassword(event: Event): void {
    event.stopPropagation();
    void this.sessionEnd.restrictModifyProfileFeature();
  }

  private open(page: string): void {
    if (this.router.url !== page) void this.reading.during(() => this.navigator.forward(page));
  }
}
