import type { TabsRoot } from '@core/tabs/tab-paths';

/** Properties of a tab: its names for analytics, and whether it shows offers or bills. */
export interface TabPage {
  /** Names under which analytics records a view of the tab: for a home account, a prepaid line and any other line. */
  pageView: readonly [home: string, prepaid: string, other: string];
  /** True if the offers are loaded again when the user pulls the tab down. */
  holdsOffers?: true;
  /** True if the tab shows a confirmation after the customer has set up an automatic payment from it. */
  holdsBill?: true;
}

const billing: TabPage = { pageView: ['Billing', 'Balance', 'Billing'], holdsBill: true };
const consumption: TabPage = { pageView: ['Plan', 'Consumption', 'Consumption'] };
const services: TabPage = { pageView: ['Compras', 'Plan', 'Plan'], holdsOffers: true };
const purchases: TabPage = { pageView: ['Soporte', 'Compras', 'Compras'], holdsOffers: true };

/**
 * Analytics names of the tabs, and whether they show offers or bills. The keys are the two segments of a tab's address,
 * such as "movil" and "consumos". The tab "mas" isn't listed, because it has a page of its own.
 */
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
