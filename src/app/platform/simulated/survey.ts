/*
 * Records the survey calls with their arguments. No form appears, and `showForm` resolves at once
 * without an answer.
 */
import type { SurveySdk } from '../external-sdks';
import type { SimulatedDevice } from './simulated-device';

export const surveySdk = (device: SimulatedDevice): SurveySdk => ({
  available: true,
  start: device.noteCalls('survey', 'start'),
  setParameter: device.noteCalls('survey', 'setParameter'),
  showForm: async (id) => device.note('survey', 'showForm', id),
});
