import type { BackendAction, BackendField, BackendValue } from './backend';

/** What a speed test measured, in the order of its report. */
export type SpeedTestField =
  | 'serverTitle'
  | 'uploadTitle'
  | 'downloadTitle'
  | 'connectionTypeTitle'
  | 'packageLostTitle'
  | 'latencyTitle'
  | 'fluctiationTitle';

export type SpeedTestTexts = Partial<
  Record<SpeedTestField | 'speedDisclaimer' | 'costDisclaimer' | 'resultTitle' | 'timeTitle', BackendValue | null>
> & { link?: BackendAction | null };

/** What the app says of measuring the mobile network, and whether the user agreed to it. */
export interface MeasurementConfiguration {
  config?: {
    title?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    form?: {
      /** Its value is true once the user has agreed. */
      terms?: (BackendField & { description?: string | null; link?: BackendAction | null }) | null;
      speedTest?: SpeedTestTexts | null;
    } | null;
    actions?: { speedTest?: BackendAction | null } | null;
  } | null;
}
