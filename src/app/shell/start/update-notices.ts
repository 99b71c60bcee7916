import type { VersionRules } from '@core/records/app-configuration';
import { compareVersions } from '@core/tabs/versions';

/** A version's digits: so it is kept when the user postpones an update. */
export const digitsOf = (version: string) => version.replaceAll('.', '');

/**
 * Whether this version may go on. An update that the user postponed is offered again once the back end asks for
 * more than the version that was used then.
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
