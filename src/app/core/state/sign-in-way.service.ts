import { Injectable, computed, inject } from '@angular/core';
import { authenticationMethod, authenticationProvider } from '../storage/stored-keys';
import { SessionState } from './session-state';

/** Who signs in, and how: every event tells it, and so does the trace of requests. It ends with the session. */
@Injectable({ providedIn: 'root' })
export class SignInWayService {
  private readonly session = inject(SessionState);
  private readonly typedName = this.session.value<string>();
  private readonly lastMethod = this.session.value<string>();
  private readonly lastProvider = this.session.value<string>();
  private readonly isResumed = this.session.value(false);

  /** As typed, until the session knows its user. */
  readonly userName = this.typedName.asReadonly();
  readonly method = this.lastMethod.asReadonly();
  readonly provider = this.lastProvider.asReadonly();
  /** Whether the session began with a sign-in of this visit, or goes on from before. */
  readonly sessionType = computed(() => (this.isResumed() ? 'activeSession' : 'newSession'));

  /** They are about to sign in, or to get a password. */
  begin(userName: string | undefined): void {
    this.typedName.set(userName);
  }

  /** Told from now on, but kept only when it has led somewhere. */
  attempt(method: string): void {
    this.lastMethod.set(method);
  }

  /** What is not given stays as it was. */
  keep({ method, provider }: { method?: string; provider?: string }): void {
    if (method) {
      authenticationMethod.set(method);
      this.lastMethod.set(method);
    }
    if (provider) {
      authenticationProvider.set(provider);
      this.lastProvider.set(provider);
    }
  }

  /** Those of the last visit. */
  restore(): void {
    this.lastMethod.set(authenticationMethod.get());
    this.lastProvider.set(authenticationProvider.get());
  }

  beginSession(): void {
    this.isResumed.set(false);
  }

  /** A session was found at the start, or renewed. */
  resumeSession(): void {
    this.isResumed.set(true);
  }
}
