import type { VersionRange } from '../records/backend';

/**
 * Compares two versions such as "1.10.2" part by part. A missing part counts as 0. The result is negative if `first` is
 * the older version.
 */
export function compareVersions(first: string, second: string): number {
  const [a, b] = [first, second].map((version) => version.split('.').map((part) => Number.parseInt(part, 10) || 0));
  const length = Math.max(a.length, b.length);
  return Array.from({ length }, (_, i) => (a[i] ?? 0) - (b[i] ?? 0)).find((difference) => difference !== 0) ?? 0;
}

/**
 * Tells whether the app's version is within a range. An empty `min` or `max` sets no limit. A range without the field
 * `max` supports no version.
 */
export function checkSupportedVersions(range: VersionRange | null | undefined, appVersion: string): boolean {
  if (range?.max === undefined) return false;
  const isNewEnough = !range.min || compareVersions(range.min, appVersion) <= 0;
  return isNewEnough && (!range.max || compareVersions(appVersion, range.max) <= 0);
}
