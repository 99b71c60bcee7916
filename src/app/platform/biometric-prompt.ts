export type BiometricKind = 'face' | 'finger' | 'biometric';

export interface PromptTexts {
  title: string;
  description: string;
  fallbackButton: string;
  cancelButton: string;
}

/**
 * Error of a biometric prompt. Its code gives the reason, such as -108 for a dismissed prompt and -106 for biometrics
 * that aren't set up.
 */
export class BiometricError extends Error {
  constructor(readonly code: number) {
    super(`Biometric prompt refused (${code})`);
  }
}

export abstract class BiometricPrompt {
  /**
   * Resolves with the kind of biometrics of the device: "notSetUp" if its owner hasn't set them up, undefined if it has
   * none.
   */
  abstract kind(): Promise<BiometricKind | 'notSetUp' | undefined>;
  /** Resolves when the user has proved their identity, otherwise rejects with a `BiometricError`. */
  abstract confirm(texts: PromptTexts): Promise<void>;
}
