import type { VersionRules } from '@core/records/app-configuration';
import { compareVersions } from '@core/tabs/versions';

/**
 * Returns a version of the app without its dots. The version in which the user postponed an update is stored in this
 * form.
 */
export const digitsOf = (version: string) => version.replaceAll('.', '');

/**
 * Decides whether the user must, may or needn't update the app. If they have postponed an update, it is offered again
 * once the version that they used then is below the back end's minimum.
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
