import type { Settings } from '@core/settings';

/** Who a request goes to. An outside page gets nothing of ours. */
export type Recipient = 'app' | 'identity' | 'identityUser' | 'auth0PasswordChange' | 'outside';

/** The longest base that the address lies under decides. */
export function recipientOf(url: string, settings: Settings): Recipient {
  const identity = settings.identityServerUrl;
  const places: readonly (readonly [base: string, recipient: Recipient])[] = [
    [settings.cmsServerUrl, 'app'],
    [settings.legacyServerUrl, 'app'],
    [settings.unaraServerUrl, 'app'],
    [identity, 'identity'],
    [identity && `${identity}/users/me`, 'identityUser'],
    [settings.AUTH0_DOMAIN && `https://${settings.AUTH0_DOMAIN}/dbconnections/change_password`, 'auth0PasswordChange'],
  ];
  const [closest] = places.filter(([base]) => liesUnder(base, url)).sort((a, b) => b[0].length - a[0].length);
  return closest?.[1] ?? 'outside';
}

/** Same origin, and the base's path segments first. A look-alike host or path is not under it; nothing is under an empty base. */
export function liesUnder(base: string, url: string): boolean {
  if (!base) return false;
  const [root, address] = [new URL(base), new URL(url, document.baseURI)];
  const folder = root.pathname.replace(/\/*$/, '/');
  return address.origin === root.origin && `${address.pathname}/`.startsWith(folder);
}
