import type { WidgetTable } from '@shared/widget-host/widgets';

export const offersWidgets: WidgetTable = {
  FavoriteNumberComponent: {
    load: () => import('./favorites/favorite-number.component').then((m) => m.FavoriteNumberComponent),
    height: 220,
  },
  RechargeTypeComponent: {
    load: () => import('./catalogue/recharge-type.component').then((m) => m.RechargeTypeComponent),
    height: 640,
  },
};
