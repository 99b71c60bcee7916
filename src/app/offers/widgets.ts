import type { WidgetTable } from '@shared/widget-host/widgets';

export const offersWidgets: WidgetTable = {
  RechargeTypeComponent: {
    load: () => import('./catalogue/recharge-type.component').then((m) => m.RechargeTypeComponent),
    height: 640,
  },
};
