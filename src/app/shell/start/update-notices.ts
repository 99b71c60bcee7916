import type { VersionRules } from '@core/records/app-configuration';
import { compareVersions } from '@core/tabs/versions';

/**
 * Returns a version of the app without its dots. When the user postpones an update, the installed version is stored in
 * this form.
 */
export const digitsOf = (version: string) => version.replaceAll('.', '');

/**
 * Returns the version that `digitsOf` turned into these digits. Of several possible ones, it is the newest that isn't
 * newer than the installed version: "3100" is 3.10.0, not 31.0.0.
 */
function versionOf(digits: string, installed: string): string | undefined {
  if (digits === digitsOf(installed)) return installed;
  const versions = Array.from(digits, (_, minor) =>
    Array.from(digits, (_, patch) => [digits.slice(0, minor), digits.slice(minor, patch), digits.slice(patch)]),
  ).flat();
  return versions
    .filter((parts) => parts.every((part) => /^(0|[1-9]\d*)$/.test(part)))
    .map((parts) => parts.join('.'))
    .filter((version) => compareVersions(version, installed) <= 0)
    .sort(compareVersions)
    .at(-1);
}

/**
 * Decides whether the user must, may or needn't update the app. After a user has postponed an update, the app offers
 * none until the back end's minimum is above the version that was installed at that time.
 */
export function updateNotice(
  rules: VersionRules | null | undefined,
  appVersion: string,
  postponedAt?: string,
): 'mandatory' | 'optional' | undefined {
  if (!rules?.enable) return undefined;
  const isBelow = (version: string | null | undefined) => !!version && compareVersions(appVersion, version) < 0;
  if (isBelow(rules.minimum)) return 'mandatory';
  const postponed = postponedAt === undefined ? undefined : versionOf(postponedAt, appVersion);
  const isPostponed = postponed !== undefined && compareVersions(rules.minimum ?? '', postponed) <= 0;
  return isBelow(rules.latest) && !isPostponed ? 'optional' : undefined;
}
