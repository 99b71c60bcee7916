import { DestroyRef, ElementRef, Injectable, type Signal, inject, signal } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { type HandOver, NavigatorService } from './navigator.service';

/*
 * How a page begins that lives on what the one before it knows. Its route says so, and what opens when that is missing:
 * by its address, after a reload, by the browser's forward button. So no page is made without it.
 *
 *     { path: 'detalles', canActivate: [opensWith(roleHandOver, { otherwise: RouteNames.users })], … }
 *     private readonly given = handed(roleHandOver);
 */

/** What the pages that are there live on, by their paths: the way back to one hands nothing over. */
@Injectable({ providedIn: 'root' })
class OpenPages {
  readonly given = new Map<string, Signal<object | undefined>>();
}
const pathOf = (url: string): string => url.split(/[?#]/)[0];
const givenTo = <T extends object>(path: string, kind: HandOver<T>): T | undefined =>
  inject(NavigatorService).received(kind) ?? (inject(OpenPages).given.get(path)?.() as T | undefined);

interface Conditions<T> {
  /** Without it, the page opens below which this one stands. */
  otherwise?: string | (() => string);
  /** There is nothing more to do there. It is asked on the way back, too. */
  unless?: (given: T) => boolean;
}

/** For a page that is handed something. */
export const opensWith =
  <T extends object>(kind: HandOver<T>, { otherwise, unless }: Conditions<T> = {}): CanActivateFn =>
  (_, { url }) => {
    const path = pathOf(url);
    const given = givenTo(path, kind);
    const opens = given && !unless?.(given);
    if (opens) return true;
    const instead = typeof otherwise === 'function' ? otherwise() : otherwise;
    return inject(Router).parseUrl(instead ?? path.slice(0, path.lastIndexOf('/')));
  };

/** For a page that finds what it needs by itself, once the user has come to it through the app. */
export const fromWithin =
  (otherwise: string, isKnown: () => boolean = () => true): CanActivateFn =>
  () => {
    const router = inject(Router);
    return (router.navigated && isKnown()) || router.parseUrl(otherwise);
  };

/** What the page was opened with, where `opensWith` guards it. One that is there already can be opened with another. */
export function handed<T extends object>(kind: HandOver<T>): Signal<T> {
  const navigator = inject(NavigatorService);
  const first = givenTo(pathOf(inject(Router).url), kind);
  if (!first) throw new Error('The page was opened with nothing');
  const given = signal(first);
  onPage('ionViewWillEnter', () => given.update((former) => navigator.received(kind) ?? former));
  livesOn(given);
  return given;
}

/** For a page that changes what it was opened with. */
export function livesOn(given: Signal<object | undefined>): void {
  const pages = inject(OpenPages).given;
  const path = pathOf(inject(Router).url);
  pages.set(path, given);
  inject(DestroyRef).onDestroy(() => pages.get(path) === given && pages.delete(path));
}

/** Whether the page is in front: an answer to one that was left leads nowhere. */
export function inView(): Signal<boolean> {
  // On a slow phone a page can be pressed before it is told that it was entered.
  const isInView = signal(true);
  onPage('ionViewWillEnter', () => isInView.set(true));
  onPage('ionViewWillLeave', () => isInView.set(false));
  return isInView;
}

function onPage(event: 'ionViewWillEnter' | 'ionViewWillLeave', react: () => void): void {
  inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener(event, react);
}
