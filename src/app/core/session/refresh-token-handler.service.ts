import { Injectable, inject } from '@angular/core';
import {
  type Observable,
  catchError,
  defer,
  firstValueFrom,
  map,
  of,
  retry,
  switchMap,
  takeUntil,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { TrackingService } from '../analytics/tracking.service';
import { EventsService } from '../events/events.service';
import { statusOf } from '../format/values';
import { injectLater } from '../inject-later';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import { idToken, isBiometricsEnabled } from '../storage/stored-keys';
import { LiveTokensService } from '../state/live-tokens.service';
import { SignInWayService } from '../state/sign-in-way.service';
import { DeviceClockService } from './device-clock.service';
import { type RenewalResult, renewalConsequences } from './renewal-results';
import { type RenewalMethod, RenewalMethods, renewalResultOf } from './renewal-methods.service';
import { renewalTurn } from './renewal-turn';
import { SessionState } from '../state/session-state';
import { SessionWriter } from './session-writer.service';
import { isSessionStored, isTokenExpired } from './token-expiry';
import { TokensService } from './tokens.service';

interface Outcome {
  end: RenewalResult;
  /** Whether the message about a failed renewal offers another attempt. */
  offersRetry?: boolean;
}

/**
 * Milliseconds until the next attempt to renew the tokens if the back end didn't answer or had an error of its own.
 * After any other failure, the next attempt follows at once.
 */
const PAUSE = 3000;
/** Milliseconds after which callers stop waiting for a renewal. An answer that arrives later is still stored. */
const LONGEST_WAIT = 20_000;

/** Renews the session's tokens. Only one renewal runs at a time, and all its callers get the same result. */
@Injectable({ providedIn: 'root' })
export class RefreshTokenHandlerService {
  private readonly liveTokens = inject(LiveTokensService);
  private readonly clock = inject(DeviceClockService);
  private readonly signInWay = inject(SignInWayService);
  private readonly events = inject(EventsService);
  private readonly lock = injectLater(async () => (await import('./device-lock.service')).DeviceLock);
  private readonly methods = inject(RenewalMethods);
  private readonly session = inject(SessionState);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly writer = inject(SessionWriter);
  private running?: Promise<RenewalResult>;
  /**
   * True if a caller of the running renewal can't continue without new tokens. Only in this case does the user see a
   * message if the renewal fails.
   */
  private isNeeded = false;

  isTokenExpired(): boolean {
    return isTokenExpired();
  }

  /**
   * Renews the session's tokens. Never rejects. `renewalConsequences` lists the consequences of each result, and the
   * message that the user sees. With `skipChecks`, the clock and the biometric lock aren't checked first, because the
   * user or a back end requested the renewal. With `quiet`, the current token is still valid, so the user sees no
   * message about a failure. `expired` is the token that was found expired: if the session has another one by now, no
   * renewal is needed.
   */
  callRefreshToken({ skipChecks = false, quiet = false, expired = '' } = {}): Promise<RenewalResult> {
    const present = this.liveTokens.idToken();
    if (!this.running && expired && present && present !== expired) return Promise.resolve('renewed');
    this.isNeeded ||= !quiet;
    return (this.running ??= this.renew(skipChecks));
  }

  private async renew(skipChecks: boolean): Promise<RenewalResult> {
    const renewal: Observable<Outcome> = defer(() => this.prepare(skipChecks)).pipe(
      switchMap((begun) => ('end' in begun ? of(begun) : this.attempts(begun))),
      takeUntil(this.session.ended),
    );
    try {
      const outcome = await firstValueFrom(renewal, { defaultValue: { end: 'signedOut' } as const });
      if (this.isNeeded) this.showNotice(outcome);
      return outcome.end;
    } finally {
      this.running = undefined;
      this.isNeeded = false;
    }
  }

  private async prepare(skipChecks: boolean): Promise<RenewalMethod | Outcome> {
    if (!skipChecks) {
      // Don't request new tokens if the device's clock runs ahead, because they would count as expired, too.
      if (this.clock.chkTokenExpiredByAWSTime()) return { end: 'clockIsWrong' };
      if (!isSessionStored()) return { end: 'refused' };
      const isLocked = isBiometricsEnabled.get() === 'true' && !this.tokens.isAuth0Session();
      if (isLocked && !(await (await this.lock()).unlockForRenewal())) return { end: 'signedOut' };
    }
    return (await this.methods.forSession()) ?? { end: 'refused' };
  }

  private attempts(method: RenewalMethod): Observable<Outcome> {
    const expired = this.liveTokens.idToken();
    let failed = 0;
    // Result of the last failed attempt. It becomes the result of the renewal if no attempt succeeds in time.
    let lastResult: RenewalResult = 'unanswered';
    const outcome = async () => ({
      end: (await this.resultElsewhere(expired)) ?? lastResult,
      offersRetry: method.offersRetry || lastResult === 'serverError',
    });
    return defer(() => this.attempt(method, expired, failed)).pipe(
      map((end): Outcome => ({ end })),
      tap({
        error: (failure) => {
          lastResult = renewalResultOf(failure);
          this.track('Refresh Token Failed', failed++, reasonOf(failure));
        },
      }),
      retry({
        count: method.attempts - 1,
        delay: () => timer(lastResult === 'unanswered' || lastResult === 'serverError' ? PAUSE : 0),
      }),
      catchError(outcome),
      timeout({ first: LONGEST_WAIT, with: outcome }),
    );
  }

  /**
   * Makes one attempt. Browser tabs request tokens one after another, so a tab that had to wait uses the tokens that
   * another tab has stored meanwhile.
   */
  private async attempt({ issuer, renew }: RenewalMethod, expired: string, failed: number): Promise<RenewalResult> {
    const endTurn = await renewalTurn();
    try {
      const end = await this.resultElsewhere(expired);
      if (end) return end;
      this.track('Refresh Token Attempted', failed);
      const answer = await renew();
      // Check the session again, because another browser tab may have stored newer tokens if this tab was frozen during
      // the request.
      return (await this.resultElsewhere(expired)) ?? (await this.storeTokens(answer, issuer, failed));
    } finally {
      endTurn();
    }
  }

  private async storeTokens(
    answer: SessionTokens | undefined,
    issuer: RenewalMethod['issuer'],
    failed: number,
  ): Promise<RenewalResult> {
    if (!(await this.writer.store(answer ?? {}, { issuer }))) return 'signedOut';
    this.signInWay.resumeSession();
    this.track('Refresh Token Succeded', failed);
    return 'renewed';
  }

  /**
   * Returns the result if the session has been renewed or has ended meanwhile, for example in another browser tab.
   * Returns undefined if it still has to be renewed.
   */
  private async resultElsewhere(expired: string): Promise<RenewalResult | undefined> {
    const stored = idToken.get();
    if (!stored) return 'signedOut';
    if (stored === expired || isTokenExpired()) return undefined;
    await firstValueFrom(this.tokens.updateToken());
    return 'renewed';
  }

  private showNotice({ end, offersRetry = false }: Outcome): void {
    const { notice: name } = renewalConsequences[end];
    if (!name) return;
    this.events.publish('session_clear_on_token_expired', { name, isShowRetryButton: offersRetry });
  }

  private track(event: string, attempts: number, reason?: string): void {
    this.tracking.segmentTrack(event, {
      journey: 'authentication',
      attempts,
      ...(reason && { error_message: reason }),
    });
  }
}

function reasonOf(failure: { error?: (IdentityResponse & { message?: string }) | null; message?: string }): string {
  const { error, message } = failure;
  return statusOf(error)?.errorDetails ?? error?.message ?? message ?? '';
}
