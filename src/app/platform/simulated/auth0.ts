/*
 * Records the sign-in options, then answers with the device's `signIn`, or rejects while that is
 * undefined, as it is at first.
 */
import type { Auth0Device } from '../auth0-device';
import type { SimulatedDevice } from './simulated-device';

export const auth0Device = (device: SimulatedDevice): Auth0Device => ({
  async authorize(options) {
    device.note('auth0', 'authorize', options);
    if (!device.signIn) throw new Error('user canceled');
    return device.signIn;
  },
});
