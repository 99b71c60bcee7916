import { Injectable, effect, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, type ValidatorFn } from '@angular/forms';
import { CountryService } from '@core/accounts/country.service';
import { isPhone } from '@core/accounts/phone-numbers';
import type { FieldValidations } from '@core/records/backend';
import { SavedUsernameService } from '@core/session/saved-username.service';
import { currentLoggedInUser } from '@core/storage/stored-keys';
import { map } from 'rxjs';
import { userNameNeeded, userNameValidators } from './user-name-rules';

/**
 * User name that is typed on a page: an e-mail address or a phone number. The page provides this service and sets its
 * rules.
 */
@Injectable()
export class UserName {
  private readonly country = inject(CountryService);
  private readonly savedUsername = inject(SavedUsernameService);

  readonly control = new FormControl('', { nonNullable: true });
  readonly rules = signal<FieldValidations | null | undefined>(undefined);
  /** Additional validators for the user name, set by pages that accept fewer user names than others. */
  readonly checks = signal<readonly ValidatorFn[]>([]);

  readonly isValid = toSignal(this.control.events.pipe(map(() => this.control.valid)), { initialValue: false });
  /**
   * Error message for an invalid user name, as a text or a translation key. It appears once the user has typed and left
   * the field.
   */
  readonly problem = toSignal(this.control.events.pipe(map(() => this.findProblem())));

  constructor() {
    effect(() => {
      this.control.setValidators([...userNameValidators(this.country.countryCode, this.rules()), ...this.checks()]);
      this.control.updateValueAndValidity();
    });
  }

  get isPhone(): boolean {
    return isPhone(this.control.value);
  }

  /** User name for requests, analytics and the next pages. A phone number has no leading zero here. */
  get normalized(): string {
    return this.country.getCurrentPhoneNumber(this.control.value);
  }

  /** Fills in the name of the user whose session has just expired, or who asked to be remembered. */
  async fillInKnownName(): Promise<void> {
    const name = currentLoggedInUser.get() ?? (await this.savedUsername.getStoredUserName());
    // Don't replace a user name that was typed in the meantime.
    if (name && !this.control.value) this.control.setValue(name);
  }

  /** Returns whether the user name is valid, and shows the error if it isn't. */
  validate(): boolean {
    this.control.markAsDirty();
    this.control.markAsTouched();
    return this.control.valid;
  }

  private findProblem(): string | undefined {
    if (this.control.valid || !this.control.touched || !this.control.dirty) return undefined;
    return this.control.hasError('inValidEmail') ? 'VALIDATIONS.INVALID_EMAIL' : userNameNeeded;
  }
}
