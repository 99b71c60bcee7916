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

/** The e-mail address or phone number of a page, which provides it for itself and its field, and sets its rules. */
@Injectable()
export class UserName {
  private readonly country = inject(CountryService);
  private readonly savedUsername = inject(SavedUsernameService);

  readonly control = new FormControl('', { nonNullable: true });
  readonly rules = signal<FieldValidations | null | undefined>(undefined);
  /** What only the page can judge. */
  readonly checks = signal<readonly ValidatorFn[]>([]);

  readonly isValid = toSignal(this.control.events.pipe(map(() => this.control.valid)), { initialValue: false });
  /** The text, or its key, of what is wrong with it, once the user has typed and left the field. */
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

  /** As requests, reports and the next pages know the user. */
  get sent(): string {
    return this.country.getCurrentPhoneNumber(this.control.value);
  }

  /** Fills in who the page is for: whose session has just expired, or who asked to be remembered. */
  async recall(): Promise<void> {
    const name = currentLoggedInUser.get() ?? (await this.savedUsername.getStoredUserName());
    // Whatever the user has typed meanwhile stays.
    if (name && !this.control.value) this.control.setValue(name);
  }

  /** Whether the user can go on with it; says what is wrong if not. */
  check(): boolean {
    this.control.markAsDirty();
    this.control.markAsTouched();
    return this.control.valid;
  }

  private findProblem(): string | undefined {
    if (this.control.valid || !this.control.touched || !this.control.dirty) return undefined;
    return this.control.hasError('inValidEmail') ? 'VALIDATIONS.INVALID_EMAIL' : userNameNeeded;
  }
}
