/*
 * Records sign-ins and sign-outs, and turns the device's `socialAccount` into an account,
 * undefined or a rejection.
 */
import type { SocialAccounts } from '../social-accounts';
import type { SimulatedDevice } from './simulated-device';

export const socialAccounts = (device: SimulatedDevice): SocialAccounts => ({
  available: true,
  async signIn(provider, request) {
    device.note('social accounts', 'signIn', provider, request);
    const answer = device.socialAccount;
    // This promise never settles, so that the app's handling of a provider that gives no answer
    // can be tried.
    if (answer === 'silent') return new Promise<never>(() => undefined);
    if (answer === 'cancelled') return undefined;
    if (answer === 'refused') throw new Error(answer);
    return answer;
  },
  signOut: async (provider) => device.note('social accounts', 'signOut', provider),
});
