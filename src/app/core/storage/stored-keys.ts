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

/**
 * Creates a function that reads a stored list of records. `texts` names the fields that must be texts. The function
 * drops records in which they aren't, because another version of the app has stored these records in another form.
 */
const listReader =
  <T>(...texts: (keyof T)[]) =>
  (stored: unknown): readonly T[] | undefined =>
    Array.isArray(stored)
      ? stored.filter((record) => texts.every((text) => typeof record?.[text] === 'string'))
      : undefined;

// Values of the open session
/** ID token, unencrypted unlike the other tokens. Its presence marks a signed-in session. */
export const idToken = storedText('IdToken');
export const accessToken = storedText('AccessToken');
export const refreshToken = storedText('RefreshToken');
/** Time from which the app renews the tokens, in milliseconds since 1970. It lies somewhat before their real expiry. */
export const tokenExpiry = storedText('tokenexpiry');
export const tokenServerRequestTime = storedText('tokenServerRequestTime');
export const tokenLocalRequestTime = storedText('tokenLocalRequestTime');
export const authTime = storedText('authTime');
export const userUUID = storedText('userUUID');
export const currentUser = storedText('currentuser');
/**
 * User name as the user typed it at the sign-in. Tokens may contain another name, or the phone number with its dialling
 * prefix.
 */
export const signInName = storedText('signInName');
export const userPhone = storedText('userPhone');
/** First and last name of the user. */
export const loggedInUserName = storedText('loggedin_user_name');
/** "false" if the session was opened without a password. */
export const secureLogin = storedText<Flag>('secureLogin');
export const creationChannel = storedText('ucc');
export const creationChannelType = storedText('ucct');
export const audience = storedText('aud');
export const connectionType = storedText('connection_type');
/** Whether the user has a password. Only the JSON value `true` means yes. */
export const hasPassword = storedRecord<boolean>('hasPassword');
export type UserType = 'EL' | 'SL' | 'OTP' | 'HE' | 'ott';
export const userType = storedText<UserType>('userType');
/** Social network with which the user signed in. Signing out of the app also ends its session on the device. */
export const socialProvider = storedText<SocialProvider>('socialprovider');
export const authenticationMethod = storedText('authenticationMethod');
export const authenticationProvider = storedText('authenticationProvider');
/** Marks a session that was opened before the country moved its sign-in to Auth0. */
export const cognitoUser = storedText<Flag>('cognitoUser');
/**
 * "true" while the user of a session without a password enters or creates one. Only `password-flow.ts` uses this value.
 */
export const isFromHeOTP = storedText<Flag>('isFromHeOTP');
export const heOtpPhone = storedText('heOtpPhone');
export const isBrazeSet = storedText<Flag>('isBrazeSet');
/** Account that is selected in this browser tab. In another tab, the user may have selected a different one. */
export const accountOfTab = storedRecord<UserAccount>('accountOfTab', { inTabOnly: true });

// Data that the device remembers about its users
export const rememberEmail = storedText('rememberEmail', { survivesSignOut });
export const rememberCheck = storedText<Flag>('rememberCheck', { survivesSignOut });
export const savedUsername = storedText('savedUsername', { survivesSignOut });
export const isBiometricsEnabled = storedText<Flag>('isBiometricsEnabled', { survivesSignOut });
/** User who enabled biometrics on this device. If several users did, the one who signed in last. */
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
/** "true" if the browser's database couldn't be cleared, so that its records belong to a former user. */
export const areRecordsStale = storedText<Flag>('areRecordsStale', { survivesSignOut });
/** UUID of the user whose session ended last, written at the sign-out. */
export const previousUserUUID = storedText('PREVIOUS_USER_UUID');
/** User name that the sign-in page fills in after the session has expired. */
export const currentLoggedInUser = storedText('currentLoggedInUser');

// Values that the app needs when it starts or when the user returns to it
export const isSiteUnderMaintenance = storedText<Flag>('isSiteUnderMaintenance');
export const underMaintenanceText = storedText('underMaintenanceTextMessage');
export const showAppReview = storedText<Flag>('showAppReview');
export const skipUpdate = storedText('skipupdate');
export const lastUpdate = storedText('lastUpdate');
export const isFromBiometrics = storedText<Flag>('isFromBiometrics');
/** Time at which the user was last in the app, in milliseconds since 1970. It is kept only while the page reloads. */
export const lastSeen = storedText('lastSeen');
/** Time at which the user last left the app, counted from the phone's last start. */
export const lastLeft = storedRecord<UptimeMoment>('lastLeft');

