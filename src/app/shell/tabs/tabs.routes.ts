import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import type { TabsRoot } from '@core/tabs/tab-paths';
import { PurchasesModalRoutes } from '../purchases/purchases.routes';
import { provideWidgets } from '../widgets';
import { MorePageComponent } from './more-page/more-page.component';
import { TabChildRoutes } from './tab-child-routes';
import { TabPageComponent } from './tab-page/tab-page.component';
import { tabPages } from './tab-pages';
import { TabsComponent } from './tabs.component';

/**
 * Routes of all tabs. `TabsComponent` draws the header and the tab bar around them, and stays when the user switches
 * between a line and a home account.
 */
export const tabsRoutes: Routes = [
  {
    path: '',
    component: TabsComponent,
    providers: [provideWidgets()],
    children: [tabsUnder('movil'), tabsUnder('residencial')],
  },
];

function tabsUnder(root: TabsRoot): Routes[number] {
  const pages = Object.entries(tabPages[root]).map(([path, page]) => ({
    path,
    children: [{ path: '', component: TabPageComponent, data: { page } }, ...TabChildRoutes],
  }));
  const more = {
    path: RouteNames.mobileHomeTab5,
    children: [{ path: '', component: MorePageComponent }, ...TabChildRoutes],
  };
  const purchases = { path: RouteNames.modalPopup, children: PurchasesModalRoutes };
  // An address without a tab leads to the list of accounts, because the first tab depends on the account.
  const noTab = { path: '', pathMatch: 'full', redirectTo: `/${RouteNames.dashboard}` } as const;
  return { path: root, children: [noTab, ...pages, more, purchases] };
}
