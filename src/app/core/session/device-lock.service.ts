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

/** Refusals that the system itself may cause when the app leaves the screen below the prompt. */
const refusalsByLeaving = { android: [-108], ios: [-100, -109], web: [] } as const satisfies Record<string, number[]>;

interface Moment {
  /** Counts alone where the phone tells it. */
  phone?: UptimeMoment;
  /** By the clock that anybody can set. */
  date: number;
  /** By the one of this page, which stands still while the phone sleeps. */
  steady: number;
}

/**
 * On devices: who chose to sign in so shows who they are when they come back after a while, whether the app was closed
 * meanwhile or not, and before their session is renewed.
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
  /** When the user was last in the app. */
  private seenAt = Promise.resolve(lastMoment());
  private passedAt?: Promise<Moment>;
  /** Since the user last passed. */
  private pauses = 0;
  private asking?: Promise<boolean>;
  /** Who comes back sees nothing until it is known whether they are asked. */
  private opening?: Promise<boolean>;

  constructor() {
    inject(SessionState).onEnd(() => (this.passedAt = undefined));
  }

  begin(): void {
    this.platform.pause.subscribe(() => this.leave());
    this.platform.resume.subscribe(() => this.comeBack());
    fromEvent(window, 'pagehide').subscribe(() => {
      if (this.isUsed()) lastSeen.set(String(Date.now()));
    });
    fromEvent(document, 'visibilitychange').subscribe(() => this.cover());
  }

  /** To be awaited before the first page is drawn. False when the user didn't pass: they are signed out, and have landed. */
  async opensStart(): Promise<boolean> {
    if (!(await this.isDue())) return true;
    // The app was left before it was closed.
    this.pauses++;
    return this.ask();
  }

  /** Before a renewal of the session. Who has just passed isn't asked again. */
  async confirms(): Promise<boolean> {
    return (await this.isRecent(this.passedAt)) || this.ask();
  }

  /** Resolves when the user may see the app, or is signed out. */
  async passed(): Promise<void> {
    if (this.isAway) await firstValueFrom(this.platform.resume);
    await this.opening;
    await this.asking;
  }

  private leave(): void {
    this.campaign.setTimerForUTMParams();
    if (this.isUsed()) {
      this.seenAt = this.now();
      void this.seenAt.then(({ phone }) => lastLeft.set(phone));
    }
    this.isAway = true;
    this.pauses++;
  }

  private comeBack(): void {
    this.isAway = false;
    if (this.asking || this.opening) return;
    // It was the prompt that had paused the app.
    if (isFromBiometrics.get() === 'true') this.pauses = 0;
    isFromBiometrics.set('false');
    this.opening = this.isDue()
      .then((isDue) => !isDue || this.ask())
      .finally(() => {
        this.opening = undefined;
        this.cover();
      });
  }

  /** Whoever leaves in place of an answer, or closes the app that they had left, is still away since then. */
  private isUsed(): boolean {
    return !this.isAway && !this.asking && !this.opening;
  }

  private async isDue(): Promise<boolean> {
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

  /** Nothing can be seen of who must show first who they are, nor in the device's list of open apps. */
  private cover(): void {
    const isLocked = this.asking !== undefined || this.opening !== undefined;
    const isOutOfSight = (this.isAway || document.hidden) && isBiometricsEnabled.get() === 'true';
    hidePage(isLocked || isOutOfSight);
  }

  /** Whether the user has passed; else they are signed out. Whoever asks meanwhile gets the same answer. */
  private ask(): Promise<boolean> {
    this.asking ??= this.biometrics
      .behindBluredBackground(async () => {
        let hasPassed: boolean | undefined;
        while (hasPassed === undefined) hasPassed = await this.answer();
        return hasPassed;
      })
      .finally(() => {
        this.asking = undefined;
        this.cover();
      });
    this.cover();
    return this.asking;
  }

  /** Nothing when the user is to be asked once more. */
  private async answer(): Promise<boolean | undefined> {
    await this.untilInFront();
    try {
      await this.biometrics.showBiometric();
    } catch (failure) {
      if (this.wasLeft(failure)) return undefined;
      const kind = await this.biometrics.isAvailable().catch(() => undefined);
      await this.sessionEnd.clearSession({ sessionExpired: true, toSignInMethods: true });
      if (!kind || kind === 'notSetUp') void this.biometricSettings.explainSignOut();
      this.pauses = 0;
      return false;
    }
    this.pauses = 0;
    this.passedAt = this.seenAt = this.now();
    return true;
  }

  /** Nobody can answer a prompt below another app. Phones also start the app there. */
  private async untilInFront(): Promise<void> {
    if (this.isAway) await firstValueFrom(this.platform.resume);
    else if (document.hidden) {
      const shown = fromEvent(document, 'visibilitychange').pipe(filter(() => !document.hidden));
      await firstValueFrom(merge(this.platform.resume, shown));
    }
  }

  private wasLeft(failure: unknown): boolean {
    const { platformBuild } = this.settings;
    if (platformBuild === 'ios' && this.isAway) return true;
    const codes: readonly number[] = refusalsByLeaving[platformBuild];
    const isExcused = failure instanceof BiometricError && codes.includes(failure.code) && this.pauses >= 2;
    // Once: a prompt that can't be shown at all would be refused for ever.
    this.pauses = 0;
    return isExcused;
  }
}

/** Who was in the app when its page was loaded anew was never away. That counts once, as anybody can set the date. */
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
  // The date is unknown after the app was closed, and one that is still to come was set back.
  return byDate >= 0 ? Math.max(byDate, now.steady - then.steady) / 60_000 : Infinity;
}
