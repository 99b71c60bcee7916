import { inject } from '@angular/core';
import { type CanActivateFn, Router } from '@angular/router';
import { type HandOver, NavigatorService } from './navigator.service';

/** For pages that live on what the one before them knows. By their address, and after a reload, `otherwise` opens. */
export const fromWithin =
  (otherwise: string, isKnown: () => boolean = () => true): CanActivateFn =>
  () => {
    const router = inject(Router);
    return (router.navigated && isKnown()) || router.createUrlTree([otherwise]);
  };

/** Whether the page is opened with something of this kind. */
export const isHanded = (kind: HandOver<never>) => (): boolean => inject(NavigatorService).received(kind) !== undefined;

/** With what the page was opened, where `isHanded` guards it. */
export function handed<T extends object>(kind: HandOver<T>): T {
  const value = inject(NavigatorService).received(kind);
  if (!value) throw new Error('The page was opened with nothing');
  return value;
}
