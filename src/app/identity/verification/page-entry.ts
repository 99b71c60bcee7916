import { ElementRef, type WritableSignal, inject, signal } from '@angular/core';
import { RouteNames } from '@core/names/routes';
import { type HandOver, NavigatorService } from '@core/ui/navigator.service';

interface Entry<T> {
  /** Of the last page that handed something over; coming back to the page changes nothing. */
  readonly given: WritableSignal<T | undefined>;
  /** An answer to a page that was left leads nowhere. */
  isInView(): boolean;
}

/**
 * What the page was handed. It stays in the stack, and may be opened for another document. Without anything, after a
 * reload for instance, it gives way to the profile.
 */
export function pageEntry<T extends object>(kind: HandOver<T>): Entry<T> {
  const navigator = inject(NavigatorService);
  const page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const given = signal<T | undefined>(undefined);
  let isInView = false;

  page.addEventListener('ionViewWillEnter', () => {
    isInView = true;
    const received = navigator.received(kind);
    if (received) given.set(received);
    if (!given()) void navigator.backTo(`/${RouteNames.profile}`, undefined, { replaceUrl: true });
  });
  page.addEventListener('ionViewWillLeave', () => (isInView = false));
  return { given, isInView: () => isInView };
}
