import { type Settings, auth0Address } from '@core/settings';
import { userUUID } from '@core/storage/stored-keys';

export type HeaderName =
  'Content-Type' | 'client-version' | 'Authorization' | 'x-api-key' | 'x-refresh-token' | 'x-id-token';

/** Back end, or one of its paths, with the headers and fields that its requests need. */
export interface RequestRules {
  base: string;
  headers: readonly HeaderName[];
  /** True if headers that the request already has aren't replaced. */
  keepsOwnHeaders?: true;
  /**
   * Field that is added to the body of write requests: the trace, which names the channel, or the identity provider.
   */
  fields?: 'trace' | 'provider';
  /** True if the back end answers with plain text instead of JSON. */
  answersText?: true;
}

function allRules(settings: Settings, withoutToken: boolean): RequestRules[] {
  // `withoutToken` applies only to the app's own back ends.
  const app: Omit<RequestRules, 'base'> = {
    headers: ['Content-Type', 'client-version', ...(withoutToken ? [] : (['Authorization'] as const))],
  };
  const user = { headers: ['Content-Type', 'Authorization', 'x-api-key'], fields: 'trace' } as const;
  const linking = { ...user, headers: [...user.headers, 'x-refresh-token'] } as const;
  const scan = { ...user, keepsOwnHeaders: true } as const;

  const identity = settings.identityServerUrl;
  return [
    { base: settings.cmsServerUrl, ...app },
    { base: settings.legacyServerUrl, ...app },
    { base: settings.unaraServerUrl, ...app },
    { base: identity, headers: ['x-api-key'], fields: 'trace' },
    ...under(identity, {
      '/auth/login/ott': { headers: ['x-api-key'], fields: 'provider' },
      '/auth/refresh-token': { headers: ['x-api-key', 'x-refresh-token', 'x-id-token'], fields: 'trace' },
      '/users/me': user,
      // Contact data is sent with a token only for the signed-in user: users who are registering have none yet.
      [`/users/${userUUID.get()}/contact-mediums`]: user,
      '/users/me/accounts': linking,
      '/users/me/identifications': linking,
      '/users/me/ekyc/live-facemaps': scan,
      '/users/me/ekyc/document-scans': scan,
    }),
    ...under(auth0Address(settings), {
      '/dbconnections/change_password': { headers: ['Content-Type'], answersText: true },
    }),
  ];
}

/**
 * Returns the most specific entry that contains the address. Addresses of other servers have none, and get no headers
 * or fields.
 */
export function requestRulesFor(url: string, settings: Settings, withoutToken = false): RequestRules | undefined {
  return allRules(settings, withoutToken)
    .filter(({ base }) => liesUnder(base, url))
    .sort((a, b) => b.base.length - a.base.length)[0];
}

/**
 * Tells whether an address has the origin of the base and begins with its path segments. An empty base contains no
 * address.
 */
function liesUnder(base: string, url: string): boolean {
  if (!base) return false;
  const [root, address] = [new URL(base), new URL(url, document.baseURI)];
  return address.origin === root.origin && `${address.pathname}/`.startsWith(root.pathname.replace(/\/*$/, '/'));
}

function under(base: string, rows: Record<string, Omit<RequestRules, 'base'>>): RequestRules[] {
  return base ? Object.entries(rows).map(([path, row]) => ({ base: base + path, ...row })) : [];
}
