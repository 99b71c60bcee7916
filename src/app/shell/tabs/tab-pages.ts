import type { TabsRoot } from '@core/tabs/tab-paths';

/** Properties that differ between the tabs of an account. */
export interface TabPage {
  /** Names of the tab's page view in analytics, for a home account, a prepaid line and any other line. */
  pageView: readonly [home: string, prepaid: string, other: string];
  /** True if pulling the tab down also loads the offers again. */
  holdsOffers?: true;
  /** True if the tab confirms an automatic payment that was set up from it. */
  holdsBill?: true;
}

const billing: TabPage = { pageView: ['Billing', 'Balance', 'Billing'], holdsBill: true };
const consumption: TabPage = { pageView: ['Plan', 'Consumption', 'Consumption'] };
const services: TabPage = { pageView: ['Compras', 'Plan', 'Plan'], holdsOffers: true };
const purchases: TabPage = { pageView: ['Soporte', 'Compras', 'Compras'], holdsOffers: true };

/** Tabs by the two segments of their routes. The tab "mas" isn't listed, because it has a page of its own. */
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
