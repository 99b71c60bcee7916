import { billingWidgets } from '../billing/widgets';
import { dashboardWidgets } from '../dashboard/widgets';
import { offersWidgets } from '../offers/widgets';
import { paymentsWidgets } from '../payments/widgets';
import { WIDGETS, type WidgetTable } from '@shared/widget-host/widgets';

/** All widgets that templates can name. A feature with widgets adds its list here. */
const widgets: WidgetTable = { ...dashboardWidgets, ...billingWidgets, ...offersWidgets, ...paymentsWidgets };

export const provideWidgets = () => ({ provide: WIDGETS, useValue: widgets });
