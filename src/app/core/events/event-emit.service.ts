import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { BehaviorSubject, Observable, filter } from 'rxjs';
import { pageNameOf } from '../names/page-name';
import { SessionState } from '../state/session-state';

export type AlertKind = 'success' | 'error' | 'warning' | 'info';

/** Changes the banners of the open pages: one of them shows the message, all others are hidden. */
export interface BannerEvent {
  /** Undefined if all banners are hidden. */
  readonly alert?: { readonly message: string; readonly type: AlertKind; readonly pageName: string };
}

/** Sends messages to the banner of a page from anywhere in the app. `pageAlerts` shows them. */
@Injectable({ providedIn: 'root' })
export class EventEmitService {
  private readonly router = inject(Router);
  private readonly last = new BehaviorSubject<BannerEvent | null>(null);

  /** Stream of changes to the banners. A new listener also receives the last one. */
  readonly eventEmit$: Observable<BannerEvent> = this.last.pipe(filter((event) => event !== null));

  constructor() {
    inject(SessionState).onEnd(() => this.last.next(null));
  }

  /** Shows a message in the banner of the open page, or of the page named `pageName`. */
  showAlert(message: string, type: AlertKind, pageName = pageNameOf(this.router.url)): void {
    this.last.next({ alert: { message, type, pageName } });
  }

  hideAlert(): void {
    this.last.next({});
  }
}
