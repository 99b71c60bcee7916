import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AccountSyncService } from '@core/linked-accounts/account-sync.service';
import { DELETE_USER_JOURNEY, PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { DataEventsService } from '@core/events/data-events.service';
import { RouteNames } from '@core/names/routes';
import { SETTINGS } from '@core/settings';
import { profileHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageService } from '@core/ui/page.service';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { UserMissingComponent, UserReload } from '../user-reload';
import { type ProfileRow, profileRows } from './profile-rows';

const dashboard = `/${RouteNames.dashboard}`;

/** Page with the data of the signed-in user. A press on an entry opens the page that changes it. */
@Component({
  selector: 'kelda-profile',
  imports: [NgTemplateOutlet, PageFrameComponent, TranslatePipe, UserMissingComponent],
  providers: [UserReload],
  templateUrl: './profile.component.html',
  styleUrl: './profile.component.scss',
})
export class ProfileComponent implements ViewWillEnter, ViewWillLeave {
  private readonly accountSync = inject(AccountSyncService);
  private readonly country = inject(SETTINGS).countryCode;
  private readonly dataEvents = inject(DataEventsService);
  private readonly isDesktop = inject(LayoutService).isDesktop;
  private readonly loading = inject(LoadingService);
  private readonly menu = inject(ProfileMenuService);
  private readonly navigator = inject(NavigatorService);
  private readonly page = inject(PageService);
  private readonly reload = inject(UserReload);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  /** True if a deep link requests the list of the user's identity documents. */
  private readonly goToViewDocument = toSignal(this.dataEvents.getDataEvent('GOTO_DOCUMENT_LIST'));
  private readonly isRead = signal(false);
  private isEntered = false;
  private goToDashboard = false;

  protected readonly rows = computed(() => {
    const user = this.reload.user();
    return user && profileRows(user, this.country);
  });

  constructor() {
    // Use an effect, because the deep link may arrive while the page is already open.
    effect(() => {
      if (this.isRead() && this.goToViewDocument()) untracked(() => this.viewDocuments());
    });
  }

  ionViewWillEnter(): void {
    void this.enter();
  }

  ionViewWillLeave(): void {
    this.dataEvents.setDataEvent('GOTO_DOCUMENT_LIST', null);
    this.frame().hideAlert();
  }

  protected readonly onBackPress = (): void => {
    if (this.isDesktop()) return void this.navigator.backTo(dashboard);
    this.menu.backToMenu(this.goToDashboard ? () => this.navigator.root(dashboard) : undefined);
    this.goToDashboard = false;
  };

  protected open({ event, page }: Pick<ProfileRow, 'event' | 'page'>, journey = PROFILE_JOURNEY): void {
    this.tracking.segmentTrack(event, journey);
    void this.navigator.forward(`/${RouteNames.profile}/${page}`);
  }

  protected deleteAccount(): void {
    this.open({ event: 'Delete User Selected', page: RouteNames.delete_account }, DELETE_USER_JOURNEY);
  }

  private async enter(): Promise<void> {
    const received = this.navigator.received(profileHandOver);
    if (received?.goToDashboard) this.goToDashboard = true;
    if (received?.alert) this.frame().show(received.alert.type, this.translate.instant(received.alert.text));
    if (this.isEntered && !received && !this.goToViewDocument()) return;
    this.isEntered = true;
    this.isRead.set(false);

    // If the previous page has passed data to this one, it may have changed the profile: block taps until the new
    // profile has loaded. Otherwise load the profile in the background.
    const isKnown = await this.reload.load({ quietly: !received });
    if (isKnown === undefined) return;
    const fields = this.tracking.getSegmentObjectForProfile();
    if (isKnown) this.tracking.segmentTrack('Profile Loaded', fields, 'user');
    else this.tracking.segmentTrack('Profile Load Failed', {}, 'nobody');
    if (received?.synchronise) await this.loading.during('profile-1', () => this.accountSync.syncAccounts());
    this.isRead.set(true);
  }

  /**
   * Opens the list of identity documents for a deep link. If another page covers the profile, the list opens when the
   * user returns to the profile.
   */
  private viewDocuments(): void {
    if (this.page.getPageName() !== RouteNames.profile) return;
    this.dataEvents.setDataEvent('GOTO_DOCUMENT_LIST', null);
    const row = this.rows()?.find(({ page }) => page === RouteNames.viewDocument);
    if (row) this.open(row);
  }
}
