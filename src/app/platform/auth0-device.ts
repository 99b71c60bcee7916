export interface DeviceSignIn {
  accessToken: string;
  idToken?: string;
  refreshToken?: string;
}

/** Signs in through the Auth0 page in the system browser. Rejects with an error whose message is "user canceled" when the user leaves it. */
export abstract class Auth0Device {
  abstract authorize(options: { scope: string; screen_hint?: string }): Promise<DeviceSignIn>;
}
