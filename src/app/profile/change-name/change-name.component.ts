import { Component, inject, viewChild } from '@angular/core';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import type { ViewWillEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { profileErrorSegment } from '@core/analytics/failure-fields';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { noWhitespaceValidator } from '@core/format/validators';
import { UserInfoService } from '@core/session/user-info.service';
import { PageTitles } from '@core/ui/page-titles';
import { PageService } from '@core/ui/page.service';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { leaveField } from '@shared/forms/leave-field';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { ProfileChangesService } from '../profile-changes.service';
import { ProfileEditService } from '../profile-edit.service';

const LONGEST = 120;
const name = (start = '') =>
  new FormControl(start, {
    nonNullable: true,
    validators: [Validators.required, noWhitespaceValidator, Validators.maxLength(LONGEST)],
  });

/** The user's names, as the operator keeps them. */
@Component({
  selector: 'kelda-change-name',
  imports: [FormFieldComponent, IonButton, PageFrameComponent, ReactiveFormsModule, TranslatePipe],
  templateUrl: './change-name.component.html',
})
export class ChangeNameComponent implements ViewWillEnter {
  private readonly changes = inject(ProfileChangesService);
  private readonly edit = inject(ProfileEditService);
  private readonly page = inject(PageService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly user = inject(UserInfoService).userInfo();
  private readonly frame = viewChild.required(PageFrameComponent);

  protected readonly longest = LONGEST;
  protected readonly fields = [
    { id: 'firstName', label: 'PROFILE.NOMBRE', autocomplete: 'given-name' },
    { id: 'lastName', label: 'PROFILE.APELLIDOS', autocomplete: 'family-name' },
  ] as const;
  protected readonly leaveField = leaveField;
  protected readonly changeNameForm = new FormGroup({
    firstName: name(this.user?.firstName),
    lastName: name(this.user?.lastName),
  });
  protected readonly press = new OnePress();
  protected readonly onBackPress = () => this.edit.toProfile();

  ionViewWillEnter(): void {
    this.page.setPageTitle(PageTitles.profile);
  }

  protected onSubmitChangeNameForm(): void {
    if (this.changeNameForm.valid) void this.press.run(() => this.save());
  }

  private async save(): Promise<void> {
    const { firstName, lastName } = this.changeNameForm.getRawValue();
    const rename = () => this.changes.rename(firstName.trim(), lastName.trim());
    this.tracking.segmentTrack('Save Name Button Clicked', PROFILE_JOURNEY);
    this.frame().hideAlert();
    try {
      if (!(await this.edit.run('change-name-1', rename))) return;
      await this.edit.succeed('PROFILE.NAME_SUCCES');
      this.tracking.segmentTrack('Name Update Succeeded', PROFILE_JOURNEY);
    } catch (failure) {
      this.frame().show('error', this.translate.instant('PROFILE.NAME_ERROR'));
      this.tracking.segmentTrack('Name Update Failed', profileErrorSegment(failure));
    }
  }
}
