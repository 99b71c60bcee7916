import { SocialLogin } from '@capgo/capacitor-social-login';
import { type SocialAccount, SocialAccounts, type SocialProvider, type SocialRequest } from '../social-accounts';
import { codeOf, isBuiltIn } from './answers';

export const socialAccounts: SocialAccounts = {
  available: isBuiltIn('SocialLogin'),
  signIn: (provider, request) =>
    ways[provider](request).catch((failure) => {
      if (codeOf(failure) === 'USER_CANCELLED') return undefined;
      throw failure;
    }),
  signOut: (provider) => SocialLogin.logout({ provider }),
};

const ways: Record<SocialProvider, (request: SocialRequest) => Promise<SocialAccount>> = {
  async google({ google }) {
    await SocialLogin.initialize({ google });
    // Name and address are told unasked. Who asks for them by name is refused on Android.
    const { result } = await SocialLogin.login({ provider: 'google', options: {} });
    if (result.responseType !== 'online') return {};
    return { email: result.profile.email ?? undefined, token: result.idToken ?? undefined };
  },
  async facebook({ facebook, permissions }) {
    await SocialLogin.initialize({ facebook });
    const options = { permissions: [...permissions] };
    const { result } = await SocialLogin.login({ provider: 'facebook', options });
    // Who doesn't want to be tracked on iOS gets the other token.
    return {
      email: result.profile.email ?? undefined,
      token: result.accessToken?.token ?? result.idToken ?? undefined,
    };
  },
};
