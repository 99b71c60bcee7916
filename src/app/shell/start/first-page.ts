import { FlowPageNames } from '@core/names/flow-pages';
import { LoginPagePaths, RouteNames, SignInPages, decodedPath } from '@core/names/routes';

export interface StartSituation {
  /** Address with which the user opened the app, including its query. */
  address: string;
  isSignedIn: boolean;
  /** First segment of the route to the selected account's tabs. Undefined if no account is selected. */
  accountRoot?: 'movil' | 'residencial';
  onWeb: boolean;
  isDesktop: boolean;
}

const dashboard = `/${RouteNames.dashboard}`;
const purchasesTab = `/${RouteNames.mobileTabs}/${RouteNames.mobileTab4}`;
/** Address of the purchases page on phones, where it covers the tabs. */
const purchasesPage = `/${RouteNames.mobileTabs}/${RouteNames.modalPopup}`;

/** Returns the page that the app shows first. It isn't always the page at the address that the user opened. */
export function firstPage({ address, isSignedIn, accountRoot, onWeb, isDesktop }: StartSituation): string {
  if (!onWeb) return isSignedIn ? dashboard : SignInPages.methods;
  const path = decodedPath(address);
  if (!isSignedIn) {
    if (path === `/${RouteNames.resetPassword}`) return SignInPages.userName;
    return LoginPagePaths.some((open) => open === path) ? address : SignInPages.methods;
  }
  const start = startOfFlow(path);
  const [, root] = path.split('/');
  const isTab = root === RouteNames.mobileTabs || root === RouteNames.homeTabs;
  if (path === '/' || start === '' || start === `/${RouteNames.addServices}`) return dashboard;
  // Open the list of accounts if the address is a tab of another account, such as a home account while a line is
  // selected.
  if (isTab && root !== accountRoot) return dashboard;
  if ([purchasesTab, purchasesPage].includes(start ?? path)) return isDesktop ? purchasesTab : purchasesPage;
  return start ?? address;
}

/**
 * Returns the page where a flow began, if the path is one of its steps: the data that a step needs is lost by a reload.
 * Returns undefined for other pages.
 */
function startOfFlow(path: string): string | undefined {
  const words = path.split('/');
  const step = words.findIndex((word) => FlowPageNames.some((name) => word.includes(name)));
  return step < 0 ? undefined : words.slice(0, step).join('/');
}
