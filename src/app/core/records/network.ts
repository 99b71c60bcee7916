import type { BackendAction, BackendField, BackendValue } from './backend';

/** Values in the report of a speed test, in display order. */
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

/** Texts about measuring the quality of the mobile network, and whether the user has consented to it. */
export interface MeasurementConfiguration {
  config?: {
    title?: BackendValue<string> | null;
    description?: BackendValue<string> | null;
    form?: {
      /** Field for the user's consent to measuring the network's quality. `value` is true once they have agreed. */
      terms?: (BackendField & { description?: string | null; link?: BackendAction | null }) | null;
      speedTest?: SpeedTestTexts | null;
    } | null;
    actions?: { speedTest?: BackendAction | null } | null;
  } | null;
}
