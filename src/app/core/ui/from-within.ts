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

/** The page is opened with something of this kind. */
export const isHanded = (kind: HandOver<never>) => (): boolean => inject(NavigatorService).received(kind) !== undefined;
