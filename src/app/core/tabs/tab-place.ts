import { RouteNames } from '../names/routes';

export type TabsRoot = 'movil' | 'residencial';

export interface TabPlace {
  root: TabsRoot;
  tab: string;
}

/** The tab that an address leads to or below. The purchases page over the tabs is none. */
export function tabPlaceOf(path: string): (TabPlace & { isTabItself: boolean }) | undefined {
  const [, root, tab, ...below] = path.split('/');
  return tab && isTabsRoot(root) && tab !== RouteNames.modalPopup
    ? { root, tab, isTabItself: !below.length }
    : undefined;
}

/**
 * The route of the tab that an address leads to or below, such as "movil/facturacion". The purchases page over the tabs
 * stands for their tab, and has its name but for the capital.
 */
export function tabRouteOf(path: string): string | undefined {
  const [, root, tab] = path.split('/');
  return tab && isTabsRoot(root) ? `${root}/${tab.toLowerCase()}` : undefined;
}

/** Whether an address leads to the purchases: their tab, their page over the tabs, or what opens from there. */
export function isPurchasesPath(path: string): boolean {
  return path.split('/')[2]?.toLowerCase() === RouteNames.mobileTab4;
}

/** Whether an address leads to the purchases page over the tabs, or below it. */
export function isOverTabs(path: string): boolean {
  return path.split('/')[2] === RouteNames.modalPopup;
}

function isTabsRoot(word: string): word is TabsRoot {
  return word === RouteNames.mobileTabs || word === RouteNames.homeTabs;
}
