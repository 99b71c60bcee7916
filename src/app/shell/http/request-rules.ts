import { type Settings, auth0Address } from '@core/settings';
import { userUUID } from '@core/storage/stored-keys';

export type HeaderName =
  'Content-Type' | 'client-version' | 'Authorization' | 'x-api-key' | 'x-refresh-token' | 'x-id-token';

/** Headers and fields that a back end requires in its requests. Some paths of a back end have rules of their own. */
export interface RequestRules {
  base: string;
  headers: readonly HeaderName[];
  /** True if headers that the caller has already set on the request are kept. */
  keepsOwnHeaders?: true;
  /**
   * Data that the app adds to the body of a request: `trace` says through which channel the user signed in, `provider`
   * names Auth0 in countries that use it.
   */
  fields?: 'trace' | 'provider';
  /** True if the back end answers with plain text instead of JSON. */
  answersText?: true;
}

function allRules(settings: Settings, withoutToken: boolean): RequestRules[] {
  // `withoutToken` removes the token only from requests to the app's own back ends.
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
 * Returns the rules for an address. If several match, the longest path counts. Requests to other servers have no rules,
 * and get no headers or fields.
 */
export function requestRulesFor(url: string, settings: Settings, withoutToken = false): RequestRules | undefined {
  return allRules(settings, withoutToken)
    .filter(({ base }) => liesUnder(base, url))
    .sort((a, b) => b.base.length - a.base.length)[0];
}

/**
 * Tells whether an address belongs to a back end: it has the same origin, and its path begins with the back end's path.
 * An empty `base` means that this country has no such back end.
 */
function liesUnder(base: string, url: string): boolean {
  if (!base) return false;
  const [root, address] = [new URL(base), new URL(url, document.baseURI)];
  return address.origin === root.origin && `${address.pathname}/`.startsWith(root.pathname.replace(/\/*$/, '/'));
}

function under(base: string, rows: Record<string, Omit<RequestRules, 'base'>>): RequestRules[] {
  return base ? Object.entries(rows).map(([path, row]) => ({ base: base + path, ...row })) : [];
}
