import { Component, inject, input, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { TrackingService } from '@core/analytics/tracking.service';
import { countryRules } from '@core/names/countries';
import { SETTINGS } from '@core/settings';

/** Replaces the app while it can't reach its back end. */
@Component({
  selector: 'kelda-app-offline',
  imports: [IonButton, IonSpinner, TranslatePipe],
  templateUrl: './app-offline.component.html',
  styleUrl: './app-offline.component.scss',
})
export class AppOfflineComponent {
  private readonly tracking = inject(TrackingService);

  /**
   * Tries to reach the back end again. The component that opens this screen provides the function, and removes the
   * screen when it succeeds.
   */
  readonly onTryAgain = input<() => unknown>();
  protected readonly isTrying = signal(false);

  private readonly features = countryRules[inject(SETTINGS).countryCode].features;
  /**
   * Numbers of the tips on how to restore the connection. Only some countries have the last tip: customers send an SMS
   * to receive the phone's settings for mobile data.
   */
  protected readonly notes = this.features.includes('settingsByMessage') ? [1, 2, 3, 4] : [1, 2, 3];
  protected readonly openNote = signal<number | undefined>(undefined);

  constructor() {
    this.tracking.segmentTrack('No Connection Notified', {}, 'nobody');
  }

  /**
   * Tries to reach the back end again. The button stays enabled, because with a very bad connection no answer may ever
   * arrive.
   */
  protected async checkNetwork(): Promise<void> {
    this.isTrying.set(true);
    await this.onTryAgain()?.();
    this.isTrying.set(false);
  }

  protected onRecordClick(note: number): void {
    this.tracking.segmentTrack('No Connection FAQ Clicked', {}, 'nobody');
    this.openNote.update((open) => (open === note ? undefined : note));
  }
}
