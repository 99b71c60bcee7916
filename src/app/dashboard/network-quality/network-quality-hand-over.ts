import type { MeasurementConfiguration } from '@core/records/network';
import { HandOver } from '@core/ui/navigator.service';

/** From the card to the speed test. */
export const networkQualityHandOver = new HandOver<{ networkQualityDetails?: MeasurementConfiguration }>();
