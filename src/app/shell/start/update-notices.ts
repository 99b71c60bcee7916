import type { VersionRules } from '@core/records/app-configuration';
import { compareVersions } from '@core/tabs/versions';

/** Returns a version without its dots. It is stored in this form when the user postpones an update. */
export const digitsOf = (version: string) => version.replaceAll('.', '');

/**
 * Decides whether an update is mandatory, optional or not needed. An update that the user postponed is offered again
 * once the back end requires a newer version than the one that was used then.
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