// Values that a sign-in needs until it is completed
/** "true" while the user has been offered biometrics at the sign-in, but hasn't turned them on. */
export const isForBiometricValidation = storedText<Flag>('isForBiometricValidation');
/**
 * Error message of the last failed sign-in on the Auth0 page. If it is set, the app ends Auth0's own session before it
 * opens the registration.
 */
export const auth0Error = storedText('auth0Error');
/**
 * "true" if Auth0's page must ask for the password, because it may still know a user whose session ended or whose
 * sign-in failed. The next sign-in removes it.
 */
export const auth0AsksPassword = storedText<Flag>('auth0AsksPassword', { survivesSignOut });
export const registrationTriggered = storedText<Flag>('registrationTriggered');
/**
 * "true" while a user who was asked to confirm their e-mail address tries to sign in again on Auth0's page. If they
 * return without having confirmed it, the app reminds them.
 */
export const emailVerifyRetry = storedText<Flag>('emailVerifyRetry');
/** "true" once the app has sent the user to the header-enrichment host, which recognises users by their line. */
export const isHEFlow = storedText<Flag>('isHEFlow');
/** Time at which this browser tab sent the user to the header-enrichment host, in milliseconds since 1970. */
export const leftForHeAt = storedText('leftForHeAt', { inTabOnly: true });
/** "true" once no answer from the header-enrichment host is expected any more. Later answers are refused. */
export const isHEReturnTaken = storedText<Flag>('isHEReturnTaken');
export const auth0DeviceErrorToTriggerLogout = storedText<Flag>('auth0DeviceErrorToTriggerLogout');

// Values about deep links, tabs and payments
/** Link from outside the app (deep link), as the platform reports it. On the web it consists of a path and a query. */
export interface DeepLinkRequest {
  host: string;
  path: string;
  url: string;
  queryString: string;
  /** Time at which the user followed the deep link, in milliseconds since 1970. */
  at?: number;
}
/**
 * Deep link that opens once the user's accounts have loaded. Countries that sign in through Auth0 store it in
 * `auth0DeeplinkObject`.
 */
export const deeplinkObject = storedRecord<DeepLinkRequest>('deeplinkObject');
export const auth0DeeplinkObject = storedRecord<DeepLinkRequest>('auth0DeeplinkObject');
export const isDeeplinkForCompras = storedText<Flag>('isDeeplinkForCompras');
/** "false" once the user has opened the page that links an account. The app stores this value, but never reads it. */
export const unlink = storedText<Flag>('unlink');
/**
 * Payment method that the customer chose last in this browser. If an order has no record in `pendingPayments`, the app
 * assumes that it is paid by this method. Other versions of the app read this value, too.
 */
export const paymentTypeForDeeplink = storedText<PaymentMethodCode>('payment_type_for_deeplink');
/**
 * Number of accounts stored at the payment processor Wompi before the user adds one on its page. If the number is
 * higher afterwards, the account was added.
 */
export const previousSubscriptionWompiAccounts = storedText('previousSubscriptionWompiAccounts');
/**
 * Texts and buttons of the progress page. They are stored while the page of the payment processor Wompi replaces the app
 * in the browser, so that the progress page can show them after the return.
 */
export const asyncWompiApiData = storedRecord<PendingActions>('asyncWompiApiData');
/**
 * Wallet account that the customer last chose in this browser to pay a bill. Other versions of the app read this value,
 * too.
 */
export const norvoMoneyPayerAccount = storedText('NORVOMONEY_PAYER_ACCOUNT');
/** Payment method of the user's last successful payment. The back end offers it first. */
export const lastSelectedPaymentMethod = storedText<PaymentMethodCode>('lastSelectedPaymentMethod');
/** State of a pending payment: what the app has found out, and what the customer has read. */
export type PendingState =
  /** The customer has opened a page on which they can pay the order, but the app itself has sent no payment. */
  | 'opened'
  /** The payment may have been charged, but no page has told the customer so yet. */
  | 'unknown'
  /** The customer has read that the payment may be charged, now or later, and is waiting for its outcome. */
  | 'underWay'
  /** The payment has ended, but the customer hasn't had time to read its outcome. */
  | 'success'
  | 'failed';

