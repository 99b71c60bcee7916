import type { SurveyKit } from '../outside-kits';
import type { SimulatedDevice } from './simulated-device';

export const surveyKit = (device: SimulatedDevice): SurveyKit => ({
  available: true,
  start: device.noteCalls('survey', 'start'),
  setParameter: device.noteCalls('survey', 'setParameter'),
  showForm: async (id) => device.note('survey', 'showForm', id),
});
