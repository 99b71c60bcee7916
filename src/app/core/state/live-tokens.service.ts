import { Injectable, inject } from '@angular/core';
import { SessionState } from './session-state';

/** Tokens of the session, in memory. `SessionWriter` and `TokensService` set them. */
@Injectable({ providedIn: 'root' })
export class LiveTokensService {
  private readonly session = inject(SessionState);

  /** Id token that requests send. */
  readonly idToken = this.session.value('');
  /** Refresh token in plain text, which is kept in memory only. */
  readonly refreshToken = this.session.value<string>();
  /**
   * Encrypted refresh token as this browser tab last read or wrote it. If the storage contains another text, another
   * browser tab has renewed the session.
   */
  readonly storedRefreshToken = this.session.value<string>();
}
