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
export function decideMove({ past, left }: Visits, target: string, hasAccount: boolean): Move {
  if (hasAccount && !past.some(({ url }) => url === dashboard.url)) past = [dashboard, ...past];
  const shown = past.at(-1);
  const isSignUpAgain = shown?.url === `/${RouteNames.addDocument}` && target === `/${RouteNames.signup}`;

  if (shown && (past.length > 1 ? past.at(-2)?.url === target : isSignUpAgain)) {
    if (leadsIntoEndedFlow(shown.url, target)) return { past, left, redirectTo: shown.url };
    return { past: past.slice(0, -1), left: [...left, shown] };
  }
  // The forward button leads to the page that the user last left with the back button. But if the browser leads to the
  // page that is already open, the user has pressed the back button: after a web page was opened within a tab of the
  // account, the browser's history contains that tab twice.
  if (shown?.url !== target && left.at(-1)?.url === target && (past.length > 1 || !hasAccount)) {
    return { past, left: left.slice(0, -1), redirectTo: shown?.url ?? SignInPages.methods };
  }
  if (past.length > 1 && shown) {
    return { past: past.slice(0, -1), left: [...left, shown], redirectTo: past.at(-2)?.url };
  }
  return { past, left, redirectTo: hasAccount ? dashboard.url : SignInPages.methods };
}

function leadsIntoEndedFlow(from: string, target: string): boolean {
  const pages = BackNavigationRules[decodedPath(from).toLowerCase()] ?? [];
  return pages.some((page) => decodedPath(target).includes(page));
}
