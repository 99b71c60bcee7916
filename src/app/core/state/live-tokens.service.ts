import { Injectable, inject } from '@angular/core';
import { SessionState } from './session-state';

/** The session's tokens, in memory. `SessionWriter` and `TokensService` bring them. */
@Injectable({ providedIn: 'root' })
export class LiveTokensService {
  private readonly session = inject(SessionState);

  /** The id token, as requests carry it. */
  readonly idToken = this.session.value('');
  /** In the clear, in memory alone. */
  readonly refreshToken = this.session.value<string>();
  /** The same as it is stored: who finds another text there has yet to read it. */
  readonly storedRefreshToken = this.session.value<string>();
}
