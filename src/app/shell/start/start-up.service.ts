import { Injectable, inject } from '@angular/core';
import { EngagementService } from '@core/analytics/engagement.service';
import { SegmentService } from '@core/analytics/segment.service';
import { SurveyService } from '@core/analytics/survey.service';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { idToken } from '@core/storage/stored-keys';
import { OverlaysService } from '@core/ui/overlays.service';
import { FirstScreen } from './first-screen.service';

/** What a start does beside the first navigation, which waits for none of it. */
@Injectable({ providedIn: 'root' })
export class StartUp {
  private readonly configuration = inject(ConfigurationApiService);
  private readonly firstScreen = inject(FirstScreen);
  private readonly overlays = inject(OverlaysService);
  private readonly segment = inject(SegmentService);
  private readonly survey = inject(SurveyService);
  private readonly engagement = inject(EngagementService);

  begin(): void {
    // The call reports its failure itself, and the app goes on without an answer.
    this.configuration.checkAppUpdateVersion().catch(() => undefined);
    void this.firstScreen.usable.then(() => this.afterFirstScreen());
  }

  private async afterFirstScreen(): Promise<void> {
    await this.overlays.preload();
    // One that can't be reached holds back no other.
    await Promise.allSettled([this.segment.start(), this.survey.start()]);
    if (idToken.get()) this.engagement.initializeAppboy();
  }
}
