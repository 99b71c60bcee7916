export interface DeviceSignIn {
  accessToken: string;
  idToken?: string;
  refreshToken?: string;
}

export interface Auth0Request {
  domain: string;
  clientId: string;
  /** With which its page calls the app back. */
  returnAddress: string;
  scope: string;
  /** The page to begin with, such as "signup". */
  screen_hint?: string;
  /** The user has come back from the page: its answer is being exchanged for tokens. */
  returned?: () => void;
}

/** Signs in through the Auth0 page in the system browser. Rejects with an error whose message is "user canceled" when the user leaves it. */
export abstract class Auth0Device {
  abstract authorize(request: Auth0Request): Promise<DeviceSignIn>;
}
