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
  /** The page left is not kept in the history. */
  replaceUrl?: boolean;
}

/** Every way from page to page that hands something over, with the framework's page stack kept in step. */
@Injectable({ providedIn: 'root' })
export class NavigatorService {
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);

  /** What the shown page was handed, and what goes to the one that is being opened. */
  private parcel: Parcel | undefined;
  private underway: { id: number; parcel?: Parcel } | undefined;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationStart) {
        // One that gave way to another may be told of after it.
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
    const parcel = this.underway ? this.underway.parcel : this.parcel;
    return parcel?.kind === kind ? (parcel.value as T) : undefined;
  }
}
