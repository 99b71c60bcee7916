import { RouteNames } from '../names/routes';

export type TabsRoot = 'movil' | 'residencial';

export interface TabPath {
  root: TabsRoot;
  tab: string;
}

/**
 * Returns the tab to which a page belongs, by the page's address. Undefined for the purchases page that covers the
 * tabs.
 */
export function parseTabPath(path: string): (TabPath & { isTabItself: boolean }) | undefined {
  const [, root, tab, ...below] = path.split('/');
  return tab && isTabsRoot(root) && tab !== RouteNames.modalPopup
    ? { root, tab, isTabItself: !below.length }
    : undefined;
}

/**
 * Returns the route of the tab to which an address belongs, such as "movil/facturacion". The purchases page that covers
 * the tabs has the route "movil/Compras", and belongs to the tab "movil/compras".
 */
export function tabRouteOf(path: string): string | undefined {
  const [, root, tab] = path.split('/');
  return tab && isTabsRoot(root) ? `${root}/${tab.toLowerCase()}` : undefined;
}

/**
 * Tells whether an address belongs to the purchases: their tab, the page that covers the tabs, or a page below them.
 */
export function isPurchasesPath(path: string): boolean {
  return path.split('/')[2]?.toLowerCase() === RouteNames.mobileTab4;
}

/** Tells whether an address opens the purchases page that covers the tabs, or a page below it. */
export function isOverTabs(path: string): boolean {
  return path.split('/')[2] === RouteNames.modalPopup;
}

function isTabsRoot(word: string): word is TabsRoot {
  return word === RouteNames.mobileTabs || word === RouteNames.homeTabs;
}
