import { isHomeAccountCheck, isMobileAccountCheck, planKindOf } from '../accounts/account-rules';
import type { CardLinkEvent } from '../events/data-events.service';
import type { PlanKind } from '../names/accounts';
import { PlanTypeWords } from '../names/plan-types';
import { RouteNames, SignInPages } from '../names/routes';
import type { UserAccount } from '../records/account';
import type { LinkQuery } from './link-query';

/** Page or widget that a link opens. */
type Target =
  | { readonly opens: 'dashboard' }
  /** Link that only signs the user in. If another deep link was waiting for the sign-in, its page opens afterwards. */
  | { readonly opens: 'session' }
  /** Page of the sign-in, or of the signed-in user's profile and settings. */
  | { readonly opens: 'signIn' | 'profile'; readonly translatedAppUrl: string; readonly event?: 'GOTO_DOCUMENT_LIST' }
  | { readonly opens: 'tab'; readonly tab: string }
  /** Widget that handles the link, on whichever tab the account has it. */
  | { readonly opens: 'card'; readonly component: string; readonly event: CardLinkEvent }
  | { readonly opens: 'purchases' | 'topUps' | 'premium' | 'webComponent' }
  /** Link to a page that the app doesn't have. The account's first tab or the list of accounts opens instead. */
  | { readonly opens: 'nothing' };

export type DeepLink = Target & {
  /** Path of the link. It is compared as a whole and is case-sensitive. */
  readonly deepLinkUrl: string;
  /** True if the path may have one more segment, such as the name of a premium service. */
  readonly isIncludeCheck?: true;
  /** If the user has several accounts, the link chooses only among lines of these billing types. */
  readonly accountTypes?: readonly string[];
};

const { profile, viewDocument, addDocumentPage, seguridad } = RouteNames;

const page = (opens: 'signIn' | 'profile', deepLinkUrl: string, ...words: string[]): DeepLink => ({
  deepLinkUrl,
  opens,
  translatedAppUrl: `/${words.join('/')}`,
});
const tab = (deepLinkUrl: string, word: string): DeepLink => ({ deepLinkUrl, opens: 'tab', tab: word });
/** Returns two deep links with the same target: one for lines, and one for home accounts. */
const ofBoth = (path: string, target: Target, more: Partial<DeepLink> = {}): DeepLink[] => [
  { ...target, ...more, deepLinkUrl: `/mobile${path}` } as DeepLink,
  { ...target, ...more, deepLinkUrl: `/home${path}` } as DeepLink,
];

const withBill = { accountTypes: [...PlanTypeWords.postpaid, ...PlanTypeWords.hybrid] };

