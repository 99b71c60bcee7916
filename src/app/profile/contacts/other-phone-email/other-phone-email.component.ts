/*
 * Shows the additional contacts and lets the user add or delete them. The list is computed from
 * the user that `UserReload` holds, so it changes when a reload brings a new user. A message
 * handed over by another page is shown on entry and also starts a reload. Deleting needs a
 * confirmation, and after the last contact is gone the user is sent back to the profile instead of
 * seeing an empty list.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { AlertsService } from '@core/ui/alerts.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { ProfileChangesService } from '../../profile-changes.service';
import { ProfileEditService } from '../../profile-edit.service';
import { UserMissingComponent, UserReload } from '../../user-reload';
import { type Contact, contactsOf } from '../contact-rules';
import { contactsHandOver } from '../hand-overs';

/** Lists the user's contacts besides the phone and e-mail address for signing in. */
@Component({
  selector: 'kelda-other-phone-email',
  imports: [IonButton, PageFrameComponent, TranslatePipe, UserMissingComponent],
  providers: [UserReload],
  templateUrl: './other-phone-email.component.html',
  styleUrl: './other-phone-email.component.scss',
})
export class OtherPhoneEmailComponent implements ViewWillEnter, ViewWillLeave {
  private readonly alerts = inject(AlertsService);
  private readonly changes = inject(ProfileChangesService);
  private readonly profileEdit = inject(ProfileEditService);
  private readonly navigator = inject(NavigatorService);
  private readonly reload = inject(UserReload);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * Undefined as long as there is no user, which differs from an empty list of a user without
   * contacts.
   */
  protected readonly contacts = computed(() => {
    const user = this.reload.user();
    const all = user && contactsOf(user);
    return all?.map((contact) => {
      // Counts within a kind, so two phones and an e-mail address get ids ending in "Phone0",
      // "Phone1" and "Email0". `indexOf` compares objects, not values, so even two equal numbers
      // get different ids.
      const place = all.filter(({ kind }) => kind === contact.kind).indexOf(contact);
      return { ...contact, id: `confirmationPopUp${contact.kind === 'phone' ? 'Phone' : 'Email'}${place}` };
    });
  });
  protected readonly onBackPress = () => this.profileEdit.returnToProfile();

  /**
   * Ionic keeps a page alive while another lies above it, so this hook also runs on the way back,
   * when the constructor doesn't. Without a hand-over nothing is reloaded.
   */
  ionViewWillEnter(): void {
    const received = this.navigator.received(contactsHandOver);
    if (!received) return;
    this.frame().show('success', this.translate.instant(received.message));
    void this.reload.load();
  }

  /**
   * The page may stay alive after the user leaves it. An alert that isn't hidden would still be
   * there on return.
   */
  ionViewWillLeave(): void {
    this.frame().hideAlert();
  }

  protected addOtherPhoneEmail(): void {
    this.tracking.segmentTrack('Additional Method Button Clicked', PROFILE_JOURNEY);
    const { profile, otherPhoneEmail, addOtherPhoneEmail } = RouteNames;
    void this.navigator.forward(`/${profile}/${otherPhoneEmail}/${addOtherPhoneEmail}`);
  }

  protected async confirmationPopUp(contact: Contact): Promise<void> {
    this.tracking.segmentTrack('Deleted Contact Button Clicked', PROFILE_JOURNEY);
    this.frame().hideAlert();
    const isSure = await this.alerts.confirms({
      header: 'PROFILE.OTHER_DELETE_TITLE',
      message: this.translate.instant('PROFILE.OTHER_DELETE_DETAIL', { phoneOrEmail: contact.value }),
      no: 'PROFILE.OTHER_DELETE_CANCLE',
      yes: 'PROFILE.OTHER_DELETE_ELIMINAR',
      deletes: true,
    });
    if (isSure) await this.deletePhoneOrEmail(contact);
  }

  private async deletePhoneOrEmail(contact: Contact): Promise<void> {
    // Determined before the removal, because a reload changes `contacts()`. It compares values,
    // since the list holds copies of the contacts.
    const others = this.contacts()?.filter(({ value }) => value !== contact.value);
    try {
      // A falsy result ends the deletion without a message, and the list keeps the contact.
      if (!(await this.profileEdit.run('other-phone-email-1', () => this.changes.removeContact(contact)))) return;
    } catch (failure) {
      this.profileEdit.reportFailure(failure);
      this.frame().show('error', this.translate.instant('PROFILE.OTHER_DELETE_ERROR'));
      // Reload the list, because the contact may have been removed on another device.
      return void this.reload.load({ quietly: true });
    }
    // With one contact in the list, `others` is empty and the page closes. With two, one is left
    // and the page stays open.
    if (!others?.length) return this.profileEdit.returnWithSuccess('PROFILE.DELETE_CONTACT_SUCCES');
    this.frame().show('success', this.translate.instant('PROFILE.DELETE_CONTACT_SUCCES'));
    // Until this reload ends, the list still shows the deleted contact.
    await this.reload.load();
  }
}
