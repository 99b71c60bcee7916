import { Injectable, Signal, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { fromEvent } from 'rxjs';
import { DESKTOP_BREAKPOINT } from '../names/limits';
import { SETTINGS } from '../settings';

const isWide = () => window.innerWidth >= DESKTOP_BREAKPOINT;

/** Which layout to draw, and what the app runs on. */
@Injectable({ providedIn: 'root' })
export class LayoutService {
  private readonly settings = inject(SETTINGS);
  private readonly platform = inject(Platform);
  private readonly wide = signal(isWide());

  /** Follows the window on the web; a device keeps the layout it started with. */
  readonly isDesktop: Signal<boolean> = this.wide.asReadonly();

  constructor() {
    if (this.isPlatformBrowser()) {
      fromEvent(window, 'resize')
        .pipe(takeUntilDestroyed())
        .subscribe(() => this.wide.set(isWide()));
    }
  }

  /** The web build, on whatever device it is opened. */
  isPlatformBrowser(): boolean {
    return this.settings.isBrowserBuild === 'true';
  }

  /** The iOS build, or the web build in a browser on an iOS device. */
  isIOS(): boolean {
    return this.runsOn('ios');
  }

  /** The Android build, or the web build in a browser on an Android device. */
  isAndroid(): boolean {
    return this.runsOn('android');
  }

  isPlatformDesktop(): boolean {
    return !this.isIOS() && !this.isAndroid();
  }

  /** As sign-in requests and analytics name it. */
  getPlatform(): 'web' | 'ios' | 'android' {
    return this.isPlatformBrowser() ? 'web' : this.settings.platformBuild;
  }

  private runsOn(system: 'ios' | 'android'): boolean {
    return this.isPlatformBrowser() ? this.platform.is(system) : this.settings.platformBuild === system;
  }
}
