import { Injectable, inject } from '@angular/core';
import {
  type Observable,
  catchError,
  defer,
  firstValueFrom,
  of,
  retry,
  switchMap,
  takeUntil,
  tap,
  timeout,
  timer,
} from 'rxjs';
import { TrackingService } from '../analytics/tracking.service';
import type { BusMessages } from '../events/bus-messages';
import { EventsService } from '../events/events.service';
import { statusOf } from '../format/values';
import { injectLater } from '../inject-later';
import type { IdentityResponse, SessionTokens } from '../records/identity';
import { idToken, isBiometricsEnabled } from '../storage/stored-keys';
import { AppUtilsService } from '../state/app-utils.service';
import { DataService } from '../state/data.service';
import { DeviceClockService, isRefusedForItsTime } from './device-clock.service';
import { type RenewalMethod, RenewalMethods, verdictOf } from './renewal-methods.service';
import { renewalTurn } from './renewal-turn';
import { SessionState } from '../state/session-state';
import { SessionWriter } from './session-writer.service';
import { isSessionStored, isTokenExpired } from './token-expiry';
import { TokensService } from './tokens.service';

/** With new tokens; without an answer, which says nothing of the session; or without tokens, which the user is told. */
export type RenewalEnd = 'renewed' | 'offline' | 'refused';

/** Before the next attempt, unless the last one was refused. */
const PAUSE = 3000;
/** Nobody waits longer for a renewal. An answer that comes later still counts. */
const LONGEST_WAIT = 20_000;

/** Renews the session's tokens. One renewal runs at a time, whoever began it, and its end is everybody's. */
@Injectable({ providedIn: 'root' })
export class RefreshTokenHandlerService {
  private readonly appUtils = inject(AppUtilsService);
  private readonly clock = inject(DeviceClockService);
  private readonly dataService = inject(DataService);
  private readonly events = inject(EventsService);
  private readonly lock = injectLater(async () => (await import('./device-lock.service')).DeviceLock);
  private readonly methods = inject(RenewalMethods);
  private readonly session = inject(SessionState);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);
  private readonly writer = inject(SessionWriter);
  private running?: Promise<RenewalEnd>;

  isTokenExpired(): boolean {
    return isTokenExpired();
  }

  /**
   * Never rejects. A refusal has told the user; whoever waited shows nothing more.
   * `asked`: by the user or a back end, so neither the clock nor the device's owner is checked first.
   * `quiet`: the present token still holds, so that a refusal ends nothing and is not told.
   */
  callRefreshToken({ asked = false, quiet = false } = {}): Promise<RenewalEnd> {
    const renewal = defer(() => this.begin(asked, quiet)).pipe(
      switchMap((method) => (method ? this.attempts(method, quiet) : of('refused' as const))),
      takeUntil(this.session.ended),
    );
    this.running ??= firstValueFrom(renewal, { defaultValue: 'refused' as const }).finally(
      () => (this.running = undefined),
    );
    return this.running;
  }

  private async begin(asked: boolean, quiet: boolean): Promise<RenewalMethod | undefined> {
    if (!asked && !(await this.mayBegin())) return undefined;
    const method = await this.methods.ofSession();
    if (!method && !quiet) this.refuse({});
    return method;
  }

  private async mayBegin(): Promise<boolean> {
    // New tokens would count as expired, too.
    const isSignatureExpired = this.clock.chkTokenExpiredByAWSTime();
    if (isSignatureExpired || !isSessionStored()) {
      this.refuse({ isSignatureExpired });
      return false;
    }
    const isAsked = isBiometricsEnabled.get() === 'true' && !this.tokens.isAuth0Session();
    return !isAsked || (await this.lock()).confirms();
  }

  private attempts(method: RenewalMethod, quiet: boolean): Observable<RenewalEnd> {
    const expired = this.appUtils.token();
    let failed = 0;
    return defer(() => this.attempt(method, expired, failed)).pipe(
      tap({ error: (failure) => this.track('Refresh Token Failed', failed++, reasonOf(failure)) }),
      retry({
        count: method.attempts - 1,
        delay: (failure) => timer(verdictOf(failure) === 'refused' ? 0 : PAUSE),
      }),
      catchError(async (failure) => {
        const end = await this.endElsewhere(expired);
        return end ?? (quiet ? 'offline' : this.endOf(failure, method));
      }),
      timeout({ first: LONGEST_WAIT, with: () => of('offline' as const) }),
    );
  }

  /** One tab sends for new tokens; those that wait for their turn meanwhile find them. */
  private async attempt({ issuer, renew }: RenewalMethod, expired: string, failed: number): Promise<RenewalEnd> {
    const endTurn = await renewalTurn();
    try {
      const end = await this.endElsewhere(expired);
      if (end) return end;
      this.track('Refresh Token Attempted', failed);
      const answer = await renew();
      // A frozen tab loses its turn: what came to another meanwhile is newer.
      return (await this.endElsewhere(expired)) ?? (await this.keep(answer, issuer, failed));
    } finally {
      endTurn();
    }
  }

  private async keep(
    answer: SessionTokens | undefined,
    issuer: RenewalMethod['issuer'],
    failed: number,
  ): Promise<RenewalEnd> {
    if (!(await this.writer.store(answer ?? {}, { issuer }))) return 'refused';
    this.dataService.authenticationType.set('activeSession');
    this.track('Refresh Token Succeded', failed);
    return 'renewed';
  }

  /** How the session stands if another tab, or a sign-out, has changed it since its token was found expired. */
  private async endElsewhere(expired: string): Promise<RenewalEnd | undefined> {
    const stored = idToken.get();
    if (!stored) return 'refused';
    if (stored === expired || isTokenExpired()) return undefined;
    await firstValueFrom(this.tokens.updateToken());
    return 'renewed';
  }

  private endOf(failure: unknown, { offersRetry }: RenewalMethod): RenewalEnd {
    const verdict = verdictOf(failure);
    if (!verdict) return 'offline';
    // A back end in trouble ends nothing: there is always another try.
    const isShowRetryButton = offersRetry || verdict === 'trouble';
    return this.refuse({ isSignatureExpired: isRefusedForItsTime(failure), isShowRetryButton });
  }

  private refuse(notice: BusMessages['session_clear_on_token_expired']): 'refused' {
    this.appUtils.isDeeplinkInprogress.set(false);
    this.events.publish('session_clear_on_token_expired', notice);
    return 'refused';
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
