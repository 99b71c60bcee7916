/*
 * Feeds `needsCode` one answer of the back end at a time and checks whether it returns a boolean,
 * reports a refusal or finds the answer unusable.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { IdentityApiService } from '../api/identity-api.service';
import { isRefusal } from '../api/verdict';
import type { IdentityResponse } from '../records/identity';
import { AuthUserService } from './auth-user.service';
import { DeviceIdentityService } from '../state/device-identity.service';
import { NewPasswordService } from './new-password.service';
import { SetPasswordService } from './set-password.service';
import { SignInRecordService } from './sign-in-record.service';

/**
 * `success` is true even for the error code, so that row shows that an unfamiliar code alone makes
 * the answer a refusal.
 */
const step = (code: string) => ({ success: true, status: [{ code }] });

test.each<[IdentityResponse, boolean | 'refused' | 'unknown']>([
  [step('SET-PASSWORD-OTP:OTP-SENT'), true],
  [step('SET-PASSWORD-OTP:SKIP-OTP-VALIDATION'), false],
  [step('SET-PASSWORD:ERR1'), 'refused'],
  [{ success: false }, 'refused'],
  // An unclear answer must not tell users that their password is wrong.
  [{ success: true, status: null }, 'unknown'],
  [{}, 'unknown'],
])('the answer %o means that a one-time code is needed: %s', async (answer, expected) => {
  // `needsCode` uses none of these services, but the class injects them when it is created, so
  // empty objects are enough.
  const others = [AuthUserService, SetPasswordService, SignInRecordService];
  TestBed.configureTestingModule({
    providers: [
      { provide: IdentityApiService, useValue: { callSetPasswordFlow: async () => answer } },
      { provide: DeviceIdentityService, useValue: { getDeviceId: () => 'd' } },
      ...others.map((provide) => ({ provide, useValue: {} })),
    ],
  });
  // Turning a rejection into a word lets one table hold returned values and both kinds of failure.
  const end = await TestBed.inject(NewPasswordService)
    .needsCode({ password: 'Kelda123!' })
    .catch((failure: unknown) => (isRefusal(failure) ? 'refused' : 'unknown'));
  expect(end).toBe(expected);
});
