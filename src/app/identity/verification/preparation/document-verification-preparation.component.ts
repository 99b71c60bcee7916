/*
 * Shows the tips, loads the scanner in the background and runs the scan when the user presses
 * start. Loading begins with each hand-over and is requested again at the press, which costs
 * little once the scanner is ready. Outside a browser, the camera permission must be granted
 * before the scan starts. The verification end service then gets the result and, unless it returns
 * the user to a component, opens the profile with a message.
 */
import { Component, effect, inject, signal, untracked, viewChild } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { SegmentNativeService } from '@core/analytics/segment-native.service';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';
import { failureText } from '@core/api/failure-text';
import type { IdentificationDocument } from '@core/records/identity';
import { AlertsService } from '@core/ui/alerts.service';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { ReadingService } from '@core/ui/reading.service';
import { pageAlerts } from '@shared/alert/page-alerts';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { preparationHandOver } from '../hand-overs';
import { FaceTecService } from '../scan/face-tec.service';
import { VerificationEndService } from '../verification-end.service';

/** Explains how to prepare for the scan of the user's face and identity document, and starts the scan. */
@Component({
  selector: 'kelda-document-verification-preparation',
  imports: [IonButton, PageFrameComponent, TranslatePipe],
  templateUrl: './document-verification-preparation.component.html',
  styleUrl: './document-verification-preparation.component.scss',
})
export class DocumentVerificationPreparationComponent implements ViewDidEnter {
  private readonly alerts = inject(AlertsService);
  private readonly verificationEnd = inject(VerificationEndService);
  private readonly faceTecService = inject(FaceTecService);
  private readonly layout = inject(LayoutService);
  private readonly loading = inject(LoadingService);
  private readonly reading = inject(ReadingService);
  private readonly segmentNativeService = inject(SegmentNativeService);
  private readonly documentCheck = inject(DocumentCheckService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);
  private readonly pageData = pageData(preparationHandOver);
  private readonly isInView = trackInView();
  protected readonly press = new OnePress();

  /**
   * Gives the translation keys that end in `TEXT_1` to `TEXT_4`. Another tip needs both a number
   * here and a translation with that number.
   */
  protected readonly tips = [1, 2, 3, 4].map((place) => `PROFILE.VERIFY_PREPARATION_TEXT_${place}`);
  /**
   * True once the scanner has loaded or failed to load. If it has failed, the button that starts the scan loads it
   * again.
   */
  protected readonly isPrepared = signal(false);

  constructor() {
    pageAlerts(this.frame);
    effect(() => {
      // Read only to make the effect depend on the hand-over, so that a new document prepares the
      // scanner again.
      this.pageData();
      untracked(() => void this.prepare());
    });
  }

  ionViewDidEnter(): void {
    this.track('Verification Instructions Loaded');
  }

  protected onStartPhotoVerification(): Promise<void> {
    return this.press.run(async () => {
      this.frame().hideAlert();
      // After a successful load this waits on a promise that is already fulfilled. After a failure
      // `init` has dropped its promise, so the press starts a new attempt.
      if (!(await this.prepare())) return;
      this.track('Photo ID Verification Started');
      // In a browser the left side is true, so the permission isn't checked here.
      if (this.layout.isPlatformBrowser() || (await this.checkCameraPermission()))
        await this.scan(this.pageData().document);
    });
  }

  /**
   * Reports a failure to load through its result instead of rejecting, which lets the effect
   * ignore the promise while the button's handler stops on false.
   */
  private async prepare(): Promise<boolean> {
    try {
      await this.reading.during(() => this.faceTecService.init());
      return true;
    } catch (failure) {
      console.warn('The scanner did not open', failure);
      if (this.isInView()) {
        const text = 'No pudimos abrir el escáner en este dispositivo. Inténtalo de nuevo o elige otro método.';
        this.frame().show('error', text);
      }
      return false;
    } finally {
      this.isPrepared.set(true);
    }
  }

  private async checkCameraPermission(): Promise<boolean> {
    if (await this.segmentNativeService.camera()) return true;
    // The order of the two parts matters: the first translation becomes the header and the second
    // the text.
    const [header, text] = ['HEADER', 'DESC'].map((part) =>
      this.translate.instant(`PROFILE.VERIFY_PREPARATION_NO_CAMERA_PERMISSION_${part}`),
    );
    await this.alerts.presentCustomAlert(header, text, [{ text: 'OK' }]);
    return false;
  }

  private async scan(document: IdentificationDocument): Promise<void> {
    try {
      const outcome = await this.faceTecService.onPhotoIDMatchPressed(document);
      // Ends without a message, as the user closed the scanner or no session token was obtained.
      if (outcome === 'closed') return;
      // The outcome "verified" settles the matter without another request. Any other, such as
      // "failed", is checked against the document's present state, because the back end may have
      // accepted a scan whose reply was lost.
      const isVerified =
        outcome === 'verified' ||
        (await this.loading.during('facetec-2', () => this.verificationEnd.isVerified(document)));
      // A true result means that nothing is left to do here, so the profile opens only in the
      // other case.
      if (await this.verificationEnd.returnToComponent(isVerified)) return;
      if (isVerified) await this.verificationEnd.openProfile('success', 'PROFILE.VERIFY_SUCCESS_MESSAGE');
      else await this.verificationEnd.openProfile('error', 'PROFILE.VERIFY_SDK_GENERIC_ERROR');
    } catch (failure) {
      const text = failureText(failure, 'PROFILE.VERIFY_SDK_GENERIC_ERROR');
      this.frame().show('error', this.translate.instant(text));
    }
  }

  private track(event: string): void {
    this.documentCheck.track(event);
  }
}