/** All deep links by path, except the return links of payments (`payment-returns.ts`). */
export const DeepLinkTable: readonly DeepLink[] = [
  { deepLinkUrl: '/dashboard', opens: 'dashboard' },
  ...['', '/platform/app', '/platform/web', '/platform/mobile'].map((platform): DeepLink => ({
    deepLinkUrl: `/session${platform}`,
    opens: 'session',
  })),
  page('signIn', '/registro/phone-registration', RouteNames.signup, RouteNames.confirm_phone_registration),
  { deepLinkUrl: '/login', opens: 'signIn', translatedAppUrl: SignInPages.userName },
  { deepLinkUrl: '/phone-login', opens: 'signIn', translatedAppUrl: SignInPages.phone },

  page('profile', '/privacy', RouteNames.privacidad),
  page('profile', '/profile', profile),
  { deepLinkUrl: '/view-document', opens: 'profile', translatedAppUrl: `/${profile}`, event: 'GOTO_DOCUMENT_LIST' },
  page('profile', '/add-document', profile, viewDocument, addDocumentPage),
  page('profile', '/change-password', seguridad, RouteNames.changePassword),

  ...ofBoth('/billing', { opens: 'tab', tab: RouteNames.mobileHomeTab1 }, withBill),
  ...ofBoth('/balances', { opens: 'tab', tab: RouteNames.mobilePrepaidTab2 }),
  ...ofBoth('/services', { opens: 'tab', tab: RouteNames.mobileTab3 }),
  ...ofBoth('/other', { opens: 'tab', tab: RouteNames.mobileHomeTab5 }),
  tab('/mobile/consumptions', RouteNames.mobilePrepaidTab1),
  tab('/home/support', RouteNames.homeTab4),

  ...ofBoth(
    '/billing/pay',
    { opens: 'card', component: 'BillingCardComponent', event: 'DEEPLINK_BILL_PAYMENT' },
    withBill,
  ),
  ...ofBoth(
    '/billing/autopay',
    { opens: 'card', component: 'AutoPaymentComponent', event: 'DEEPLINK_AUTO_PAYMENT' },
    withBill,
  ),
  ...ofBoth(
    '/subscription',
    { opens: 'card', component: 'ManagePaymentSubscriptionComponent', event: 'DEEPLINK_SUBSCRIPTION' },
    withBill,
  ),
  ...ofBoth('/premium', { opens: 'premium' }, { isIncludeCheck: true }),

  ...ofBoth('/purchase', { opens: 'purchases' }),
  { deepLinkUrl: '/mobile/purchase/topups', opens: 'topUps' },
  ...ofBoth('/webcomponent', { opens: 'webComponent' }),

  { deepLinkUrl: '/home/consumptions', opens: 'nothing' },
  ...['/voiceDetails', '/smsDetails', '/balances/internetDetails', '/webview/{{webviewId}}'].flatMap((path) =>
    ofBoth(path, { opens: 'nothing' }),
  ),
];

const refusedToHybrid = ['/home/balances'];

/** Deep links that accounts of each kind can't open, because they don't have the page. */
const RestrictedDeepLinks: Record<PlanKind, readonly string[]> = {
  home: ['/mobile/balances', '/home/balances', '/home/consumptions', '/mobile/consumptions'],
  prepaid: ['', '/autopay', '/pay'].flatMap((path) => [`/home/billing${path}`, `/mobile/billing${path}`]),
  hybrid: refusedToHybrid,
  postpaid: refusedToHybrid,
};

export function deepLinkOf(path: string): DeepLink | undefined {
  return DeepLinkTable.find(({ deepLinkUrl, isIncludeCheck }) => {
    const rest = path.startsWith(`${deepLinkUrl}/`) ? path.slice(deepLinkUrl.length + 1) : undefined;
    return path === deepLinkUrl || (isIncludeCheck && rest && !rest.includes('/'));
  });
}

export function isRefused({ deepLinkUrl }: DeepLink, account: UserAccount): boolean {
  return RestrictedDeepLinks[planKindOf(account)].includes(deepLinkUrl);
}

/**
 * Returns the account that a deep link opens: the one that the link's query names, otherwise the first one of a
 * suitable type.
 */
export function accountOf(
  link: DeepLink,
  { msisdn, billingAccount, billingType }: LinkQuery,
  accounts: readonly UserAccount[],
): UserAccount | undefined {
  const isHome = !link.deepLinkUrl.startsWith('/mobile/');
  const usable = accounts.filter(({ maintenanceMode }) => !maintenanceMode);
  // Search only lines or only home accounts, because a line and a home account can have the same number.
  const ofUnit = usable.filter(isHome ? isHomeAccountCheck : isMobileAccountCheck);

  const number = msisdn || billingAccount;
  if (number) {
    const numberOf = (account: UserAccount) => (isHome ? account.billingAccountId : account.msisdn);
    return ofUnit.find((account) => numberOf(account) === number || account.displayId === number);
  }
  if (billingType) return ofUnit.find((account) => account.billingType === billingType);

  const { accountTypes } = link;
  if (!isHome && accountTypes && usable.length > 1) {
    return ofUnit.find((account) => accountTypes.includes(account.billingType ?? ''));
  }
  // Prefer home accounts to accounts of the type "convergent", which also count as home accounts.
  return ofUnit.find(({ businessUnit }) => businessUnit !== 'convergent') ?? ofUnit[0];
}
