/** Leaves one leading slash: browsers take what follows two for another host. */
export const withOneSlash = (address: string): string => address.replace(/^\/{2,}/, '/');

interface ParsedLink {
  readonly host: string;
  /** What the app's own address would be. */
  readonly address: string;
}

/** The app's address for a link as devices give it: "kelda://mobile/billing" or "https://…/mobile/billing". */
export function addressOf(url: string): string | undefined {
  const link = parsed(url);
  // Some mailers wrap a link in another. Only one of the same host counts: the address names a page of ours alone.
  const [, wrapped] = /[?&]redirect=(.+)$/.exec(url) ?? [];
  const inner = wrapped && (parsed(wrapped) ?? parsed(decoded(wrapped.split('&', 1)[0])));
  return (inner && inner.host === link?.host ? inner : link)?.address;
}

function parsed(url: string): ParsedLink | undefined {
  const [, scheme, host, path, query = ''] = /^([a-z][a-z\d+.-]*):\/\/([^/?#]*)([^?#]*)(\?[^#]*)?/i.exec(url) ?? [];
  if (scheme === undefined) return undefined;
  // Of the app's own scheme the first word stands where others have their host.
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
