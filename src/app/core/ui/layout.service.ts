import { Injectable, Signal, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Platform } from '@ionic/angular/platform';
import { fromEvent } from 'rxjs';
import { DESKTOP_BREAKPOINT } from '../names/limits';
import { SETTINGS } from '../settings';

const isWide = () => window.innerWidth >= DESKTOP_BREAKPOINT;

/** Tells which layout to draw, and which platform the app runs on. */
@Injectable({ providedIn: 'root' })
export class LayoutService {
  private readonly settings = inject(SETTINGS);
  private readonly platform = inject(Platform);
  private readonly wide = signal(isWide());

  /**
   * Whether to draw the desktop layout. In the web build, it follows the window's width. A device build keeps the
   * layout it started with.
   */
  readonly isDesktop: Signal<boolean> = this.wide.asReadonly();

  constructor() {
    if (this.isPlatformBrowser()) {
      fromEvent(window, 'resize')
        .pipe(takeUntilDestroyed())
        .subscribe(() => this.wide.set(isWide()));
    }
  }

  /** Tells whether this is the web build, on any device. */
  isPlatformBrowser(): boolean {
    return this.settings.isBrowserBuild === 'true';
  }

  /** Tells whether the app runs on an iOS device, as the iOS build or as the web build. */
  isIOS(): boolean {
    return this.runsOn('ios');
  }

  /** Tells whether the app runs on an Android device, as the Android build or as the web build. */
  isAndroid(): boolean {
    return this.runsOn('android');
  }

  isPlatformDesktop(): boolean {
    return !this.isIOS() && !this.isAndroid();
  }

  /** Returns the name of the platform for sign-in requests and analytics. */
  getPlatform(): 'web' | 'ios' | 'android' {
    return this.isPlatformBrowser() ? 'web' : this.settings.platformBuild;
  }

  private runsOn(system: 'ios' | 'android'): boolean {
    return this.isPlatformBrowser() ? this.platform.is(system) : this.settings.platformBuild === system;
  }
}
