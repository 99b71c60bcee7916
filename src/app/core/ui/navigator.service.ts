import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationCancel, NavigationEnd, NavigationError, NavigationStart, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/**
 * What a page takes from the one before it. It travels in memory: cards, codes and passwords are among it, so it
 * must reach neither the address nor the browser's history. After a reload, and on the way back, there is none.
 *
 *     export const signInHandOver = new HandOver<{ email?: string }>();
 *     navigator.forward('/ingresar/correo', signInHandOver.of({ email }));
 *     const { email } = navigator.received(signInHandOver) ?? {};
 */
export class HandOver<T extends object> {
  of(value: T): Parcel {
    return new Parcel(this, value);
  }
}

class Parcel {
  constructor(
    readonly kind: HandOver<never>,
    readonly value: object,
  ) {}
}

interface Options {
  /** The page left is not kept in the history. */
  replaceUrl?: boolean;
}

/** Every way from page to page that hands something over, with the framework's page stack kept in step. */
@Injectable({ providedIn: 'root' })
export class NavigatorService {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  private parcel: Parcel | undefined;
  private beforeNavigation: Parcel | undefined;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationStart) {
        this.beforeNavigation = this.parcel;
        const info = this.router.currentNavigation()?.extras.info;
        this.parcel = info instanceof Parcel ? info : undefined;
      } else if (event instanceof NavigationCancel || event instanceof NavigationError) {
        this.parcel = this.beforeNavigation;
      } else if (event instanceof NavigationEnd) {
        this.beforeNavigation = undefined;
      }
    });
  }

  /** Opens a page above the present one. */
  forward(path: string, parcel?: Parcel, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateForward(path, { ...options, info: parcel });
  }

  /** Opens a page with nothing to go back to. */
  root(path: string, parcel?: Parcel, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateRoot(path, { ...options, info: parcel });
  }

  /** Opens a page as the one that the user came from. */
  backTo(path: string, parcel?: Parcel, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateBack(path, { ...options, info: parcel });
  }

  /** What the navigation that opened the shown page handed over; nothing when it was something else. */
  received<T extends object>(kind: HandOver<T>): T | undefined {
    return this.parcel?.kind === kind ? (this.parcel.value as T) : undefined;
  }
}
