/*
 * Lists the widgets for offers by name, with their heights; each `load` imports its component only
 * when called, which keeps the components out of this module's own imports.
 */
import type { WidgetTable } from '@shared/widget-host/widgets';
import { CATALOGUE_CARDS } from './catalogue/catalogue-outline';

export const offersWidgets: WidgetTable = {
  FavoriteNumberComponent: {
    load: () => import('./favorites/favorite-number.component').then((m) => m.FavoriteNumberComponent),
    height: 220,
  },
  RechargeTypeComponent: {
    load: () => import('./catalogue/recharge-type.component').then((m) => m.RechargeTypeComponent),
    height: 640,
    cards: CATALOGUE_CARDS,
  },
  InternetPackagesComponent: {
    load: () => import('./internet-packages/internet-packages.component').then((m) => m.InternetPackagesComponent),
    height: 320,
  },
  ThirdPartyPackageComponent: {
    // The key and the class are spelled differently, so rename them separately.
    load: () => import('./third-party-package/thrid-party-package.component').then((m) => m.ThridPartyPackageComponent),
    height: 240,
  },
};
