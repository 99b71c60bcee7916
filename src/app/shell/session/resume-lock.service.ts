import { Injectable, inject } from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { firstValueFrom } from 'rxjs';
import { CampaignService } from '@core/analytics/campaign.service';
import { BiometricsService } from '@core/session/biometrics.service';
import { SessionEndService } from '@core/session/session-end.service';
import { isTokenExpired } from '@core/session/token-expiry';
import { SETTINGS } from '@core/settings';
import { isBiometricsEnabled, isFromBiometrics } from '@core/storage/stored-keys';
import { BiometricError } from '@platform/biometric-prompt';

/** Refusals that the system itself may cause when the app leaves the screen below the prompt. */
const refusalsByLeaving = { android: [-108], ios: [-100, -109], web: [] } as const satisfies Record<string, number[]>;

/** On devices: who comes back after a while shows again who they are, if they chose to sign in so. */
@Injectable({ providedIn: 'root' })
export class ResumeLock {
  private readonly biometrics = inject(BiometricsService);
  private readonly campaign = inject(CampaignService);
  private readonly platform = inject(Platform);
  private readonly sessionEnd = inject(SessionEndService);
  private readonly settings = inject(SETTINGS);

  private pausedAt = Date.now();
  private isAway = false;
  /** Since the user last passed. */
  private pauses = 0;
  private locking?: Promise<void>;

  begin(): void {
    this.platform.pause.subscribe(() => this.leave());
    this.platform.resume.subscribe(() => void this.comeBack());
  }

  private leave(): void {
    this.campaign.setTimerForUTMParams();
    this.pausedAt = Date.now();
    this.isAway = true;
    this.pauses++;
  }

  private async comeBack(): Promise<void> {
    this.isAway = false;
    if (this.locking) return;
    // It was the prompt that had paused the app.
    if (isFromBiometrics.get() === 'true') this.pauses = 0;
    isFromBiometrics.set('false');

    const minutes = Math.trunc((Date.now() - this.pausedAt) / 60_000);
    const isDue = minutes >= Number(this.settings.inactivityMinutes);
    // The renewal of an expired session asks by itself.
    if (isDue && isBiometricsEnabled.get() === 'true' && !isTokenExpired()) await this.lock();
  }

  /** Resolves when the user may see the app, or is signed out. */
  async passed(): Promise<void> {
    if (this.isAway) await firstValueFrom(this.platform.resume);
    await this.locking;
  }

  private async lock(): Promise<void> {
    const locking = this.biometrics.behindBluredBackground(async () => {
      while (!(await this.isSettled()));
    });
    this.locking = locking.finally(() => (this.locking = undefined));
    await this.locking;
  }

  /** The user has passed, or is signed out; else they are asked once more. */
  private async isSettled(): Promise<boolean> {
    try {
      await this.biometrics.showBiometric();
    } catch (failure) {
      if (await this.wasLeft(failure)) return false;
      await this.sessionEnd.clearSession({ sessionExpired: true, toSignInMethods: true });
    }
    this.pauses = 0;
    return true;
  }

  private async wasLeft(failure: unknown): Promise<boolean> {
    const { platformBuild } = this.settings;
    if (platformBuild === 'ios' && this.isAway) {
      await firstValueFrom(this.platform.resume);
      return true;
    }
    const codes: readonly number[] = refusalsByLeaving[platformBuild];
    const isExcused = failure instanceof BiometricError && codes.includes(failure.code) && this.pauses >= 2;
    // Once: a prompt that can't be shown at all would be refused for ever.
    this.pauses = 0;
    return isExcused;
  }
}
