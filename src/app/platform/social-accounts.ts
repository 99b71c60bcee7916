export type SocialProvider = 'google' | 'facebook';

export interface SocialAccount {
  email?: string;
  /** Token that proves to the identity back end whose account this is. */
  token?: string;
}

export interface SocialRequest {
  /** Names of the user data that the app requests, as the provider spells them. */
  permissions: readonly string[];
  /** Ids of the app at each provider. */
  google: { webClientId: string; iOSClientId: string };
  facebook: { appId: string; clientToken: string };
}

/** Sign-in with Google and Facebook on the device. Each provider keeps its own session there. */
export abstract class SocialAccounts {
  /** Whether the app can use the device's sign-in with Google and Facebook. */
  abstract readonly available: boolean;
  /**
   * Signs in at the provider. Resolves with undefined if the user leaves the provider's page. Rejects if the provider
   * refuses, and may never settle.
   */
  abstract signIn(provider: SocialProvider, request: SocialRequest): Promise<SocialAccount | undefined>;
  abstract signOut(provider: SocialProvider): Promise<void>;
}
