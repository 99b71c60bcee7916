/*
 * Checks that `profileRows` shows the expected texts and no others. The type of `fields` requires
 * an entry for each key of `DigitalIdentity`, so a new field doesn't compile until someone decides
 * here whether the profile shows it.
 */
import { expect, test } from 'vitest';
import type { DigitalIdentity } from '@core/records/identity';
import { profileRows } from './profile-rows';

/** Value of each field in the user's data, with the text that the profile shows for it. Some fields aren't shown. */
const fields: { [Field in keyof Required<DigitalIdentity>]: [told: DigitalIdentity[Field], text?: string] } = {
  uuid: ['u1'],
  appCountry: ['pa'],
  email: ['ana@kelda.test', 'ana@kelda.test'],
  emailVerified: [true],
  phone: ['50760001111', '50760001111'],
  phoneVerified: [true],
  party: [{ formattedName: 'Ana Morales', gender: 'F' }, 'Ana Morales'],
  contactMedium: [{}],
  identificationList: [[{ documentType: 'CI', documentNumber: '8-1' }], 'CI 8-1'],
  trace: [{ creationChannel: 'web' }],
};

test('the profile shows each field that users may see and change', () => {
  const user: DigitalIdentity = Object.fromEntries(Object.entries(fields).map(([name, [told]]) => [name, told]));
  // The country must be one with lines, because the phone row is dropped elsewhere.
  const texts = profileRows(user, 'PA').flatMap(({ values }) => values.map(({ text }) => text));
  // Both sides are sorted, so the order of the rows isn't tested.
  expect(texts.sort()).toEqual(
    Object.values(fields)
      .flatMap(([, text]) => text ?? [])
      .sort(),
  );
});
