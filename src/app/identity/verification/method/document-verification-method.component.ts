/*
 * Offers up to two ways to verify the document that was handed over: photo ID and security
 * questions. The methods come with the hand-over or, failing that, from the back end, and one
 * signal with them feeds the title, the description and the list. Choosing photo ID goes straight
 * to the preparation page, whereas choosing security questions first requests them and moves on
 * only if at least one can be asked. Both ways pass the document along in a hand-over.
 */
import { Component, computed, effect, inject, untracked, viewChild } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';
import { failureText } from '@core/api/failure-text';
import { getLabel } from '@core/format/values';
import { RouteNames } from '@core/names/routes';
import type { VerificationMethods } from '@core/records/verification';
import { verifyDocumentHandOver } from '@core/ui/hand-overs';
import { LayoutService } from '@core/ui/layout.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { ReadingService } from '@core/ui/reading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageAlerts } from '@shared/alert/page-alerts';
import { pageContent } from '@shared/alert/page-content';
import { OnePress } from '@shared/forms/one-press';
import { OutlineComponent } from '@shared/outline/outline.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { DocumentVerificationApiService } from '../../document-verification-api.service';
import { askedQuestions } from '../questions/security-questions';
import { preparationHandOver, questionsHandOver } from '../hand-overs';

const page = `/${RouteNames.profile}/${RouteNames.viewDocument}/${RouteNames.document_verification_method}`;

/** Lists the ways in which the user can verify an identity document. */
@Component({
  selector: 'kelda-document-verification-method',
  imports: [OutlineComponent, PageFrameComponent, TranslatePipe],
  templateUrl: './document-verification-method.component.html',
  styleUrl: './document-verification-method.component.scss',
})
export class DocumentVerificationMethodComponent {
  private readonly api = inject(DocumentVerificationApiService);
  private readonly layout = inject(LayoutService);
  private readonly reading = inject(ReadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly documentCheck = inject(DocumentCheckService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);
  private readonly pageData = pageData(verifyDocumentHandOver);
  private readonly isInView = trackInView();
  private readonly press = new OnePress();

  protected readonly ways = pageContent(this.frame, () => this.readMethods());
  protected readonly verificationMethods = this.ways.content;
  protected readonly title = computed(() =>
    getLabel(this.verificationMethods()?.title, 'PROFILE.VERIFY_METHOD_HEADER'),
  );
  protected readonly description = computed(() => this.verificationMethods()?.description);
  /**
   * Pairs each way with its icon, text and handler, then drops those without an action or with
   * `show` set to false. For example, `{ photoId: {}, securityQuestions: { show: false } }` leaves
   * only the photo entry, because an absent `show` counts as visible.
   */
  protected readonly methods = computed(() => {
    const { photoId, securityQuestions } = this.verificationMethods()?.actions ?? {};
    // True in the iOS app but not in a browser on an iOS device. The photo action then becomes
    // undefined, and the filter below removes the entry.
    const isIosApp = this.layout.isIOS() && !this.layout.isPlatformBrowser();
    return [
      {
        action: isIosApp ? undefined : photoId,
        icon: 'photo',
        text: 'PROFILE.VERIFY_PHOTO_ID',
        choose: () => this.onPhotoIdVerificationPage(),
      },
      {
        action: securityQuestions,
        icon: 'question',
        text: 'PROFILE.VERIFY_SECURITY_QUESTION',
        choose: () => this.onSecurityQuestionPage(),
      },
    ].filter(({ action }) => action && action.show !== false);
  });

  constructor() {
    pageAlerts(this.frame);
    // Runs again when the page is handed another document. The signal is set first, so the former
    // document's methods don't stay on the page during the load. `untracked` keeps signals that
    // `load` reads from becoming dependencies, which could make the effect trigger itself.
    effect(() => {
      this.verificationMethods.set(this.pageData().methods);
      untracked(() => void this.ways.load());
    });
  }

  private async readMethods(): Promise<VerificationMethods | undefined> {
    const { document, methods } = this.pageData();
    // Methods that came with the hand-over spare a second request.
    if (methods) return methods;
    const answer = await this.api.getMethods(document);
    // Undefined stands for no answer at all. An answer without `config` becomes an empty object
    // instead, which gives a page with the default title and no ways to choose from.
    return answer && (answer.config ?? {});
  }

  private async onPhotoIdVerificationPage(): Promise<void> {
    const { document } = this.pageData();
    this.track('Verification Method Selected', 'Photo ID');
    await this.navigator.forward(
      `${page}/${RouteNames.document_verification_preperation}`,
      preparationHandOver.of({ document }),
    );
  }

  private onSecurityQuestionPage(): Promise<void> {
    return this.press.run(async () => {
      const { document } = this.pageData();
      this.frame().hideAlert();
      this.track('Verification Method Selected', 'Safety Question');
      try {
        const answer = await this.reading.during(() => this.api.getQuestions(document));
        if (!answer || !this.isInView()) return;
        const { result } = answer.data ?? {};
        const questions = answer.config ?? {};
        // A filled `value` in the result counts as a refusal. So does a form in which nothing can
        // be asked, such as one whose only question is hidden, since the next page would have
        // nothing to show.
        if (result?.value || !askedQuestions(questions).length) {
          // Puts the back end's text in the shape of a failed request, so `failureText` can treat
          // it like a failure that was thrown.
          return this.showError({ error: { message: result?.formattedValue } });
        }
        await this.navigator.forward(
          `${page}/${RouteNames.document_verification_security_question}`,
          questionsHandOver.of({ document, questions }),
        );
        // Reached only once the navigation has settled; if it rejects, the `catch` below handles
        // it and this event isn't tracked.
        this.track('Safety Questions Menu Loaded');
      } catch (failure) {
        if (this.isInView()) this.showError(failure);
      }
    });
  }

  private track(event: string, method?: string): void {
    this.documentCheck.track(event, method ? { option_selected: method } : {});
  }

  private showError(failure: unknown): void {
    this.frame().show('error', this.translate.instant(failureText(failure)));
  }
}
