import { RouteNames } from '@core/names/routes';

/** What sets the tab pages of an account apart. */
export interface TabPage {
  /** The name of its page view for a home account, a prepaid line and any other line. */
  pageView: readonly [home: string, prepaid: string, other: string];
  /** Pulling it down asks for the offers again, too. */
  holdsOffers?: true;
  /** Tells of an automatic payment that was set up from here. */
  holdsBill?: true;
}

const billing: TabPage = { pageView: ['Billing', 'Balance', 'Billing'], holdsBill: true };
const consumption: TabPage = { pageView: ['Plan', 'Consumption', 'Consumption'] };
const services: TabPage = { pageView: ['Compras', 'Plan', 'Plan'], holdsOffers: true };
const purchases: TabPage = { pageView: ['Soporte', 'Compras', 'Compras'], holdsOffers: true };

export type TabsRoot = 'movil' | 'residencial';

/** By the root and the route word of a tab. "mas" has a page of its own. */
export const tabPages: Readonly<Record<TabsRoot, Readonly<Record<string, TabPage | undefined>>>> = {
  movil: {
    consumos: consumption,
    saldos: billing,
    facturacion: billing,
    servicios: services,
    compras: purchases,
  },
  residencial: {
    facturacion: billing,
    servicios: consumption,
    compras: services,
    'soporte-tecnico': purchases,
  },
};

export interface TabPlace {
  root: TabsRoot;
  tab: string;
}

/** The tab that an address leads to or below. The purchases page over the tabs is none. */
export function tabPlaceOf(path: string): (TabPlace & { isTabItself: boolean }) | undefined {
  const [, root, tab, ...below] = path.split('/');
  if (root !== RouteNames.mobileTabs && root !== RouteNames.homeTabs) return undefined;
  return tab && tab !== RouteNames.modalPopup ? { root, tab, isTabItself: !below.length } : undefined;
}

/** Whether an address leads to the purchases: their tab, their page over the tabs, or what opens from there. */
export function isPurchasesPath(path: string): boolean {
  return path.split('/')[2]?.toLowerCase() === RouteNames.mobileTab4;
}

/** Whether an address leads to the purchases page over the tabs, or below it. */
export function isOverTabs(path: string): boolean {
  return path.split('/')[2] === RouteNames.modalPopup;
}
