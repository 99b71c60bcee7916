/** Reduces leading slashes to one, because browsers treat the text after "//" as another host. */
export const withOneSlash = (address: string): string => address.replace(/^\/{2,}/, '/');

interface ParsedLink {
  readonly host: string;
  /** Path and query of the page that the link opens in the app. */
  readonly address: string;
}

/**
 * Converts a link that the device received, such as "kelda://mobile/billing" or "https://…/mobile/billing", into an
 * address within the app.
 */
export function addressOf(url: string): string | undefined {
  const link = parsed(url);
  // Some mail services put a link inside another one. Use the inner link only if both links have the same host.
  // Otherwise, this app would open a path of another site.
  const [, wrapped] = /[?&]redirect=(.+)$/.exec(url) ?? [];
  const inner = wrapped && (parsed(wrapped) ?? parsed(decoded(wrapped.split('&', 1)[0])));
  return (inner && inner.host === link?.host ? inner : link)?.address;
}

function parsed(url: string): ParsedLink | undefined {
  const [, scheme, host, path, query = ''] = /^([a-z][a-z\d+.-]*):\/\/([^/?#]*)([^?#]*)(\?[^#]*)?/i.exec(url) ?? [];
  if (scheme === undefined) return undefined;
  // In a link with the app's own scheme, such as "kelda://mobile/billing", the first word is part of the path, not a
  // host.
  const isOwn = scheme.toLowerCase() === 'kelda';
  return { host: host.toLowerCase(), address: withOneSlash(isOwn ? `/${host}${path}` : path) + query };
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
