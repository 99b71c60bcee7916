/**
 * Builds back-end addresses: every value put into the text is encoded, so that a value from outside
 * stays one path segment or one query value.
 *
 *     address`/api/v2.0/payment/${type}/uuid/${uuid}/code?_format=json`
 */
export function address(parts: TemplateStringsArray, ...values: readonly (string | number | boolean)[]): string {
  return parts.reduce((path, part, i) => path + encodeValue(values[i - 1]) + part);
}

/** Adds query values to a path. Undefined values are left out. */
export function withQuery(path: string, query: Record<string, string | number | boolean | undefined>): string {
  const pairs = Object.entries(query)
    .filter((pair): pair is [string, string | number | boolean] => pair[1] !== undefined)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(value)}`);
  if (!pairs.length) return path;
  return path + (path.includes('?') ? '&' : '?') + pairs.join('&');
}

function encodeValue(value: string | number | boolean): string {
  const text = String(value);
  // Refuse dot segments, because encoding doesn't help: browsers treat "%2e%2e" like "..", and remove the segment
  // before it.
  if (text === '.' || text === '..') throw new Error('A dot segment is no value for an address');
  return encodeURIComponent(text);
}
