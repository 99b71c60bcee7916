import { FlowPageNames } from '@core/names/flow-pages';
import { LoginPagePaths, RouteNames, SignInPages, decodedPath } from '@core/names/routes';

export interface StartSituation {
  /** What was opened, with its query. */
  address: string;
  isSignedIn: boolean;
  /** The route word of the selected account's tabs; nothing without one. */
  accountRoot?: 'movil' | 'residencial';
  onWeb: boolean;
  isDesktop: boolean;
}

const dashboard = `/${RouteNames.dashboard}`;
const purchasesTab = `/${RouteNames.mobileTabs}/${RouteNames.mobileTab4}`;
/** On phones a line's purchases have the whole screen. */
const purchasesPage = `/${RouteNames.mobileTabs}/${RouteNames.modalPopup}`;

/** The page on which a start ends, whatever address it began with. */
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
  // The account that was open may be another one by now.
  if (isTab && root !== accountRoot) return dashboard;
  if ([purchasesTab, purchasesPage].includes(start ?? path)) return isDesktop ? purchasesTab : purchasesPage;
  return start ?? address;
}

/** What a step of a flow needs is gone after a reload: the page where the flow began. Nothing for other pages. */
function startOfFlow(path: string): string | undefined {
  const words = path.split('/');
  const step = words.findIndex((word) => FlowPageNames.some((name) => word.includes(name)));
  return step < 0 ? undefined : words.slice(0, step).join('/');
}
