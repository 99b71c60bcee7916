import { App } from '@capacitor/app';
import { Browser } from '@capacitor/browser';
import { Auth0Device } from '../auth0-device';
import { memoryCache } from '../memory-cache';
import { attempt } from './answers';

/**
 * Milliseconds to wait for the sign-in page's answer after the browser was closed. Without an answer, the sign-in
 * counts as cancelled. Android reports the closed browser just before the address by which the page returns.
 */
const RETURN_TIME = 1500;

export const auth0Device: Auth0Device = {
  async authorize({ domain, clientId, returnAddress, scope, screen_hint, prompt, returned }) {
    const { Auth0Client } = await import('@auth0/auth0-spa-js');
    // Let Auth0's client cache its tokens in memory only, because the app stores the session's tokens itself.
    const cached = new Map<string, unknown>();
    const client = new Auth0Client({
      domain,
      clientId,
      cache: memoryCache(cached),
      useRefreshTokens: true,
      authorizationParams: { redirect_uri: returnAddress, scope },
    });
    let answer: Promise<string> | undefined;
    await client.loginWithRedirect({
      authorizationParams: { screen_hint, prompt },
      openUrl: async (url) => {
        answer = visit(url, returnAddress);
      },
    });
    if (!answer) throw new Error('The sign-in page did not open');
    const address = await answer;
    returned?.();
    await client.handleRedirectCallback(address);
    const accessToken = (await client.getTokenSilently()) ?? '';
    // Take the refresh token from the cache, because Auth0's client has no method that returns it.
    const entries = [...cached.values()] as { body?: { refresh_token?: string } }[];
    const refreshToken = entries.map(({ body }) => body?.refresh_token).find(Boolean);
    return { accessToken, idToken: (await client.getIdTokenClaims())?.__raw, refreshToken };
  },
};

/** Opens the sign-in page and resolves with the address by which the page returns to the app. */
async function visit(url: string, returnAddress: string): Promise<string> {
  const state = new URL(url).searchParams.get('state');
  // Any app or page can open the app's return address. Accept only an address with the `state` of this sign-in.
  const isAnswer = (address: string) =>
    address.startsWith(returnAddress) && new URLSearchParams(address.split(/[?#]/)[1]).get('state') === state;

  let came: (address: string) => void = () => undefined;
  let left: () => void = () => undefined;
  const answer = new Promise<string>((resolve, reject) => {
    came = resolve;
    left = () => setTimeout(() => reject(new Error('user canceled')), RETURN_TIME);
  });
  const listeners = await Promise.all([
    App.addListener('appUrlOpen', ({ url: address }) => isAnswer(address) && came(address)),
    Browser.addListener('browserFinished', () => left()),
  ]);
  try {
    return await Promise.race([answer, Browser.open({ url }).then(() => answer)]);
  } finally {
    listeners.forEach((listener) => attempt(listener.remove()));
    await Browser.close().catch(() => undefined);
  }
}
