/*
 * Records a prompt, then confirms or refuses it according to the device's `biometricRefusal`.
 */
import { BiometricError, type BiometricPrompt } from '../biometric-prompt';
import type { SimulatedDevice } from './simulated-device';

export const biometrics = (device: SimulatedDevice): BiometricPrompt => ({
  kind: async () => device.biometricKind,
  async confirm(texts) {
    device.note('biometrics', 'confirm', texts);
    // Looks again every 100 ms, so an open prompt settles once `biometricRefusal` changes:
    // undefined confirms it, a code rejects it.
    while (device.biometricRefusal === 'open') await new Promise((resolve) => setTimeout(resolve, 100));
    if (device.biometricRefusal !== undefined) throw new BiometricError(device.biometricRefusal);
  },
});
