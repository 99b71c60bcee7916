/*
 * Asks for one or two codes on the same page. The signal `destination` tells which one is due:
 * while it is undefined, a typed code goes to `check`, afterwards to `confirm`. For an additional
 * contact, `check` ends the work and returns to the list. For a sign-in contact it calls
 * `askForSecondCode`, which sets `destination` and empties the form. If the previous page has
 * already handed over a destination, the page starts with the second code.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { profileErrorSegment } from '@core/analytics/failure-fields';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { pageData } from '@core/ui/page-entry';
import { NavigatorService } from '@core/ui/navigator.service';
import { KeldaOnlyNumberDirective } from '@shared/forms/only-number.directive';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { ProfileChangesService } from '../../profile-changes.service';
import { ProfileEditService } from '../../profile-edit.service';
import { notVerified } from '../contact-rules';
import { contactVerificationHandOver, contactsHandOver } from '../hand-overs';

/**
 * `verification` and `added` are only the beginnings of event names. The methods below append "
 * Succeeded" or " Failed", so a change here renames two events.
 */
const words = {
  phone: {
    sent: 'PROFILE.SEGURIDAD_PHONE_DETAIL',
    done: 'PROFILE.PHONE_SUCCES',
    submitted: 'Phone Verification Submitted',
    verification: 'Additional Phone Verification',
    added: 'Added Phone',
  },
  email: {
    sent: 'PROFILE.SEGURIDAD_EMAIL_DETAIL',
    done: 'PROFILE.EMAIL_SUCCES',
    submitted: 'Mail Verification Code Submitted',
    verification: 'Additional Mail Verification',
    added: 'Added Email',
  },
};

/**
 * Verifies a phone or e-mail address by the one-time code that was sent to it. If it becomes the contact for signing
 * in, the user must also type a second code, which is sent to a contact that was verified earlier.
 */
