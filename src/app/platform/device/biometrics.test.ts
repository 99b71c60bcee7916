/*
 * Runs the biometrics module on a fake phone whose prompt rejects with a chosen code, and checks
 * the number that `confirm` throws for it.
 */
import { Capacitor } from '@capacitor/core';
import { expect, test } from 'vitest';
import { onPhone } from './testing/phone';

/**
 * The fake prompt reads this only when called, so a case can set it after the module has loaded.
 */
let refusal = '';
const answers = {
  'BiometricAuthNative.internalAuthenticate': async () => {
    throw Object.assign(new Capacitor.Exception('refused'), { code: refusal });
  },
};

// `biometryLockout` has no entry in the module's table, so it ends as the general -100.
test.each([
  ['userCancel', -108],
  ['systemCancel', -108],
  ['userFallback', -109],
  ['authenticationFailed', -102],
  ['biometryNotEnrolled', -106],
  ['biometryLockout', -100],
])("the biometric prompt rejects with the app's own code when the plugin refuses: %s as %i", async (told, code) => {
  const { biometrics } = await onPhone(answers, () => import('./biometrics'));
  refusal = told;
  const texts = { title: '', description: '', fallbackButton: '', cancelButton: '' };
  await expect(biometrics.confirm(texts)).rejects.toMatchObject({ code });
});
