import type { TabsRoot } from '@core/tabs/tab-place';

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
