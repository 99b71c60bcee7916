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
    // Google sends name and e-mail address by default. On Android, a request that lists them as scopes is refused.
    const { result } = await SocialLogin.login({ provider: 'google', options: {} });
    if (result.responseType !== 'online') return {};
    return { email: result.profile.email ?? undefined, token: result.idToken ?? undefined };
  },
  async facebook({ facebook, permissions }) {
    await SocialLogin.initialize({ facebook });
    const options = { permissions: [...permissions] };
    const { result } = await SocialLogin.login({ provider: 'facebook', options });
    // On iOS, Facebook sends only an id token for users who have refused tracking.
    return {
      email: result.profile.email ?? undefined,
      token: result.accessToken?.token ?? result.idToken ?? undefined,
    };
  },
};
