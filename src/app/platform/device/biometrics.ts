import { BiometricAuth, BiometryError, BiometryErrorType, BiometryType } from '@aparajita/capacitor-biometric-auth';
import { BiometricError, BiometricKind, BiometricPrompt } from '../biometric-prompt';

const kinds: Partial<Record<BiometryType, BiometricKind>> = {
  [BiometryType.touchId]: 'finger',
  [BiometryType.fingerprintAuthentication]: 'finger',
  [BiometryType.faceId]: 'face',
  [BiometryType.faceAuthentication]: 'face',
};

/** The codes by which the app tells refusals apart. */
const refusals: Partial<Record<BiometryErrorType, number>> = {
  [BiometryErrorType.userCancel]: -108,
  [BiometryErrorType.userFallback]: -109,
  [BiometryErrorType.authenticationFailed]: -102,
  [BiometryErrorType.biometryNotEnrolled]: -106,
};
const unknownRefusal = -100;

export const biometrics: BiometricPrompt = {
  async kind() {
    const { isAvailable, biometryType, code } = await BiometricAuth.checkBiometry();
    if (isAvailable) return kinds[biometryType] ?? 'biometric';
    return code === BiometryErrorType.biometryNotEnrolled ? 'notSetUp' : undefined;
  },
  async confirm(texts) {
    try {
      await BiometricAuth.authenticate({
        androidTitle: texts.title,
        reason: texts.description,
        iosFallbackTitle: texts.fallbackButton,
        cancelTitle: texts.cancelButton,
        allowDeviceCredential: true,
      });
    } catch (failure) {
      const code = failure instanceof BiometryError ? refusals[failure.code] : undefined;
      throw new BiometricError(code ?? unknownRefusal);
    }
  },
};
