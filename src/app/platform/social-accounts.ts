export type SocialProvider = 'google' | 'facebook';

export interface SocialAccount {
  email?: string;
  /** Proves to the identity back end whose account it is. */
  token?: string;
}

export interface SocialRequest {
  /** What the app wants to know of the user, as the provider names it. */
  permissions: readonly string[];
  /** How the app is known to each. */
  google: { webClientId: string; iOSClientId: string };
  facebook: { appId: string; clientToken: string };
}

/** The sign-in of Google and Facebook on the device, which keeps a session of its own. */
export abstract class SocialAccounts {
  /** False where neither can be asked. */
  abstract readonly available: boolean;
  /** Nothing when the user leaves the provider's page; rejects when the provider refuses. It may never answer. */
  abstract signIn(provider: SocialProvider, request: SocialRequest): Promise<SocialAccount | undefined>;
  abstract signOut(provider: SocialProvider): Promise<void>;
}
