import { RouteNames } from '../names/routes';

const dashboard = `/${RouteNames.dashboard}`;
/** A page that opens once after a sign-in. */
export const linkDocument = `/${RouteNames.addDocument}`;

interface FlowRow {
  /** The session outlives its id token though the user did not ask to be remembered. */
  isRemembered: boolean;
  /** Nothing: the page that signed the user in goes on by itself. */
  opens?: string;
  opensAfterBiometrics: string;
  /** A signed-in user sets or confirms their password, so the new session belongs to the same person. */
  isSameUser?: true;
}

const rows = {
  login: { isRemembered: false, opens: dashboard, opensAfterBiometrics: dashboard },
  socialLogin: { isRemembered: true, opens: dashboard, opensAfterBiometrics: dashboard },
  haspassword: { isRemembered: true, opens: dashboard, opensAfterBiometrics: linkDocument, isSameUser: true },
  signup: { isRemembered: true, opens: linkDocument, opensAfterBiometrics: linkDocument },
  setpassword: { isRemembered: true, opens: linkDocument, opensAfterBiometrics: linkDocument, isSameUser: true },
  'no-redirection': { isRemembered: true, opensAfterBiometrics: linkDocument, isSameUser: true },
  /** A link signed them in. */
  link: { isRemembered: true, opens: dashboard, opensAfterBiometrics: dashboard },
  /** A phone that had to be verified first. */
  verification: { isRemembered: false, opens: linkDocument, opensAfterBiometrics: linkDocument },
} satisfies Record<string, FlowRow>;

export type SignInFlow = keyof typeof rows;

/** What the user was about when they signed in decides where they go. */
export const signInFlows: Readonly<Record<SignInFlow, FlowRow>> = rows;
