import type { WidgetTable } from '@shared/widget-host/widgets';

export const offersWidgets: WidgetTable = {};
