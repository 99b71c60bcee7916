/*
 * Shows the security questions that the method page handed over and sends the answers to the back
 * end. The questions, the form and its validity all derive from the hand-over, so another one
 * replaces them together. A submission ends in one of three ways: a verified document opens the
 * profile with a success message, a document that isn't verified leads to an alert above the form,
 * and a missing answer ends it silently.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { map, startWith, switchMap } from 'rxjs';
import type { Properties } from '@core/analytics/track-records';
import { DocumentCheckService } from '@shared/remote-component/document-check.service';
import { refusalSegment } from '@core/analytics/failure-fields';
import { failureText } from '@core/api/failure-text';
import { hadNoEffect } from '@core/api/verdict';
import { getLabel } from '@core/format/values';
import { LoadingService } from '@core/ui/loading.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { pageAlerts } from '@shared/alert/page-alerts';
import { FormFieldComponent } from '@shared/forms/form-field.component';
import { OnePress } from '@shared/forms/one-press';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { DocumentVerificationApiService } from '../../document-verification-api.service';
import { questionsHandOver } from '../hand-overs';
import { VerificationEndService } from '../verification-end.service';
import { askedQuestions, questionsForm } from './security-questions';

/** Verifies an identity document with questions about services that only its owner can answer. */
@Component({
  selector: 'kelda-document-verification-security-question',
  imports: [FormFieldComponent, IonButton, PageFrameComponent, TranslatePipe],
  templateUrl: './document-verification-security-question.component.html',
  styleUrl: './document-verification-security-question.component.scss',
})
export class DocumentVerificationSecurityQuestionComponent {
  private readonly api = inject(DocumentVerificationApiService);
  private readonly verificationEnd = inject(VerificationEndService);
  private readonly loading = inject(LoadingService);
  private readonly documentCheck = inject(DocumentCheckService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);
  private readonly pageData = pageData(questionsHandOver);
  private readonly isInView = trackInView();
  protected readonly press = new OnePress();

  protected readonly securityQuestions = computed(() => this.pageData().questions);
  protected readonly title = computed(() =>
    getLabel(this.securityQuestions().title, 'PROFILE.VERIFY_SECURITY_QUESTION_HEADER'),
  );
  protected readonly description = computed(() => getLabel(this.securityQuestions().forms?.description));
  protected readonly questions = computed(() => askedQuestions(this.securityQuestions()));
  /**
   * Being computed, it returns the same form on each read until the handed questions change. Then
   * a new form with empty controls takes its place, and what was typed into the old one is
   * dropped.
   */
  protected readonly securityQuestionForm = computed(() => questionsForm(this.securityQuestions()));
  /**
   * A form's validity isn't a signal, so its events are turned into one. `startWith` reads the
   * validity of a new form before its first event, and `switchMap` lets go of the former form. The
   * value is undefined until the first form has come through, which counts as not valid.
   */
  protected readonly isValid = toSignal(
    toObservable(this.securityQuestionForm).pipe(
      switchMap((form) =>
        form.events.pipe(
          startWith(undefined),
          map(() => form.valid),
        ),
      ),
    ),
  );

  constructor() {
    pageAlerts(this.frame);
  }

  protected submitSecurityQuestions(): Promise<void> {
    return this.press.run(async () => {
      const { document } = this.pageData();
      const form = this.securityQuestionForm();
      // With a visible question still unanswered, nothing is sent or tracked.
      if (form.invalid) return;
      this.frame().hideAlert();
      this.track('Safety Question Submitted');
      // The loading state spans the request and the check of the document that may follow it.
      const outcome = await this.loading.during('document-verification-security-1', async () => {
        try {
          // Includes the questions that aren't shown. With a hidden `idType` and the answer "123"
          // to `invoiceId`, it sends `{ idType: '', invoiceId: '123' }`.
          const answer = await this.api.sendAnswers(document, form.getRawValue());
          if (!answer) return undefined;
          const { value, formattedValue } = answer.data?.result ?? {};
          // If the back end's answer doesn't say whether the document was verified, load the present state of the
          // document.
          const isVerified = typeof value === 'boolean' ? value : await this.verificationEnd.isVerified(document);
          // Covers a negative verdict in a regular answer. Thrown failures are tracked in the
          // `catch`, with the fields of the refusal.
          if (!isVerified) this.track('Document Verification Failed');
          return { isVerified, text: formattedValue };
        } catch (failure) {
          // If the back end's answer was lost, the document may be verified all the same, so load its present state.
          if (!hadNoEffect(failure) && (await this.verificationEnd.isVerified(document))) return { isVerified: true };
          this.track('Document Verification Failed', refusalSegment(failure));
          return { isVerified: false, text: failureText(failure) };
        }
      });
      if (!outcome) return;
      // Only the error depends on the page being in view, because its alert sits in this page's
      // frame, whereas the success message goes to the profile.
      if (outcome.isVerified) {
        this.track('Document Verification Succeeded');
        await this.verificationEnd.openProfile('success', outcome.text || 'PROFILE.VERIFY_SUCCESS_MESSAGE');
      } else if (this.isInView()) {
        // `||` instead of `??` makes an empty text fall back to the general message too.
        this.frame().show('error', this.translate.instant(outcome.text || 'PROFILE.VERIFY_SDK_GENERIC_ERROR'));
      }
    });
  }

  private track(event: string, fields: Properties = {}): void {
    this.documentCheck.track(event, fields);
  }
}
