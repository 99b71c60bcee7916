import { billingWidgets } from '../billing/widgets';
import { dashboardWidgets } from '../dashboard/widgets';
import { offersWidgets } from '../offers/widgets';
import { WIDGETS, type WidgetTable } from '@shared/widget-host/widgets';

/** Every widget that templates can name. A feature that has some adds its list here. */
const widgets: WidgetTable = { ...dashboardWidgets, ...billingWidgets, ...offersWidgets };

export const provideWidgets = () => ({ provide: WIDGETS, useValue: widgets });
