import { SocialLogin } from '@capgo/capacitor-social-login';
import { SocialAccounts } from '../social-accounts';

export const socialAccounts: SocialAccounts = {
  available: true,
  async signIn(provider, { permissions, google, facebook }) {
    const scopes = [...permissions];
    if (provider === 'google') {
      await SocialLogin.initialize({ google });
      const { result } = await SocialLogin.login({ provider, options: { scopes } });
      if (result.responseType !== 'online') return {};
      return { email: result.profile.email ?? undefined, token: result.idToken ?? undefined };
    }
    await SocialLogin.initialize({ facebook });
    const { result } = await SocialLogin.login({ provider, options: { permissions: scopes } });
    return { email: result.profile.email ?? undefined, token: result.accessToken?.token };
  },
  signOut: (provider) => SocialLogin.logout({ provider }),
};
