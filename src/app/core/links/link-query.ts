export type LinkQuery = Readonly<Record<string, string | undefined>>;

/** Reads the query of an address. A "+" stays a plus sign, because mail addresses and tokens contain it. */
export function linkQueryOf(address: string): LinkQuery {
  const query = address.split('#', 1)[0].split('?').slice(1).join('?');
  return Object.fromEntries(
    query.split('&').flatMap((pair) => {
      const [name, ...value] = pair.split('=');
      return value.length ? [[name, decoded(value.join('='))]] : [];
    }),
  );
}

/** Returns the text of a query that contains only the parameters listed in `names`. */
export function queryTextOf(query: LinkQuery, names: readonly string[]): string {
  return names.flatMap((name) => (query[name] ? [`${name}=${encodeURIComponent(query[name])}`] : [])).join('&');
}

function decoded(value: string): string {
  try {
    return decodeURIComponent(value);
  } catch {
    return value;
  }
}
