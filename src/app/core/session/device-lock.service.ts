import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { filter, firstValueFrom, fromEvent, merge } from 'rxjs';
import { BiometricError } from '@platform/biometric-prompt';
import { Uptime, type UptimeMoment } from '@platform/uptime';
import { CampaignService } from '../analytics/campaign.service';
import { SETTINGS } from '../settings';
import { idToken, isBiometricsEnabled, isFromBiometrics, lastLeft, lastSeen } from '../storage/stored-keys';
import { SessionState } from '../state/session-state';
import { hidePage } from '../ui/hide-page';
import { BiometricSettingsService } from './biometric-settings.service';
import { BiometricsService } from './biometrics.service';
import { SessionEndService } from './session-end.service';

/** Error codes with which Android and iOS refuse the biometric prompt because the app has left the screen. */
const interruptionCodes = { android: [-108], ios: [-100, -109], web: [] } as const satisfies Record<string, number[]>;

interface Moment {
  /**
   * Time since the phone was started. An absence is measured with this field or, if it is missing, with `date` and
   * `steady`.
   */
  phone?: UptimeMoment;
  /** Time that the device's clock shows. Anybody can change it. */
  date: number;
  /** Time since the app was started or reloaded, without the time for which the phone slept. */
  steady: number;
}

/**
 * Locks the app on devices whose users have turned on biometrics. They must prove their identity when they return to
 * the app after a while, also if it was closed meanwhile.
 */
