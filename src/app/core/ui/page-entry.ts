import { DestroyRef, ElementRef, Injectable, type Signal, inject, signal } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { type HandOver, NavigatorService } from './navigator.service';

/*
 * Guards for pages that need data from the page before them. The route names these data, and the page that opens if
 * they are missing: after a reload, for a typed address, or for the browser's forward button. The page itself is never
 * created without its data.
 *
 *     { path: 'detalles', canActivate: [opensWith(roleHandOver, { otherwise: RouteNames.users })], … }
 *     private readonly pageData = pageData(roleHandOver);
 */

/**
 * Data of the open pages, by path. A page reads them from here when the user goes back to it, because nothing is handed
 * over then.
 */
@Injectable({ providedIn: 'root' })
class OpenPages {
  readonly data = new Map<string, Signal<object | undefined>>();
}
const pathOf = (url: string): string => url.split(/[?#]/)[0];
const dataFor = <T extends object>(path: string, kind: HandOver<T>): T | undefined =>
  inject(NavigatorService).received(kind) ?? (inject(OpenPages).data.get(path)?.() as T | undefined);

interface Conditions<T> {
  /** Page that opens instead if the needed data are missing. By default it is the one at the parent path. */
  otherwise?: string | (() => string);
  /**
   * Returns true if the page must not open, because the user has already finished what it is for. It is also called
   * when the user goes back to the page.
   */
  unless?: (data: T) => boolean;
}

/** Guards the route of a page that needs data from the previous page. `kind` is the hand-over that contains them. */
export const opensWith =
  <T extends object>(kind: HandOver<T>, { otherwise, unless }: Conditions<T> = {}): CanActivateFn =>
  (_, { url }) => {
    const path = pathOf(url);
    const data = dataFor(path, kind);
    const opens = data && !unless?.(data);
    if (opens) return true;
    const instead = typeof otherwise === 'function' ? otherwise() : otherwise;
    return inject(Router).parseUrl(instead ?? path.slice(0, path.lastIndexOf('/')));
  };

/** Guards the route of a page that finds its data by itself, but may open only from within the app. */
export const opensFromAppOnly =
  (otherwise: string, isKnown: () => boolean = () => true): CanActivateFn =>
  () => {
    const router = inject(Router);
    return (router.navigated && isKnown()) || router.parseUrl(otherwise);
  };

/**
 * Returns the data that the page was opened with. The page's route must be guarded by `opensWith`. The signal changes
 * if the open page is opened again with other data.
 */
export function pageData<T extends object>(kind: HandOver<T>): Signal<T> {
  const navigator = inject(NavigatorService);
  const first = dataFor(pathOf(inject(Router).url), kind);
  if (!first) throw new Error('The page was opened with nothing');
  const data = signal(first);
  onPage('ionViewWillEnter', () => data.update((former) => navigator.received(kind) ?? former));
  setDataForReturn(data);
  return data;
}

/**
 * Sets the data that the page receives when the user goes back to it. Pages call this function if their data can
 * change.
 */
export function setDataForReturn(data: Signal<object | undefined>): void {
  const pages = inject(OpenPages).data;
  const path = pathOf(inject(Router).url);
  pages.set(path, data);
  inject(DestroyRef).onDestroy(() => pages.get(path) === data && pages.delete(path));
}

/**
 * Returns a signal that tells whether the page is the open one. Pages check it to ignore answers that arrive after the
 * user has left.
 */
export function trackInView(): Signal<boolean> {
  // Count the page as open from the start, because on a slow phone the user can tap before `ionViewWillEnter` arrives.
  const isInView = signal(true);
  onPage('ionViewWillEnter', () => isInView.set(true));
  onPage('ionViewWillLeave', () => isInView.set(false));
  return isInView;
}

function onPage(event: 'ionViewWillEnter' | 'ionViewWillLeave', react: () => void): void {
  inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener(event, react);
}
