import { BackNavigationRules } from '@core/names/flow-pages';
import { RouteNames, SignInPages, decodedPath } from '@core/names/routes';
import type { VisitedPage } from '@core/storage/stored-keys';
import { PageTitles } from '@core/ui/page-titles';

/**
 * Pages that the user has visited. `past` ends with the open page. `left` lists the pages that the user has left with
 * the browser's back button.
 */
export interface Visits {
  past: readonly VisitedPage[];
  left: readonly VisitedPage[];
}

export interface Move extends Visits {
  /** Address that the app opens instead of the one to which the browser's back or forward button leads. */
  redirectTo?: string;
}

const dashboard: VisitedPage = {
  url: `/${RouteNames.dashboard}`,
  title: PageTitles.dashboard,
  name: `/${RouteNames.dashboard}`,
};

/** Adds a page that the app has opened. If the page was visited before, all pages after it are removed. */
export function addVisit(past: readonly VisitedPage[], page: VisitedPage): readonly VisitedPage[] {
  const known = past.findLastIndex(({ url }) => url === page.url);
  if (known >= 0) return past.slice(0, known + 1);
  const sameTab = page.name === page.url ? -1 : past.findIndex(({ name }) => name === page.name);
  return [...(sameTab < 0 ? past : past.slice(0, sameTab)), page];
}

/**
 * Decides which page is shown after the user has pressed the browser's back or forward button. The back button never
 * opens a payment that has ended. The forward button keeps the open page, because the steps of a payment need data from
 * the step before.
 */
export function decideMove(
  { past, left }: Visits,
  { target, isForward, hasAccount }: { target: string; isForward: boolean; hasAccount: boolean },
): Move {
  if (hasAccount && !past.some(({ url }) => url === dashboard.url)) past = [dashboard, ...past];
  const shown = past.at(-1);
  const start = hasAccount ? dashboard.url : SignInPages.methods;
  // The app opens `redirectTo` as a new page, so the browser then forgets the pages that the user has left.
  if (isForward) return { past, left: [], redirectTo: shown?.url ?? start };

  const isSignUpAgain = shown?.url === `/${RouteNames.addDocument}` && target === `/${RouteNames.signup}`;
  if (shown && (past.length > 1 ? past.at(-2)?.url === target : isSignUpAgain)) {
    if (leadsIntoEndedFlow(shown.url, target)) return { past, left: [], redirectTo: shown.url };
    return { past: past.slice(0, -1), left: [...left, shown] };
  }
  if (past.length > 1) return { past: past.slice(0, -1), left: [], redirectTo: past.at(-2)?.url };
  return { past, left: [], redirectTo: start };
}

function leadsIntoEndedFlow(from: string, target: string): boolean {
  const pages = BackNavigationRules[decodedPath(from).toLowerCase()] ?? [];
  return pages.some((page) => decodedPath(target).includes(page));
}
