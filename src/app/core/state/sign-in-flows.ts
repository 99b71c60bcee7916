import { RouteNames } from '../names/routes';

const dashboard = `/${RouteNames.dashboard}`;
/** Address of the page that links an identity document, which some sign-ins open. */
export const linkDocument = `/${RouteNames.addDocument}`;

interface FlowRow {
  /** Whether the session continues after its id token has expired, even if the user didn't ask to be remembered. */
  isRemembered: boolean;
  /** Page that opens after the sign-in. If undefined, the page that signed the user in continues by itself. */
  opens?: string;
  opensAfterBiometrics: string;
  /** True if a signed-in user creates or enters their password: the new session belongs to the same user. */
  isSameUser?: true;
}

const rows = {
  login: { isRemembered: false, opens: dashboard, opensAfterBiometrics: dashboard },
  socialLogin: { isRemembered: true, opens: dashboard, opensAfterBiometrics: dashboard },
  haspassword: { isRemembered: true, opens: dashboard, opensAfterBiometrics: linkDocument, isSameUser: true },
  signup: { isRemembered: true, opens: linkDocument, opensAfterBiometrics: linkDocument },
  setpassword: { isRemembered: true, opens: linkDocument, opensAfterBiometrics: linkDocument, isSameUser: true },
  'no-redirection': { isRemembered: true, opensAfterBiometrics: linkDocument, isSameUser: true },
  /** Sign-in by a link that the user received. */
  link: { isRemembered: true, opens: dashboard, opensAfterBiometrics: dashboard },
  /** Sign-in that first had to verify the user's phone number. */
  verification: { isRemembered: false, opens: linkDocument, opensAfterBiometrics: linkDocument },
} satisfies Record<string, FlowRow>;

export type SignInFlow = keyof typeof rows;

/** Rules for each sign-in flow: how long the session lasts, and which page opens after the sign-in. */
export const signInFlows: Readonly<Record<SignInFlow, FlowRow>> = rows;
