import { BackNavigationRules } from '@core/names/flow-pages';
import { RouteNames, SignInPages, decodedPath } from '@core/names/routes';
import type { VisitedPage } from '@core/storage/stored-keys';
import { PageTitles } from '@core/ui/page-titles';

/** The pages that led to the one that is shown, which is the last, and those left by the browser's back button. */
export interface Visits {
  past: readonly VisitedPage[];
  left: readonly VisitedPage[];
}

export interface Move extends Visits {
  /** The app goes here in place of the browser's own target. */
  instead?: string;
}

const dashboard: VisitedPage = {
  url: `/${RouteNames.dashboard}`,
  title: PageTitles.dashboard,
  name: `/${RouteNames.dashboard}`,
};

/** The app itself opened a page. One that led here already is gone back to. */
export function visit(past: readonly VisitedPage[], page: VisitedPage): readonly VisitedPage[] {
  const known = past.findLastIndex(({ url }) => url === page.url);
  if (known >= 0) return past.slice(0, known + 1);
  const sameTab = page.name === page.url ? -1 : past.findIndex(({ name }) => name === page.name);
  return [...(sameTab < 0 ? past : past.slice(0, sameTab)), page];
}

/**
 * The browser's back or forward button asks for a page. Nothing leads back into a payment that has ended, and
 * nothing forward: steps of a flow need what the step before handed them.
 */
export function move({ past, left }: Visits, target: string, hasAccount: boolean): Move {
  if (hasAccount && !past.some(({ url }) => url === dashboard.url)) past = [dashboard, ...past];
  const shown = past.at(-1);
  const isSignUpAgain = shown?.url === `/${RouteNames.addDocument}` && target === `/${RouteNames.signup}`;

  if (shown && (past.length > 1 ? past.at(-2)?.url === target : isSignUpAgain)) {
    if (leadsIntoEndedFlow(shown.url, target)) return { past, left, instead: shown.url };
    return { past: past.slice(0, -1), left: [...left, shown] };
  }
  // The browser has the shown page twice in succession after a web page was opened in its place: that is no way forward.
  if (shown?.url !== target && left.at(-1)?.url === target && (past.length > 1 || !hasAccount)) {
    return { past, left: left.slice(0, -1), instead: shown?.url ?? SignInPages.methods };
  }
  if (past.length > 1 && shown) {
    return { past: past.slice(0, -1), left: [...left, shown], instead: past.at(-2)?.url };
  }
  return { past, left, instead: hasAccount ? dashboard.url : SignInPages.methods };
}

function leadsIntoEndedFlow(from: string, target: string): boolean {
  const pages = BackNavigationRules[decodedPath(from).toLowerCase()] ?? [];
  return pages.some((page) => decodedPath(target).includes(page));
}
