import type { MeasurementConfiguration } from '@core/records/network';
import { HandOver } from '@core/ui/navigator.service';

/** Data that the widget hands over to the speed test page. */
export const networkQualityHandOver = new HandOver<{ networkQualityDetails?: MeasurementConfiguration }>();
