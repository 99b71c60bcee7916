import { Component, computed, inject, signal } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { TranslatePipe } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { RouteNames } from '@core/names/routes';
import { BiometricsService } from '@core/session/biometrics.service';
import { TokensService } from '@core/session/tokens.service';
import { SETTINGS } from '@core/settings';
import { isBiometricsEnabled } from '@core/storage/stored-keys';
import { NavigatorService } from '@core/ui/navigator.service';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';

type Found = Awaited<ReturnType<BiometricsService['isAvailable']>>;

const biometricLabels: Partial<Record<NonNullable<Found>, string>> = {
  face: 'Opciones de reconocimiento facial',
  finger: 'Opciones de huella dactilar',
};

/** Page with links to the settings that protect the user's sessions. */
@Component({
  selector: 'kelda-security',
  imports: [PageFrameComponent, TranslatePipe],
  templateUrl: './security.component.html',
  styleUrl: './security.component.scss',
})
export class SecurityComponent implements ViewWillEnter {
  private readonly biometrics = inject(BiometricsService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly isAuth0Country = inject(TokensService).validateAuth0UnaraCountries();
  private readonly isOnDevice = inject(SETTINGS).isBrowserBuild !== 'true';
  protected readonly menu = inject(ProfileMenuService);

  private readonly found = signal<Found>(undefined);
  private readonly isInUse = signal(false);
  /**
   * Whether to show the link to biometrics. Users who have turned on the biometric lock always see it, so that they can
   * turn it off even if the device no longer has biometrics.
   */
  protected readonly hasBiometrics = computed(
    () => this.isOnDevice && (this.isInUse() || (!this.isAuth0Country && this.found() !== undefined)),
  );
  protected readonly biometricsLabel = computed(
    () => biometricLabels[this.found() ?? 'biometric'] ?? 'Habilitar acceso por biométricos',
  );

  ionViewWillEnter(): void {
    this.isInUse.set(isBiometricsEnabled.get() === 'true');
    void this.lookForBiometrics();
  }

  protected onChangePassword(): void {
    this.tracking.segmentTrack('Password Change Clicked', {}, 'nobody');
    void this.navigator.forward(`/${RouteNames.seguridad}/${RouteNames.changePassword}`);
  }

  protected onGlobalLogout(): void {
    void this.navigator.forward(`/${RouteNames.seguridad}/${RouteNames.globalLogout}`);
  }

  protected onBiometricsChange(): void {
    void this.navigator.forward(`/${RouteNames.seguridad}/${RouteNames.biometricSecurity}`);
  }

  private async lookForBiometrics(): Promise<void> {
    // If the check for biometrics fails, show the link to their settings anyway, because the device may still support
    // them.
    this.found.set(await this.biometrics.isAvailable().catch((): Found => 'notSetUp'));
  }
}
