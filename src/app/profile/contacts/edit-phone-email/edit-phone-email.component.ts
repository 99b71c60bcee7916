/*
 * Takes a phone number or an e-mail address and starts its verification. The flow from the route's
 * data selects the texts, validators and input type, and for "other" the typed text decides the
 * kind. A new contact is added first, then a code is sent to it, and then the page for typing the
 * code opens with the contact as its hand-over. A contact that is already verified skips these
 * steps: the page requests at once that it may be used for signing in.
 */
import { Component, inject, viewChild } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { NavigatorService } from '@core/ui/navigator.service';
import { ShortFormComponent } from '@shared/forms/short-form.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { type CodeDestination, ProfileChangesService } from '../../profile-changes.service';
import { ProfileEditService } from '../../profile-edit.service';
import { type ContactKind, type ProfileFlow, contactValidators, kindOf, notVerified } from '../contact-rules';
import { contactVerificationHandOver } from '../hand-overs';

/**
 * `satisfies` makes the compiler demand an entry for each flow, while `as const` keeps the exact
 * texts as types.
 */
const words = {
  phone: { title: 'PROFILE.MOBILE', label: 'PROFILE.PHONE', event: 'Add Phone Button Clicked' },
  email: { title: 'PROFILE.EMAIL', label: 'PROFILE.EMAIL_LABLE', event: 'Add Email Button Clicked' },
  other: {
    title: 'PROFILE.OTHER_ADD_TITLE',
    label: 'PROFILE.OTHER_ADD_LABLE',
    event: 'Additional Method Submitted',
  },
} as const satisfies Record<ProfileFlow, object>;

/** Page that adds a phone or e-mail address. The next page verifies by a one-time code that it belongs to the user. */
@Component({
  selector: 'kelda-edit-phone-email',
  imports: [PageFrameComponent, ShortFormComponent, TranslatePipe],
  templateUrl: './edit-phone-email.component.html',
})
export class EditPhoneEmailComponent {
  private readonly changes = inject(ProfileChangesService);
  private readonly country = inject(CountryService);
  private readonly profileEdit = inject(ProfileEditService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * Has to stay above `words`, the form and `fields`, which read it while the page is created. The
   * compiler can't check route data: a route without a `flow` leaves `words` undefined, and
   * reading its label then throws.
   */
  protected readonly flow: ProfileFlow = inject(ActivatedRoute).snapshot.data['flow'];
  protected readonly words = words[this.flow];
  protected readonly editPhoneEmailForm = new FormGroup({
    phoneOrEmail: new FormControl('', {
      nonNullable: true,
      validators: contactValidators(this.flow, this.country.countryCode),
    }),
  });
  /**
   * Only the "phone" flow gets the keypad for numbers, because an entry in the "other" flow may
   * need letters.
   */
  protected readonly fields = [
    {
      id: 'phoneOrEmail',
      label: this.words.label,
      type: this.flow === 'phone' ? 'tel' : 'email',
      autocomplete: this.flow === 'phone' ? 'tel-national' : 'email',
    },
  ] as const;
  protected readonly onBackPress = () => this.profileEdit.returnToProfile();

  protected readonly onSubmitEditPhoneEmailForm = async (): Promise<void> => {
    const { phoneOrEmail } = this.editPhoneEmailForm.getRawValue();
    const kind = kindOf(this.flow, phoneOrEmail);
    // This value, not the typed text, goes into every later request and into the hand-over, so
    // that all steps speak of the same contact.
    const value = kind === 'phone' ? this.country.getCurrentPhoneNumber(phoneOrEmail) : phoneOrEmail;
    this.frame().hideAlert();
    // Has to come before `addContact`, because a verified contact needs neither adding nor a first
    // code.
    if (this.changes.isVerified(kind, value)) return this.signInWith(kind, value);

    this.tracking.segmentTrack(this.words.event, PROFILE_JOURNEY);
    try {
      if (!(await this.profileEdit.run('edit-phone-email', () => this.changes.addContact(kind, value)))) return;
    } catch (failure) {
      this.profileEdit.reportFailure(failure);
      // Adding failed, so the page stays open and the user can correct the entry.
      return this.frame().show('error', this.translate.instant(notVerified[kind]));
    }
    // Separate from the first `try`, because the contact has been added by now. A failure here
    // leaves the page, since submitting the form again would add the contact once more.
    try {
      if (await this.profileEdit.run('edit-phone-email-1', () => this.changes.sendCode(kind, value)))
        await this.verify(kind, value);
    } catch {
      await this.profileEdit.returnWithError(notVerified[kind]);
    }
  };

  /** Requests that the user may sign in with a contact that is already verified. */
  private async signInWith(kind: ContactKind, value: string): Promise<void> {
    try {
      const request = () => this.changes.requestSignInName(kind, value);
      const destination = await this.profileEdit.run('edit-phone-email-2', request);
      // The destination is where the second code went. Handing it over makes the next page skip
      // the first code.
      if (destination) await this.verify(kind, value, destination);
    } catch (failure) {
      this.profileEdit.reportFailure(failure);
      await this.profileEdit.returnWithError(notVerified[kind]);
    }
  }

  /**
   * Opens the page for typing the code. Without a `destination` that page asks for the first code,
   * with one it asks for the second. `isOtherFlow` comes from the flow and not from the kind,
   * because a phone number can be added in either flow.
   */
  private async verify(kind: ContactKind, value: string, destination?: CodeDestination): Promise<void> {
    const page = kind === 'phone' ? RouteNames.verifyPhone : RouteNames.verifyEmail;
    const isOtherFlow = this.flow === 'other';
    const contact = contactVerificationHandOver.of({ kind, value, isOtherFlow, destination });
    await this.navigator.forward(`/${RouteNames.profile}/${page}`, contact);
  }
}
