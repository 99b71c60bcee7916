import { Injectable, computed, inject } from '@angular/core';
import { authenticationMethod, authenticationProvider } from '../storage/stored-keys';
import { SessionState } from './session-state';

/**
 * Remembers how the user has signed in: their user name, the sign-in method, and the provider, such as Google.
 * Analytics events contain the method and the provider. All values are reset when the session ends.
 */
@Injectable({ providedIn: 'root' })
export class SignInWayService {
  private readonly session = inject(SessionState);
  private readonly typedName = this.session.value<string>();
  private readonly lastMethod = this.session.value<string>();
  private readonly lastProvider = this.session.value<string>();
  private readonly isResumed = this.session.value(false);

  /** User name as typed, until the session has received the user's details. */
  readonly userName = this.typedName.asReadonly();
  readonly method = this.lastMethod.asReadonly();
  readonly provider = this.lastProvider.asReadonly();
  /** Kind of session for analytics: "activeSession" if it continues from an earlier visit, otherwise "newSession". */
  readonly sessionType = computed(() => (this.isResumed() ? 'activeSession' : 'newSession'));

  /** Stores the user name that was typed to sign in or to create a password. */
  setUserName(userName: string | undefined): void {
    this.typedName.set(userName);
  }

  /** Sets the sign-in method for analytics. `store` stores it once the sign-in has succeeded. */
  setMethod(method: string): void {
    this.lastMethod.set(method);
  }

  /** Stores the method and provider of a sign-in. Missing values stay the same. */
  store({ method, provider }: { method?: string; provider?: string }): void {
    if (method) {
      authenticationMethod.set(method);
      this.lastMethod.set(method);
    }
    if (provider) {
      authenticationProvider.set(provider);
      this.lastProvider.set(provider);
    }
  }

  /** Restores the method and provider that the last visit stored. */
  restore(): void {
    this.lastMethod.set(authenticationMethod.get());
    this.lastProvider.set(authenticationProvider.get());
  }

  beginSession(): void {
    this.isResumed.set(false);
  }

  /** Records that the app continues an earlier session, instead of starting a new one with a sign-in. */
  resumeSession(): void {
    this.isResumed.set(true);
  }
}
