/*
 * Takes the identity documents from the session's user information and lists them. Verifying a
 * document first asks the back end for the methods it offers, then passes the document and those
 * methods to the document check service, which takes over from there. Alerts appear in the page
 * frame, so the template must contain one.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { failureText } from '@core/api/failure-text';
import { listOf } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { IdentificationDocument } from '@core/records/identity';
import { UserInfoService } from '@core/session/user-info.service';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { trackInView } from '@core/ui/page-entry';
import { pageAlerts } from '@shared/alert/page-alerts';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';
import { DocumentVerificationApiService } from '../../document-verification-api.service';

const profile = `/${RouteNames.profile}`;
const documents = `${profile}/${RouteNames.viewDocument}`;

/** Lists the user's identity documents, with a button to verify those that aren't verified yet. */
@Component({
  selector: 'kelda-view-document',
  imports: [IonButton, PageFrameComponent, TranslatePipe],
  templateUrl: './view-document.component.html',
  styleUrl: './view-document.component.scss',
})
export class ViewDocumentComponent {
  private readonly api = inject(DocumentVerificationApiService);
  private readonly documentCheck = inject(DocumentCheckService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly user = inject(UserInfoService).userInfo;

  private readonly frame = viewChild.required(PageFrameComponent);
  /**
   * Computed from the user signal, so the list follows a change of the user information; the `?.`
   * covers the time when there is no user.
   */
  protected readonly identificationList = computed(() => listOf(this.user()?.digitalIdentity.identificationList));

  private readonly press = new OnePress();
  private readonly isInView = trackInView();

  constructor() {
    pageAlerts(this.frame);
  }

  /**
   * An arrow function in a field keeps `this` bound when the function itself is passed on as a
   * value.
   */
  protected readonly onBackPress = () => this.navigator.backTo(profile);

  protected onAddDocument(): void {
    void this.navigator.forward(`${documents}/${RouteNames.addDocumentPage}`);
  }

  protected onDocumentVerification(document: IdentificationDocument): Promise<void> {
    return this.press.run(async () => {
      this.frame().hideAlert();
      try {
        const answer = await this.reading.during(() => this.api.getMethods(document));
        // Two cases end the press without a message: no answer came, or the user left the page
        // while the request ran. Opening the check in the second case would pull the user away
        // from where they went.
        if (!answer || !this.isInView()) return;
        // `config` may be null. The `??` turns that into undefined, so the receiver gets either
        // methods or nothing.
        await this.documentCheck.open(document, { methods: answer.config ?? undefined });
        this.tracking.segmentTrack('Verification Start Clicked', PROFILE_JOURNEY);
      } catch (failure) {
        // A failure that arrives after the user has left isn't shown, as its alert belongs to this
        // page's frame.
        if (this.isInView()) this.frame().show('error', this.translate.instant(failureText(failure)));
      }
    });
  }
}
