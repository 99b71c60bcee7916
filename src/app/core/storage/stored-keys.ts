import type { SocialProvider } from '@platform/social-accounts';
import type { UptimeMoment } from '@platform/uptime';
import type { PlanKind } from '../names/accounts';
import type { PaymentFlowName, PaymentMethodCode } from '../names/payments';
import type { UserAccount } from '../records/account';
import type { HelpSettings } from '../records/app-configuration';
import type { PendingActions } from '../records/orders';
import { storedRecord, storedText } from './stored-value';

type Flag = 'true' | 'false';
const survivesSignOut = true;

/** Reads a list whose records have at least these texts, without those that another version stored otherwise. */
const listWith =
  <T>(...texts: (keyof T)[]) =>
  (stored: unknown): readonly T[] | undefined =>
    Array.isArray(stored)
      ? stored.filter((record) => texts.every((text) => typeof record?.[text] === 'string'))
      : undefined;

// The session
/** Readable, unlike the other tokens: its presence marks a signed-in session. */
export const idToken = storedText('IdToken');
export const accessToken = storedText('AccessToken');
export const refreshToken = storedText('RefreshToken');
/** Milliseconds since 1970, some time before the token's real end. */
export const tokenExpiry = storedText('tokenexpiry');
export const tokenServerRequestTime = storedText('tokenServerRequestTime');
export const tokenLocalRequestTime = storedText('tokenLocalRequestTime');
export const authTime = storedText('authTime');
export const userUUID = storedText('userUUID');
export const currentUser = storedText('currentuser');
/** As the user typed it. Tokens may know them by another, and know numbers with their dialling prefix. */
export const signInName = storedText('signInName');
export const userPhone = storedText('userPhone');
/** Given and family name. */
export const loggedInUserName = storedText('loggedin_user_name');
/** "false" for a session opened without a password. */
export const secureLogin = storedText<Flag>('secureLogin');
export const creationChannel = storedText('ucc');
export const creationChannelType = storedText('ucct');
export const audience = storedText('aud');
export const connectionType = storedText('connection_type');
/** A JSON value; only true counts. */
export const hasPassword = storedRecord<boolean>('hasPassword');
export type UserType = 'EL' | 'SL' | 'OTP' | 'HE' | 'ott';
export const userType = storedText<UserType>('userType');
/** Whose session on the device ends with ours. */
export const socialProvider = storedText<SocialProvider>('socialprovider');
export const authenticationMethod = storedText('authenticationMethod');
export const authenticationProvider = storedText('authenticationProvider');
/** Marks a session from before the move to Auth0. */
export const cognitoUser = storedText<Flag>('cognitoUser');
/** A user without a password is being given one: see `password-flow.ts`, which alone reads and writes it. */
export const isFromHeOTP = storedText<Flag>('isFromHeOTP');
export const heOtpPhone = storedText('heOtpPhone');
export const isBrazeSet = storedText<Flag>('isBrazeSet');
/** The account that is open in this tab: another tab may have opened another one since. */
export const accountOfTab = storedRecord<UserAccount>('accountOfTab', { ofTab: true });

// What the device remembers of its user
export const rememberEmail = storedText('rememberEmail', { survivesSignOut });
export const rememberCheck = storedText<Flag>('rememberCheck', { survivesSignOut });
export const savedUsername = storedText('savedUsername', { survivesSignOut });
export const isBiometricsEnabled = storedText<Flag>('isBiometricsEnabled', { survivesSignOut });
/** Who switched them on; of several users of the device the one who was asked last. */
export const biometricsOwner = storedText('biometricsOwner', { survivesSignOut });
export const otherBiometricsOwners = storedRecord('otherBiometricsOwners', {
  survivesSignOut,
  read: (stored) =>
    Array.isArray(stored) ? stored.filter((user): user is string => typeof user === 'string') : undefined,
});
export const deviceID = storedText('deviceID', { survivesSignOut });
export const zendeskHelp = storedRecord<HelpSettings>('zendesk_help_object', { survivesSignOut });
export const locationPermissionCancelledTiming = storedRecord<string | Date>('locationPermissionCancelledTiming', {
  survivesSignOut,
});
/** The browser's database couldn't be cleared: what it still has is a former user's. */
export const areRecordsStale = storedText<Flag>('areRecordsStale', { survivesSignOut });
/** Whose session ended last; written at the sign-out itself. */
export const previousUserUUID = storedText('PREVIOUS_USER_UUID');
/** The user that an expired session leaves for the sign-in page. */
export const currentLoggedInUser = storedText('currentLoggedInUser');

