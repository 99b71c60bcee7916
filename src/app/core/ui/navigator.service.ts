import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationCancel, NavigationEnd, NavigationError, NavigationStart, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';

/**
 * Kind of data that one page hands to the next. The data travel in memory: they may include cards, codes and passwords,
 * so they must reach neither the address nor the browser's history. After a reload, and on the way back, they are
 * missing.
 *
 *     export const signInHandOver = new HandOver<{ email?: string }>();
 *     navigator.forward('/ingresar/correo', signInHandOver.of({ email }));
 *     const { email } = navigator.received(signInHandOver) ?? {};
 */
export class HandOver<T extends object> {
  of(value: T): Parcel<this> {
    return new Parcel(this, value);
  }
}

export class Parcel<Kind extends HandOver<never> = HandOver<never>> {
  constructor(
    readonly kind: Kind,
    readonly value: object,
  ) {}
}

interface Options {
  /** Replaces the current page in the browser's history. */
  replaceUrl?: boolean;
}

/** Opens pages, passes data to them, and keeps the framework's page stack up to date. */
@Injectable({ providedIn: 'root' })
export class NavigatorService {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  /** Data of the shown page (`parcel`), and data for the page that is being opened (`underway`). */
  private parcel: Parcel | undefined;
  private underway: { id: number; parcel?: Parcel } | undefined;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationStart) {
        // Ignore a navigation that a newer one has replaced: its start may be reported after that of the newer one.
        if (event.id < (this.underway?.id ?? 0)) return;
        const info = this.router.currentNavigation()?.extras.info;
        this.underway = { id: event.id, parcel: info instanceof Parcel ? info : undefined };
      } else if (event instanceof NavigationCancel || event instanceof NavigationError) {
        if (event.id === this.underway?.id) this.underway = undefined;
      } else if (event instanceof NavigationEnd) {
        this.parcel = this.underway?.parcel;
        this.underway = undefined;
      }
    });
  }

  /** Opens a page on top of the current one. */
  forward(path: string, parcel?: Parcel, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateForward(path, { ...options, info: parcel });
  }

  /** Opens a page as the first of the stack, with no page to go back to. */
  root(path: string, parcel?: Parcel, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateRoot(path, { ...options, info: parcel });
  }

  /** Opens a page as if the user went back to it. */
  backTo(path: string, parcel?: Parcel, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateBack(path, { ...options, info: parcel });
  }

  /** Returns the data that the shown page was opened with, or `undefined` if it received none of this kind. */
  received<T extends object>(kind: HandOver<T>): T | undefined {
    const parcel = this.underway ? this.underway.parcel : this.parcel;
    return parcel?.kind === kind ? (parcel.value as T) : undefined;
  }
}
