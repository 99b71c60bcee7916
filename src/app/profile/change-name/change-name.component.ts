/*
 * Edits the user's first and last name in a form that starts with the names from the session. A
 * submission trims both names and hands the change to `ProfileEditService.run`, whose result
 * decides what follows: a falsy one leaves the page as it is, and a truthy one leads back with a
 * success message. A failure shows an alert above the form, which keeps the typed names for
 * another attempt.
 */
import { Component, inject, viewChild } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { TranslateService } from '@ngx-translate/core';
import { profileErrorSegment } from '@core/analytics/failure-fields';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { noWhitespaceValidator } from '@core/format/validators';
import { UserInfoService } from '@core/session/user-info.service';
import { ShortFormComponent } from '@shared/forms/short-form.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { ProfileChangesService } from '../profile-changes.service';
import { ProfileEditService } from '../profile-edit.service';

/**
 * Used both by the validator and by the fields' `maxLength`, so that the input and the check
 * agree. Spaces at the ends count too, because the names are trimmed only on submission.
 */
const LONGEST = 120;
const name = (start = '') =>
  new FormControl(start, {
    nonNullable: true,
    validators: [Validators.required, noWhitespaceValidator, Validators.maxLength(LONGEST)],
  });

/** Page that changes the user's first and last name. */
@Component({
  selector: 'kelda-change-name',
  imports: [PageFrameComponent, ShortFormComponent],
  templateUrl: './change-name.component.html',
})
export class ChangeNameComponent {
  private readonly changes = inject(ProfileChangesService);
  private readonly profileEdit = inject(ProfileEditService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  /**
   * Read once when the page is created. It has to stand before the form, whose start values come
   * from it.
   */
  private readonly user = inject(UserInfoService).userInfo();
  private readonly frame = viewChild.required(PageFrameComponent);

  /**
   * The ids equal the names of the controls in the form below. Change them together.
   */
  protected readonly fields = [
    { id: 'firstName', label: 'PROFILE.NOMBRE', autocomplete: 'given-name', maxLength: LONGEST },
    { id: 'lastName', label: 'PROFILE.APELLIDOS', autocomplete: 'family-name', maxLength: LONGEST },
  ] as const;
  protected readonly changeNameForm = new FormGroup({
    firstName: name(this.user?.firstName),
    lastName: name(this.user?.lastName),
  });
  protected readonly onBackPress = () => this.profileEdit.returnToProfile();

  protected readonly onSubmitChangeNameForm = async (): Promise<void> => {
    const { firstName, lastName } = this.changeNameForm.getRawValue();
    const rename = () => this.changes.rename(firstName.trim(), lastName.trim());
    this.tracking.segmentTrack('Save Name Button Clicked', PROFILE_JOURNEY);
    this.frame().hideAlert();
    try {
      // A falsy result means that the name wasn't confirmed as changed, so neither success nor
      // failure is tracked.
      if (!(await this.profileEdit.run('change-name-1', rename))) return;
      await this.profileEdit.returnWithSuccess('PROFILE.NAME_SUCCES');
      this.tracking.segmentTrack('Name Update Succeeded', PROFILE_JOURNEY);
    } catch (failure) {
      this.frame().show('error', this.translate.instant('PROFILE.NAME_ERROR'));
      this.tracking.segmentTrack('Name Update Failed', profileErrorSegment(failure));
    }
  };
}
