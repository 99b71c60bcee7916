import type { VersionRules } from '@core/records/app-configuration';
import { compareVersions } from '@core/tabs/versions';

/**
 * Returns a version of the app without its dots. When the user postpones an update, the installed version is stored in
 * this form.
 */
export const digitsOf = (version: string) => version.replaceAll('.', '');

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
  const isPostponed = postponedAt !== undefined && Number(digitsOf(rules.minimum ?? '')) <= Number(postponedAt);
  return isBelow(rules.latest) && !isPostponed ? 'optional' : undefined;
}
