export type BiometricKind = 'face' | 'finger' | 'biometric';

export interface PromptTexts {
  title: string;
  description: string;
  fallbackButton: string;
  cancelButton: string;
}

/** Rejected prompts carry the device's code, such as -108 for a dismissed one. */
export class BiometricError extends Error {
  constructor(readonly code: number) {
    super(`Biometric prompt refused (${code})`);
  }
}

export abstract class BiometricPrompt {
  /** Nothing where no biometrics are set up. */
  abstract kind(): Promise<BiometricKind | undefined>;
  /** Resolves when the user has shown who they are, else rejects with a BiometricError. */
  abstract confirm(texts: PromptTexts): Promise<void>;
}
