import { getSelectedAccountType, isHomeAccountCheck } from '../accounts/account-rules';
import type { PlanKind } from '../names/accounts';
import { PlanTypeWords } from '../names/plan-types';
import { RouteNames, SignInPages } from '../names/routes';
import type { UserAccount } from '../records/account';

export interface DeepLink {
  /** As it stands in links: compared whole, and with case. */
  readonly deepLinkUrl: string;
  readonly translatedAppUrl: string;
  /** Whose page it is: an account's tab, the user's own page, or one for who is signed out. */
  readonly opens: 'dashboard' | 'tab' | 'profile' | 'signIn';
  /** Among several accounts only lines of these billing types are chosen. */
  readonly accountTypes?: readonly string[];
  /** It asks to store one more means to pay bills, wherever the account lists them. */
  readonly addsSubscription?: true;
}

const row = (opens: DeepLink['opens'], deepLinkUrl: string, ...words: string[]): DeepLink => ({
  deepLinkUrl,
  translatedAppUrl: `/${words.join('/')}`,
  opens,
});

const { dashboard, mobileTabs, homeTabs, profile, viewDocument, addDocumentPage, seguridad } = RouteNames;

const withBill = { accountTypes: [...PlanTypeWords.postpaid, ...PlanTypeWords.hybrid] };

/** Every path that may reach the app from outside, with the page that it opens. */
export const DeepLinkTable: readonly DeepLink[] = [
  row('dashboard', '/dashboard', dashboard),
  row('dashboard', '/session', dashboard),
  row('dashboard', '/session/platform/app', dashboard),
  row('dashboard', '/session/platform/web', dashboard),
  row('dashboard', '/session/platform/mobile', dashboard),
  row('signIn', '/registro/phone-registration', RouteNames.signup, RouteNames.confirm_phone_registration),
  row('tab', '/home/support', homeTabs, RouteNames.homeTab4),
  { deepLinkUrl: '/login', translatedAppUrl: SignInPages.userName, opens: 'signIn' },
  { deepLinkUrl: '/phone-login', translatedAppUrl: SignInPages.phone, opens: 'signIn' },
  row('tab', '/mobile/other', mobileTabs, RouteNames.mobileHomeTab5),
  { ...row('tab', '/mobile/billing', mobileTabs, RouteNames.mobileHomeTab1), ...withBill },
  {
    ...row('tab', '/mobile/subscription', mobileTabs, RouteNames.mobileHomeTab1),
    ...withBill,
    addsSubscription: true,
  },
  { ...row('tab', '/home/subscription', homeTabs, RouteNames.mobileHomeTab1), addsSubscription: true },
  row('tab', '/mobile/balances', mobileTabs, RouteNames.mobilePrepaidTab2),
  row('tab', '/home/other', homeTabs, RouteNames.mobileHomeTab5),
  row('tab', '/home/billing', homeTabs, RouteNames.mobileHomeTab1),
  row('tab', '/home/balances', homeTabs, RouteNames.mobilePrepaidTab2),
  row('tab', '/mobile/services', mobileTabs, RouteNames.mobileTab3),
  row('tab', '/home/services', homeTabs, RouteNames.homeTab2),
  row('tab', '/mobile/consumptions', mobileTabs, RouteNames.mobilePrepaidTab1),
  row('profile', '/privacy', RouteNames.privacidad),
  row('profile', '/profile', profile),
  row('profile', '/view-document', profile),
  row('profile', '/add-document', profile, viewDocument, addDocumentPage),
  row('profile', '/change-password', seguridad, RouteNames.changePassword),
];

const refusedToHybrid = ['/home/balances'];

/** What an account of a kind has no page for. */
const RestrictedDeepLinks: Record<PlanKind, readonly string[]> = {
  home: ['/mobile/balances', '/home/balances', '/mobile/consumptions'],
  prepaid: ['/home/billing', '/mobile/billing'],
  hybrid: refusedToHybrid,
  postpaid: refusedToHybrid,
};

export function deepLinkOf(path: string): DeepLink | undefined {
  return DeepLinkTable.find(({ deepLinkUrl }) => deepLinkUrl === path);
}

export function isRefused({ deepLinkUrl }: DeepLink, account: UserAccount): boolean {
  return RestrictedDeepLinks[getSelectedAccountType(account)].includes(deepLinkUrl);
}

/** The account that a link is about: the one that its query names, else the first that fits. */
export function accountOf(
  link: DeepLink,
  query: URLSearchParams,
  accounts: readonly UserAccount[],
): UserAccount | undefined {
  const usable = accounts.filter(({ maintenanceMode }) => !maintenanceMode);
  const isHome = !link.deepLinkUrl.startsWith('/mobile/');
  const unit = isHome ? 'home' : 'mobile';

  const number = query.get('msisdn') || query.get('billingAccount');
  if (number) {
    const numberOf = (account: UserAccount) => (isHome ? account.billingAccountId : account.msisdn);
    return usable.find((account) => numberOf(account) === number || account.displayId === number);
  }
  const ofUnit = usable.filter((account) => (isHome ? isHomeAccountCheck(account) : account.businessUnit === unit));
  const billingType = query.get('billingType');
  if (billingType) return ofUnit.find((account) => account.billingType === billingType);

  const { accountTypes } = link;
  if (accountTypes && usable.length > 1) {
    return ofUnit.find((account) => accountTypes.includes(account.billingType ?? ''));
  }
  // A convergent account stands in for a home account where there is none.
  return ofUnit.find(({ businessUnit }) => businessUnit === unit) ?? ofUnit[0];
}
