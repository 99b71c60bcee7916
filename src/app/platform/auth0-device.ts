export interface DeviceSignIn {
  accessToken: string;
  idToken?: string;
  refreshToken?: string;
}

/** How Auth0's page begins. */
export interface Auth0Page {
  /** With another screen, such as "signup". */
  screen_hint?: string;
  /** Whoever is signed in there shows anew who they are. */
  prompt?: 'login';
}

export interface Auth0Request extends Auth0Page {
  domain: string;
  clientId: string;
  /** With which its page calls the app back. */
  returnAddress: string;
  scope: string;
  /** The user has come back from the page: its answer is being exchanged for tokens. */
  returned?: () => void;
}

/** Signs in through the Auth0 page in the system browser. Rejects with an error whose message is "user canceled" when the user leaves it. */
export abstract class Auth0Device {
  abstract authorize(request: Auth0Request): Promise<DeviceSignIn>;
}
