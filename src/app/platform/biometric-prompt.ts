export type BiometricKind = 'face' | 'finger' | 'biometric';

export interface PromptTexts {
  title: string;
  description: string;
  fallbackButton: string;
  cancelButton: string;
}

/** Rejected prompts carry the device's code, such as -108 for a dismissed one and -106 when they are not set up. */
export class BiometricError extends Error {
  constructor(readonly code: number) {
    super(`Biometric prompt refused (${code})`);
  }
}

export abstract class BiometricPrompt {
  /** "notSetUp": the device has biometrics, but does not know its owner yet. Nothing: it has none to use. */
  abstract kind(): Promise<BiometricKind | 'notSetUp' | undefined>;
  /** Resolves when the user has shown who they are, else rejects with a BiometricError. */
  abstract confirm(texts: PromptTexts): Promise<void>;
}