@Component({
  selector: 'kelda-verify-phone-email',
  imports: [IonButton, KeldaOnlyNumberDirective, PageFrameComponent, ReactiveFormsModule, TranslatePipe],
  templateUrl: './verify-phone-email.component.html',
  styleUrl: './verify-phone-email.component.scss',
})
export class VerifyPhoneEmailComponent {
  private readonly changes = inject(ProfileChangesService);
  private readonly profileEdit = inject(ProfileEditService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * Has to stay above `destination`, which takes its first value from it.
   */
  protected readonly contact = pageData(contactVerificationHandOver)();
  /** Phone or e-mail address to which the second code was sent. Undefined while the page asks for the first code. */
  private readonly destination = signal(this.contact.destination);
  /**
   * Lists where the code went. For the first code that is the contact itself: the kind "phone"
   * with the value "3001234567" gives { phone: "3001234567" }, and the entry without an e-mail
   * address is filtered out. A destination with both a phone number and an e-mail address gives
   * two entries.
   */
  protected readonly sentTo = computed(() => {
    const { kind, value } = this.contact;
    const { phone, email } = this.destination() ?? { [kind]: value };
    return [
      { text: words.phone.sent, address: phone },
      { text: words.email.sent, address: email },
    ].filter(({ address }) => address);
  });

  /**
   * Accepts exactly six digits. The code stays a text, so zeros at its start aren't lost.
   */
  protected readonly verifyPhoneEmailForm = new FormGroup({
    otp: new FormControl('', {
      nonNullable: true,
      validators: [Validators.required, Validators.pattern(/^\d{6}$/)],
    }),
  });
  /**
   * Prevents the typed code from being sent to the back end twice, because the answer to the second request would
   * replace the first answer.
   */
  protected readonly press = new OnePress();

  protected verifyOtp(): void {
    const { valid, value } = this.verifyPhoneEmailForm.controls.otp;
    if (!valid) return;
    this.frame().hideAlert();
    void this.press.run(() => (this.destination() ? this.confirm(value) : this.check(value)));
  }

  /**
   * Runs through the same `OnePress` as `verifyOtp`. Both ways of sending return whether a code
   * went out, and the success message depends on that.
   */
  protected reSendOTP(): void {
    void this.press.run(async () => {
      this.frame().hideAlert();
      // For the second code, this repeats the whole request for the sign-in contact. It therefore
      // also empties the form and may change the destination.
      const isSent = await (this.destination() ? this.askForSecondCode() : this.sendAgain());
      if (isSent) this.frame().show('success', this.translate.instant('SALDO_TRANSFER.RE_SEND_SUCCESS'));
    });
  }

  private async check(code: string): Promise<void> {
    const { kind, value, isOtherFlow } = this.contact;
    const { submitted, verification } = words[kind];
    if (isOtherFlow) this.tracking.segmentTrack(submitted, PROFILE_JOURNEY);
    try {
      // After a falsy result the page stays on the first code, and neither success nor failure is
      // tracked.
      if (!(await this.profileEdit.run('verify-phone-email-1', () => this.changes.checkCode(kind, value, code))))
        return;
    } catch (failure) {
      this.tracking.segmentTrack(`${verification} Failed`, profileErrorSegment(failure));
      return this.profileEdit.returnWithError(notVerified[kind]);
    }
    this.tracking.segmentTrack(`${verification} Succeeded`, PROFILE_JOURNEY);
    // The result isn't needed, because `askForSecondCode` deals with its own failures. The page
    // stays open for the second code.
    if (!isOtherFlow) return void (await this.askForSecondCode());
    this.profileEdit.reportSuccess();
    const handOver = contactsHandOver.of({ message: 'PROFILE.OTHER_DELETE_SUCCES' });
    // Goes back to the list of contacts, which reloads itself when it receives this message and so
    // shows the new contact's state.
    await this.navigator.backTo(`/${RouteNames.profile}/${RouteNames.otherPhoneEmail}`, handOver);
  }

  /**
   * Requests the second code, which is needed to make the new contact the one for signing in. Returns whether the code
   * was sent.
   */
  private async askForSecondCode(): Promise<boolean> {
    const { kind, value } = this.contact;
    try {
      const request = () => this.changes.requestSignInName(kind, value);
      const destination = await this.profileEdit.run('verify-phone-email-2', request);
      // Without a destination the page stays at the code it was asking for.
      if (!destination) return false;
      // Switches the page to the second code: `sentTo` shows the new destination, and `verifyOtp`
      // now calls `confirm`.
      this.destination.set(destination);
      // Removes the earlier code, which would be wrong for the next request. The control returns
      // to an empty text, so the form is invalid until the user types again.
      this.verifyPhoneEmailForm.reset();
      return true;
    } catch (failure) {
      await this.failToAdd(failure);
      return false;
    }
  }

  /**
   * Sends the second code together with the new contact, not with the destination that received
   * the code.
   */
  private async confirm(code: string): Promise<void> {
    const { kind, value } = this.contact;
    try {
      const request = () => this.changes.confirmSignInName(kind, value, code);
      if (!(await this.profileEdit.run('verify-phone-email-3', request))) return;
    } catch (failure) {
      return this.failToAdd(failure);
    }
    this.tracking.segmentTrack(`${words[kind].added} Succeeded`, PROFILE_JOURNEY);
    await this.profileEdit.returnWithSuccess(words[kind].done);
  }

  private async sendAgain(): Promise<boolean> {
    const { kind, value } = this.contact;
    try {
      // Only an exact true counts as sent. If `run` ends with any other result, no success message
      // appears.
      return (await this.profileEdit.run('verify-phone-email-4', () => this.changes.sendCode(kind, value))) === true;
    } catch {
      await this.profileEdit.returnWithError(notVerified[kind]);
      // Keeps `reSendOTP` from showing its success message after the error.
      return false;
    }
  }

  /**
   * Shared end of `askForSecondCode` and `confirm`. The contact itself has passed its verification
   * by then, and only its use for signing in has failed, so the event is "Added Phone Failed" or
   * "Added Email Failed" and not one of the verification events.
   */
  private async failToAdd(failure: unknown): Promise<void> {
    const { kind } = this.contact;
    this.tracking.segmentTrack(`${words[kind].added} Failed`, profileErrorSegment(failure));
    this.profileEdit.reportFailure(failure);
    await this.profileEdit.returnWithError(notVerified[kind]);
  }
}
