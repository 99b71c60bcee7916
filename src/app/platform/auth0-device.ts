export interface DeviceSignIn {
  accessToken: string;
  idToken?: string;
  refreshToken?: string;
}

/** Options of Auth0's sign-in page. */
export interface Auth0Page {
  /** Screen to open instead of the sign-in, such as "signup". */
  screen_hint?: string;
  /** Makes users sign in again even if Auth0 still has an open session of theirs. */
  prompt?: 'login';
}

export interface Auth0Request extends Auth0Page {
  domain: string;
  clientId: string;
  /** Address by which Auth0's page returns to the app. */
  returnAddress: string;
  scope: string;
  /** Called when the user has returned from Auth0's page, before the answer of that page is exchanged for tokens. */
  returned?: () => void;
}

/**
 * Signs in on Auth0's sign-in page, in the system browser. Rejects with an error whose message is "user canceled" when
 * the user leaves that page.
 */
export abstract class Auth0Device {
  abstract authorize(request: Auth0Request): Promise<DeviceSignIn>;
}
