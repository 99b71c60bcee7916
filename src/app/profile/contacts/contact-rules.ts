import { type ValidatorFn, Validators } from '@angular/forms';
import { isPhone, withoutZero } from '@core/accounts/phone-numbers';
import { customEmailValidator } from '@core/format/validators';
import { listOf } from '@core/format/values';
import { type CountryCode, countryRules } from '@core/names/countries';
import type { DigitalIdentity } from '@core/records/identity';

export type ContactKind = 'phone' | 'email';

/** Kind of contact to add: the phone or e-mail address for signing in, or another contact of either kind. */
export type ProfileFlow = ContactKind | 'other';

export function kindOf(flow: ProfileFlow, entry: string): ContactKind {
  if (flow !== 'other') return flow;
  return isPhone(entry) ? 'phone' : 'email';
}

/** Additional phone or e-mail address of the user. */
export interface Contact {
  kind: ContactKind;
  /** E-mail address or phone number. A phone number includes its dialling prefix. */
  value: string;
  isVerified: boolean;
}

/** Returns the user's contacts, phones first. */
export function contactsOf({ contactMedium }: DigitalIdentity): Contact[] {
  return [
    ...listOf(contactMedium?.phoneList).map(({ phone, verified }) => contact('phone', phone, verified)),
    ...listOf(contactMedium?.emailList).map(({ email, verified }) => contact('email', email, verified)),
  ].filter(({ value }) => value);
}

const contact = (
  kind: ContactKind,
  value: string | null | undefined,
  verified: boolean | null | undefined,
): Contact => ({
  kind,
  value: value ?? '',
  isVerified: verified === true,
});

export function contactValidators(flow: ProfileFlow, country: CountryCode): ValidatorFn[] {
  const rules = { phone: phoneValidator(country), email: customEmailValidator };
  return [Validators.required, Validators.minLength(5), (control) => rules[kindOf(flow, control.value)](control)];
}

/** Returns a validator for phone numbers. It accepts complete numbers as people in the country write them. */
function phoneValidator(country: CountryCode): ValidatorFn {
  return ({ value }) => {
    const { phoneLength, writesZeroBeforePhone } = countryRules[country];
    const [min, max] = phoneLength;
    const { length } = withoutZero(value, country);
    const isWhole = writesZeroBeforePhone ? length === min : length >= min && length <= max;
    return isPhone(value) && isWhole ? null : { phone: true };
  };
}

/** Messages for a failure in any step of adding a contact. */
export const notVerified: Record<ContactKind, string> = { phone: 'PROFILE.PHONE_ERROR', email: 'PROFILE.EMAIL_ERROR' };