export interface PendingPayment {
  /** Id of the order, or a random id if the payment has no order. */
  readonly id: string;
  readonly user: string;
  readonly state: PendingState;
  /** Milliseconds since 1970 at which the customer last pressed a button that pays. */
  readonly at?: number;
  readonly flow?: PaymentFlowName;
  /**
   * Account that was selected when the customer paid. Only set if the app can ask the back end for the state of the
   * order.
   */
  readonly account?: string;
  readonly method?: PaymentMethodCode;
  /**
   * Keys of the package, top-up or bills that this payment pays for (see `thingsPaidBy`). The app compares them to
   * recognise a second payment for the same bill, package or top-up.
   */
  readonly things?: readonly string[];
  /** Phone number of the line that receives the purchase, if it isn't the customer's own. */
  readonly thirdPartyNumber?: string;
  readonly renews?: boolean;
  /**
   * Description of the payment as its pages showed it: the purchase, the lines that get and pay it, and the price.
   * Later pages describe the payment in the same words.
   */
  readonly subject?: Partial<Record<'product' | 'receiver' | 'buyer', string>> &
    Partial<Record<'cost' | 'formerCost', { value: number; amount: number | string; currency: string; text: string }>>;
  /** Wallet account that pays a bill. One-time codes are sent to it. */
  readonly payerAccount?: string;
  /**
   * Texts and buttons of the page that waits for a payment which the customer accepts in another app and then confirms
   * in this one.
   */
  readonly actions?: PendingActions;
  /**
   * Ids of the payments for the same thing that were pending when the customer opened this order. Only set for orders
   * with `actions`.
   */
  readonly earlier?: readonly string[];
  /** True if the customer has paid for the same thing by another payment while this order was open. */
  readonly isPaidOtherwise?: boolean;
  /** Link that opens the payment again, if the customer accepts it in another app and then has to confirm it here. */
  readonly link?: string;
  /**
   * All fields of this pending payment, encrypted while the customer is signed out: see
   * `payment/sealed-pending-payments.ts`.
   */
  readonly sealed?: string;
}

/** Converts a pending payment that an earlier version of the app stored, with flags instead of `state`. */
function withState(stored: PendingPayment & { isKnownUnderWay?: true; unreadEnd?: Outcome }): PendingPayment {
  const { isKnownUnderWay, unreadEnd, ...payment } = stored;
  return { ...payment, state: payment.state ?? unreadEnd ?? (isKnownUnderWay ? 'underWay' : 'unknown') };
}
type Outcome = 'success' | 'failed';
const readPayments = listReader<PendingPayment>('id', 'user');

/** Pending payments of all users of this browser: see `payment/pending-payments.ts`. */
export const pendingPayments = storedRecord('untoldPayments', {
  survivesSignOut,
  read: (stored): readonly PendingPayment[] | undefined => readPayments(stored)?.map(withState),
});
/** "true" while the customer is on an outside page where they pay. */
export const isAsyncPaymentFlow = storedText<Flag>('isAsyncPaymentFlow');
export const tabsArray = storedRecord<{ tabName: string; tabComponentArray: string[] }[]>('tabsArray');
export interface KnownTab {
  readonly pageType: string;
  readonly displayLabel?: string | null;
  readonly class?: string | null;
  /** Heights of the tab's widgets, in pixels. */
  readonly cards?: readonly number[];
}
/**
 * Layout of the tabs, by kind of account. The next start shows loading placeholders ("outlines") in this layout. It
 * contains no personal data.
 */
export const knownTabs = storedRecord<Partial<Record<PlanKind, readonly KnownTab[]>>>('knownTabs');
export interface VisitedPage {
  /** Path and query of a page in the history of visited pages. */
  url: string;
  title: string;
  /**
   * Identifies the page in the history: its address or, for a tab, the tab's number, so that the same tab of two
   * accounts counts as one page.
   */
  name: string;
}
const read = listReader<VisitedPage>('url', 'title', 'name');
export const browserHistory = storedRecord('browserHistory', { read });
export const browserForwardHistory = storedRecord('browserForwardHistoryStack', { read });

// Services of other companies, such as analytics and the help centre
export const zendeskToken = storedText('zendesk_token');
export const segmentAnonymousId = storedText('segmentAnonymousId');
/** User whose profile was sent to the engagement service. The service remembers them across visits. */
export const engagedUser = storedText('engagedUser');
export interface CampaignParameters {
  utm_campaign?: string;
  utm_source?: string;
  utm_medium?: string;
  utm_term?: string;
  utm_content?: string;
}
export const utmParams = storedRecord<CampaignParameters>('UTMParams');
/** Id of the operator's agent who sent the user a sign-in link. Used for analytics. */
export const agentId = storedText('agentId');
export const intRec = storedText('intRec');
export const surveyScreenName = storedText('quorvel_nps_screen_name');