// Start and resume
export const isSiteUnderMaintenance = storedText<Flag>('isSiteUnderMaintenance');
export const underMaintenanceText = storedText('underMaintenanceTextMessage');
export const showAppReview = storedText<Flag>('showAppReview');
export const skipUpdate = storedText('skipupdate');
export const lastUpdate = storedText('lastUpdate');
export const isFromBiometrics = storedText<Flag>('isFromBiometrics');
/** Milliseconds since 1970 at which the device's user was last in the app, while its page is loaded anew. */
export const lastSeen = storedText('lastSeen');
/** When they last left it, by the phone's own clock. */
export const lastLeft = storedRecord<UptimeMoment>('lastLeft');

// Sign-in on its way
/** The page that offers biometrics is to be shown, or was left without an answer. */
export const isForBiometricValidation = storedText<Flag>('isForBiometricValidation');
/** The message of a failed return from the Auth0 page: signing up ends that session first. */
export const auth0Error = storedText('auth0Error');
/** Auth0's page may still know somebody whose session ended here, or whose sign-in failed. Removed by the next sign-in. */
export const auth0AsksPassword = storedText<Flag>('auth0AsksPassword', { survivesSignOut });
export const registrationTriggered = storedText<Flag>('registrationTriggered');
/** Who had not confirmed their address tries Auth0's page again. */
export const emailVerifyRetry = storedText<Flag>('emailVerifyRetry');
/** The app was left for the header-enrichment host, or signs in by it for a link that the dashboard then carries out. */
export const isHEFlow = storedText<Flag>('isHEFlow');
/** Milliseconds since 1970 at which this tab left for it. */
export const leftForHeAt = storedText('leftForHeAt', { ofTab: true });
/** Its answer has come back: the next one is not ours. */
export const isHEReturnTaken = storedText<Flag>('isHEReturnTaken');
export const auth0DeviceErrorToTriggerLogout = storedText<Flag>('auth0DeviceErrorToTriggerLogout');

// Links, tabs and purchases
/** A link from outside, as the platform gives it; on the web it is a path and a query. */
export interface DeepLinkRequest {
  host: string;
  path: string;
  url: string;
  queryString: string;
  /** Milliseconds since 1970 at which it was followed. */
  at?: number;
}
/** The link that waits for the user's accounts, and its like where Auth0 signs in. */
export const deeplinkObject = storedRecord<DeepLinkRequest>('deeplinkObject');
export const auth0DeeplinkObject = storedRecord<DeepLinkRequest>('auth0DeeplinkObject');
export const isDeeplinkForCompras = storedText<Flag>('isDeeplinkForCompras');
/** The page that adds services opens to add one. */
export const unlink = storedText<Flag>('unlink');
/** The method chosen last, by whichever tab. Other versions read it; here an order's own record decides. */
export const paymentTypeForDeeplink = storedText<PaymentMethodCode>('payment_type_for_deeplink');
/** How many accounts Wompi had before one was added there: one more tells that it worked. */
export const previousSubscriptionWompiAccounts = storedText('previousSubscriptionWompiAccounts');
/** What the user does on Wompi's page, which takes the place of the app meanwhile. */
export const asyncWompiApiData = storedRecord<PendingActions>('asyncWompiApiData');
/** The wallet account that was to pay a bill last, in whichever tab. Likewise for other versions. */
export const norvoMoneyPayerAccount = storedText('NORVOMONEY_PAYER_ACCOUNT');
/** How the user last paid with success: the back end offers it first. */
export const lastSelectedPaymentMethod = storedText<PaymentMethodCode>('lastSelectedPaymentMethod');
/** How a payment stands, as far as the app and its customer know. */
type PendingState =
  /** The customer was led to where they can pay the order. The app has sent nothing that pays it. */
  | 'opened'
  /** It may have been charged, and nobody has told the customer so yet. */
  | 'unknown'
  /** The customer knows that it may be, or become, paid: only its end is news. */
  | 'underWay'
  /** It ended while nobody looked at the app. */
  | 'success'
  | 'failed';