@Injectable({ providedIn: 'root' })
export class DeviceLock {
  private readonly biometrics = inject(BiometricsService);
  private readonly biometricSettings = inject(BiometricSettingsService);
  private readonly campaign = inject(CampaignService);
  private readonly platform = inject(Platform);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);
  private readonly uptime = inject(Uptime);

  private isAway = false;
  /** Time at which the user was last in the app. */
  private seenAt = Promise.resolve(lastMoment());
  private unlockedAt?: Promise<Moment>;
  /** Number of times that the app has left the screen since the user last unlocked it. */
  private pauses = 0;
  private unlocking?: Promise<boolean>;
  /** Pending while the app decides whether a returning user has to unlock it. The page is hidden meanwhile. */
  private resuming?: Promise<boolean>;

  constructor() {
    inject(SessionState).onEnd(() => (this.unlockedAt = undefined));
  }

  begin(): void {
    this.platform.pause.subscribe(() => this.onPause());
    this.platform.resume.subscribe(() => this.onResume());
    fromEvent(window, 'pagehide').subscribe(() => {
      if (this.isInUse()) lastSeen.set(String(Date.now()));
    });
    fromEvent(document, 'visibilitychange').subscribe(() => this.updateCover());
  }

  /**
   * Asks the user to unlock the app at its start if the biometric lock is on and they were away for too long. Await it
   * before the first page is drawn. Returns false if the user didn't unlock the app: they are signed out then, and a
   * sign-in page is open.
   */
  async unlockAtStart(): Promise<boolean> {
    if (!(await this.isUnlockDue())) return true;
    // Count the user's absence before the start of the app as the first time that the app left the screen. If it leaves
    // the screen again during the biometric prompt, the failed prompt is repeated (see `wasInterrupted`).
    this.pauses++;
    return this.askToUnlock();
  }

  /** Asks the user to unlock the app before a renewal of the session, unless they have just done so. */
  async unlockForRenewal(): Promise<boolean> {
    return (await this.isRecent(this.unlockedAt)) || this.askToUnlock();
  }

  /** Resolves when the user may see the app, or is signed out. */
  async untilUnlocked(): Promise<void> {
    if (this.isAway) await firstValueFrom(this.platform.resume);
    await this.resuming;
    await this.unlocking;
  }

  private onPause(): void {
    this.campaign.setTimerForUTMParams();
    if (this.isInUse()) {
      this.seenAt = this.now();
      void this.seenAt.then(({ phone }) => lastLeft.set(phone));
    }
    this.isAway = true;
    this.pauses++;
  }

  private onResume(): void {
    this.isAway = false;
    if (this.unlocking || this.resuming) return;
    // After a biometric prompt, count from zero how often the app leaves the screen, because the prompt itself may have
    // sent the app to the background.
    if (isFromBiometrics.get() === 'true') this.pauses = 0;
    isFromBiometrics.set('false');
    this.resuming = this.isUnlockDue()
      .then((isDue) => !isDue || this.askToUnlock())
      .finally(() => {
        this.resuming = undefined;
        this.updateCover();
      });
  }

  /**
   * Tells whether the app is on the screen and unlocked. While it is locked, the time at which the user leaves must not
   * be stored, because a short absence would then unlock the app.
   */
  private isInUse(): boolean {
    return !this.isAway && !this.unlocking && !this.resuming;
  }

  private async isUnlockDue(): Promise<boolean> {
    return isBiometricsEnabled.get() === 'true' && Boolean(idToken.get()) && !(await this.isRecent(this.seenAt));
  }

  private async isRecent(moment: Promise<Moment> | undefined): Promise<boolean> {
    return (
      moment !== undefined && minutesBetween(await moment, await this.now()) < Number(this.settings.inactivityMinutes)
    );
  }

  private async now(): Promise<Moment> {
    const moment = { date: Date.now(), steady: performance.now() };
    return { ...moment, phone: await this.uptime.now() };
  }

  /** Hides the page while the app is locked, and in the device's list of open apps. */
  private updateCover(): void {
    const isLocked = this.unlocking !== undefined || this.resuming !== undefined;
    const isOutOfSight = (this.isAway || document.hidden) && isBiometricsEnabled.get() === 'true';
    hidePage(isLocked || isOutOfSight);
  }

  /**
   * Asks the user to unlock the app. Returns false if they didn't and were signed out. Calls during the prompt get the
   * same answer.
   */
  private askToUnlock(): Promise<boolean> {
    this.unlocking ??= this.biometrics
      .behindBluredBackground(async () => {
        let hasPassed: boolean | undefined;
        while (hasPassed === undefined) hasPassed = await this.promptOnce();
        return hasPassed;
      })
      .finally(() => {
        this.unlocking = undefined;
        this.updateCover();
      });
    this.updateCover();
    return this.unlocking;
  }

  /** Shows the biometric prompt once. Returns undefined if it has to be shown again. */
  private async promptOnce(): Promise<boolean | undefined> {
    await this.untilInForeground();
    try {
      await this.biometrics.showBiometric();
    } catch (failure) {
      if (this.wasInterrupted(failure)) return undefined;
      const kind = await this.biometrics.isAvailable().catch(() => undefined);
      await this.sessionEnd.clearSession({ sessionExpired: true, toSignInMethods: true });
      if (!kind || kind === 'notSetUp') void this.biometricSettings.explainSignOut();
      this.pauses = 0;
      return false;
    }
    this.pauses = 0;
    this.unlockedAt = this.seenAt = this.now();
    return true;
  }

  /**
   * Waits until the app is in the foreground, because nobody can answer a prompt below another app. Phones may also
   * start the app in the background.
   */
  private async untilInForeground(): Promise<void> {
    if (this.isAway) await firstValueFrom(this.platform.resume);
    else if (document.hidden) {
      const shown = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
      await firstValueFrom(merge(this.platform.resume, shown));
    }
  }

  private wasInterrupted(failure: unknown): boolean {
    const { platformBuild } = this.settings;
    if (platformBuild === 'ios' && this.isAway) return true;
    const codes: readonly number[] = interruptionCodes[platformBuild];
    const isExcused = failure instanceof BiometricError && codes.includes(failure.code) && this.pauses >= 2;
    // Repeat the next failed biometric prompt only if the app has left the screen twice more. Otherwise, a prompt that
    // can't be shown would be repeated forever.
    this.pauses = 0;
    return isExcused;
  }
}

/**
 * Returns the time at which the user was last in the app before this start: after a reload as a date, otherwise by the
 * phone's uptime. The date is deleted, so that it counts for this start only. Otherwise, somebody could later set the
 * phone's clock back to that date to avoid the biometric lock.
 */
function lastMoment(): Moment {
  const date = Number(lastSeen.get());
  lastSeen.remove();
  return { date, steady: performance.now(), phone: date ? undefined : lastLeft.get() };
}

function minutesBetween(then: Moment, now: Moment): number {
  if (then.phone && now.phone) {
    const since = now.phone.time - then.phone.time;
    return then.phone.start === now.phone.start && since >= 0 ? since / 60_000 : Infinity;
  }
  const byDate = now.date - then.date;
  // Treat the user as long absent if the time can't be measured: `byDate` is NaN if the app was closed meanwhile, and
  // negative if the device's clock was set back.
  return byDate >= 0 ? Math.max(byDate, now.steady - then.steady) / 60_000 : Infinity;
}
