/*
 * Maps the name of each dashboard widget to a function that loads it, a height and, where needed,
 * its inputs. The components are imported inside functions, so a widget's code is fetched when
 * `load` is called and not together with this table. Heights and inputs can depend on the context,
 * such as the tab on which the widget appears, and inputs also on the template item.
 */
import type { TemplateItem } from '@core/records/account';
import { RouteNames } from '@core/names/routes';
import type { WidgetContext, WidgetTable } from '@shared/widget-host/widgets';

/**
 * Returns the inputs of `CallsMessagesComponent`, which shows minutes or messages, depending on the title in the
 * template.
 */
function callsOrMessages({ data }: TemplateItem) {
  const title = data?.['title'];
  // The comparison is exact. A missing title, or one in other letter case, means messages and
  // their icon.
  const isCalls = title === 'Llamadas';
  return {
    title,
    isFor: isCalls ? 'callData' : 'messageData',
    icon: `assets/imgs/${isCalls ? 'phone' : 'message'}.png`,
  };
}

/** Links and components that the template describes are menu entries on the tab "Más", and widgets on other tabs. */
const isRow = ({ pageName }: WidgetContext) => pageName === RouteNames.mobileHomeTab5;
/**
 * Uses the same test as the heights below, so that a widget drawn as a row also gets the height of
 * a row.
 */
const described = ({ data }: TemplateItem, context: WidgetContext) => ({ data, isListView: isRow(context) });
/**
 * Also the height of the two link entries further down, which don't depend on the tab.
 */
const ROW_HEIGHT = 56;

export const dashboardWidgets: WidgetTable = {
  WebComponent: {
    // The import yields the whole module, so `then` picks out the class. The literal path lets the
    // bundler put the widget in a chunk of its own.
    load: () => import('./web/web.component').then((m) => m.WebComponent),
    // Gives 56 on the tab with menu entries and 200 on the others.
    height: (context) => (isRow(context) ? ROW_HEIGHT : 200),
    inputs: described,
  },
  WebviewsComponent: {
    load: () => import('./web-link/webviews-component.component').then((m) => m.WebviewsComponentComponent),
    // Gives 56 for a row and 160 for a card.
    height: (context) => (isRow(context) ? ROW_HEIGHT : 160),
    inputs: described,
  },
  PremiumServiceComponent: {
    load: () => import('./premium-service/premium-service.component').then((m) => m.PremiumServiceComponent),
    height: 200,
  },
  InternetUsageComponent: {
    load: () => import('./internet-usage/internet-usage.component').then((m) => m.InternetUsageComponent),
    height: 380,
  },
  PackageDetailsComponent: {
    load: () => import('./package-details/package-details.component').then((m) => m.PackageDetailsComponent),
    height: 280,
  },
  CallsMessagesComponent: {
    load: () => import('./calls-messages/calls-messages.component').then((m) => m.CallsMessagesComponent),
    height: 221,
    inputs: callsOrMessages,
  },
  HybridBalanceComponent: {
    load: () => import('./hybrid-balance/hybrid-balance.component').then((m) => m.HybridBalanceComponent),
    height: 197,
    // Needs nothing from the template item. When the context has a new `refreshedAt`, the widget
    // sees it as a changed input.
    inputs: (_, { refreshedAt }) => ({ refreshCard: refreshedAt }),
  },
  NetworkQualityComponent: {
    load: () => import('./network-quality/network-quality.component').then((m) => m.NetworkQualityComponent),
    height: 200,
  },
  MyPlanHomeComponent: {
    load: () => import('./my-plan-home/my-plan-home.component').then((m) => m.MyPlanHomeComponent),
    height: 237,
  },
  MyPlanComponent: {
    load: () => import('./my-plan/my-plan.component').then((m) => m.MyPlanComponent),
    height: 493,
  },
  BalanceCardComponent: {
    load: () => import('./balance-card/balance-card.component').then((m) => m.BalanceCardComponent),
    height: 160,
  },
  WifiThreesixtyComponent: {
    load: () => import('./wifi-threesixty/wifi-threesixty.component').then((m) => m.WifiThreesixtyComponent),
    height: 238,
  },
  MedalliaLinkComponent: {
    load: () => import('./survey-link/medallia-link.component').then((m) => m.MedalliaLinkComponent),
    height: ROW_HEIGHT,
  },
  PremiumLinkComponent: {
    load: () => import('./premium/premium-link.component').then((m) => m.PremiumLinkComponent),
    height: ROW_HEIGHT,
  },
  PrepaidLaunchComponent: {
    load: () => import('./prepaid-launch/prepaid-launch.component').then((m) => m.PrepaidLaunchComponent),
    height: 240,
  },
};
