import { type Settings, auth0Address } from '@core/settings';
import { userUUID } from '@core/storage/stored-keys';

export type HeaderName =
  'Content-Type' | 'client-version' | 'Authorization' | 'x-api-key' | 'x-refresh-token' | 'x-id-token';

/** What requests to a place of a back end carry. */
export interface Place {
  base: string;
  headers: readonly HeaderName[];
  /** Headers that the request brings win over these. */
  keepsOwnHeaders?: true;
  /** What writes get in their body: the channel that they come from, or who the identity provider is. */
  fields?: 'trace' | 'provider';
  /** Answers with a sentence instead of a record. */
  answersText?: true;
}

function places(settings: Settings, withoutToken: boolean): Place[] {
  // Only the app back end has requests that go without the session's token.
  const app: Omit<Place, 'base'> = {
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
      // Of the signed-in user alone: new users have no token to send.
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

/** The closest place that the address lies in. Addresses of anybody else have none, and get nothing of ours. */
export function placeOf(url: string, settings: Settings, withoutToken = false): Place | undefined {
  return places(settings, withoutToken)
    .filter(({ base }) => liesUnder(base, url))
    .sort((a, b) => b.base.length - a.base.length)[0];
}

/** Same origin, and the base's path segments first. An empty base holds nothing. */
function liesUnder(base: string, url: string): boolean {
  if (!base) return false;
  const [root, address] = [new URL(base), new URL(url, document.baseURI)];
  return address.origin === root.origin && `${address.pathname}/`.startsWith(root.pathname.replace(/\/*$/, '/'));
}

function under(base: string, rows: Record<string, Omit<Place, 'base'>>): Place[] {
  return base ? Object.entries(rows).map(([path, row]) => ({ base: base + path, ...row })) : [];
}
