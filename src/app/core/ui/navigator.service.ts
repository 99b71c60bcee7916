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
  of(value: T): HandOverData<this> {
    return new HandOverData(this, value);
  }
}

export class HandOverData<Kind extends HandOver<never> = HandOver<never>> {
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

  /** Data of the shown page (`handOver`), and data for the page that is being opened (`nextPage`). */
  private handOver: HandOverData | undefined;
  private nextPage: { id: number; handOver?: HandOverData } | undefined;

  constructor() {
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationStart) {
        // Ignore a navigation that a newer one has replaced: its start may be reported after that of the newer one.
        if (event.id < (this.nextPage?.id ?? 0)) return;
        const info = this.router.currentNavigation()?.extras.info;
        this.nextPage = { id: event.id, handOver: info instanceof HandOverData ? info : undefined };
      } else if (event instanceof NavigationCancel || event instanceof NavigationError) {
        if (event.id === this.nextPage?.id) this.nextPage = undefined;
      } else if (event instanceof NavigationEnd) {
        this.handOver = this.nextPage?.handOver;
        this.nextPage = undefined;
      }
    });
  }

  /** Opens a page on top of the current one. */
  forward(path: string, handOver?: HandOverData, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateForward(path, { ...options, info: handOver });
  }

  /** Opens a page as the first of the stack, with no page to go back to. */
  root(path: string, handOver?: HandOverData, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateRoot(path, { ...options, info: handOver });
  }

  /** Opens a page as if the user went back to it. */
  backTo(path: string, handOver?: HandOverData, options: Options = {}): Promise<boolean> {
    return this.navigation.navigateBack(path, { ...options, info: handOver });
  }

  /** Returns the data that the shown page was opened with, or `undefined` if it received none of this kind. */
  received<T extends object>(kind: HandOver<T>): T | undefined {
    const handOver = this.nextPage ? this.nextPage.handOver : this.handOver;
    return handOver?.kind === kind ? (handOver.value as T) : undefined;
  }
}