export interface PendingPayment {
  /** The id of the order, if there is one. */
  readonly id: string;
  readonly user: string;
  readonly state: PendingState;
  /** Milliseconds since 1970 at which the customer last pressed a button that pays. */
  readonly at?: number;
  readonly flow?: PaymentFlowName;
  /** The paying account, if there is an order that can be asked for. */
  readonly account?: string;
  readonly method?: PaymentMethodCode;
  /** Names of what is paid for, by which another payment for the same thing is recognised. */
  readonly things?: readonly string[];
  /** The other line that receives the purchase. */
  readonly thirdPartyNumber?: string;
  readonly renews?: boolean;
  /** What is paid, in the words that the pages of the payment used. */
  readonly subject?: Partial<Record<'product' | 'receiver' | 'buyer', string>> &
    Partial<Record<'cost' | 'formerCost', { value: number; amount: number | string; currency: string; text: string }>>;
  /** The wallet account that pays a bill: its codes go there. */
  readonly payerAccount?: string;
  /** The customer accepts the payment in another app and confirms it here. */
  readonly actions?: PendingActions;
  /** Link back to the page on which the customer still has something to do. */
  readonly link?: string;
  /** The whole record, encrypted while its customer is signed out: see `payment/sealed-pending-payments.ts`. */
  readonly sealed?: string;
}

/** Earlier versions stored flags in place of the state. */
function withState(stored: PendingPayment & { isKnownUnderWay?: true; unreadEnd?: Outcome }): PendingPayment {
  const { isKnownUnderWay, unreadEnd, ...payment } = stored;
  return { ...payment, state: payment.state ?? unreadEnd ?? (isKnownUnderWay ? 'underWay' : 'unknown') };
}
type Outcome = 'success' | 'failed';
const readPayments = listWith<PendingPayment>('id', 'user');

/** The pending payments of everybody who used this browser: see `payment/pending-payments.ts`. */
export const pendingPayments = storedRecord('untoldPayments', {
  survivesSignOut,
  read: (stored): readonly PendingPayment[] | undefined => readPayments(stored)?.map(withState),
});
/** A payment's outside page is open. */
export const isAsyncPaymentFlow = storedText<Flag>('isAsyncPaymentFlow');
export const tabsArray = storedRecord<{ tabName: string; tabComponentArray: string[] }[]>('tabsArray');
export interface KnownTab {
  readonly pageType: string;
  readonly displayLabel?: string | null;
  readonly class?: string | null;
  /** The heights of its cards, in pixels. */
  readonly cards?: readonly number[];
}
/** How the pages of each kind of account were laid out: the next start begins with their outlines. It tells of nobody. */
export const knownTabs = storedRecord<Partial<Record<PlanKind, readonly KnownTab[]>>>('knownTabs');
export interface VisitedPage {
  /** As navigated, with its query. */
  url: string;
  title: string;
  /** The address, or a tab's number: the same tab of another account is the same place. */
  name: string;
}
const read = listWith<VisitedPage>('url', 'title', 'name');
export const browserHistory = storedRecord('browserHistory', { read });
export const browserForwardHistory = storedRecord('browserForwardHistoryStack', { read });

// Outside services
export const zendeskToken = storedText('zendesk_token');
export const segmentAnonymousId = storedText('segmentAnonymousId');
/** Whom the engagement service was told of; it remembers them across visits. */
export const engagedUser = storedText('engagedUser');
export interface CampaignParameters {
  utm_campaign?: string;
  utm_source?: string;
  utm_medium?: string;
  utm_term?: string;
  utm_content?: string;
}
export const utmParams = storedRecord<CampaignParameters>('UTMParams');
/** Who sent a one-time-token link, for analytics. */
export const agentId = storedText('agentId');
export const intRec = storedText('intRec');
export const surveyScreenName = storedText('quorvel_nps_screen_name');
