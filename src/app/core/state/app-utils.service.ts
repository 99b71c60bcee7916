import { Injectable, inject, signal } from '@angular/core';
import { SessionState } from './session-state';

/** Shared state that belongs to no single service. Everything else of the app's tools has a service of its own. */
@Injectable({ providedIn: 'root' })
export class AppUtilsService {
  private readonly session = inject(SessionState);

  /** The id token, as requests carry it. */
  readonly token = this.session.value('');
  /** In the clear, in memory alone. */
  readonly refreshToken = this.session.value<string>();

  /** A link from outside is being carried out; the app is covered until its page is open. */
  readonly isDeeplinkInprogress = signal(false);
  /** The journey that a remote web component gave for what it started. */
  readonly journeyTrackFromWC = this.session.value('');
  readonly browserName = signal('');
}
