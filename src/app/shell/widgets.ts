import { dashboardWidgets } from '../dashboard/widgets';
import { WIDGETS, type WidgetTable } from '@shared/widget-host/widgets';

/** Every widget that templates can name. A feature that has some adds its list here. */
const widgets: WidgetTable = { ...dashboardWidgets };

export const provideWidgets = () => ({ provide: WIDGETS, useValue: widgets });
