import { BiometricAuth, BiometryErrorType, BiometryType } from '@aparajita/capacitor-biometric-auth';
import { Capacitor } from '@capacitor/core';
import { BiometricError, BiometricKind, BiometricPrompt } from '../biometric-prompt';
import { answerOrUndefined, codeOf, isBuiltIn } from './answers';

const kinds: Partial<Record<BiometryType, BiometricKind>> = {
  [BiometryType.touchId]: 'finger',
  [BiometryType.fingerprintAuthentication]: 'finger',
  [BiometryType.faceId]: 'face',
  [BiometryType.faceAuthentication]: 'face',
};

const unknownRefusal = -100;
const dismissed = -108;

/** The app's code for each of the plugin's error codes. Errors that aren't listed count as `unknownRefusal`. */
const refusals: Partial<Record<string, number>> = {
  [BiometryErrorType.userCancel]: dismissed,
  [BiometryErrorType.userFallback]: -109,
  [BiometryErrorType.authenticationFailed]: -102,
  [BiometryErrorType.biometryNotEnrolled]: -106,
};

export const biometrics: BiometricPrompt = {
  async kind() {
    if (!isBuiltIn('BiometricAuthNative')) return undefined;
    const found = await answerOrUndefined(BiometricAuth.checkBiometry());
    if (!found) return undefined;
    const { isAvailable, biometryType, code } = found;
    // After too many failed attempts the prompt still works: it asks for the device's passcode instead.
    if (isAvailable || code === BiometryErrorType.biometryLockout) return kinds[biometryType] ?? 'biometric';
    return code === BiometryErrorType.biometryNotEnrolled ? 'notSetUp' : undefined;
  },
  async confirm(texts) {
    if (!isBuiltIn('BiometricAuthNative')) throw new BiometricError(unknownRefusal);
    try {
      await BiometricAuth.authenticate({
        androidTitle: texts.title,
        reason: texts.description,
        iosFallbackTitle: texts.fallbackButton,
        cancelTitle: texts.cancelButton,
        allowDeviceCredential: true,
      });
    } catch (failure) {
      const code = codeOf(failure) ?? '';
      // Android cancels the prompt when the app goes to the background: treat that as dismissed by the user.
      const isTakenAway = code === BiometryErrorType.systemCancel && Capacitor.getPlatform() === 'android';
      throw new BiometricError(isTakenAway ? dismissed : (refusals[code] ?? unknownRefusal));
    }
  },
};
