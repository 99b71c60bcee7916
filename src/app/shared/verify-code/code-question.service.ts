import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { CodeTemplate } from '@core/records/orders';
import { ModalsService } from '@core/ui/modals.service';

/** What a code is asked for in the middle of another flow. Texts are translated, or keys. */
export interface CodeQuestion<T> {
  template: CodeTemplate;
  /** Does what the code confirms. While it refuses, another code may follow. */
  submit: (code: string) => Promise<T>;
  /** Has a new code sent. Nothing: there is nothing to tell of it. */
  resend: () => Promise<unknown>;
  /** What a refused code says, in place of the back end's own text. */
  refusal?: (failure: unknown) => string;
  resendRefusal?: (failure: unknown) => string;
  /** A refused code is typed anew. */
  emptiesRefused?: boolean;
}

/** Asks for a one-time code above the open page. */
@Injectable({ providedIn: 'root' })
export class CodeQuestionService {
  private readonly modals = inject(ModalsService);
  private readonly translate = inject(TranslateService);

  /** What came of the code that was accepted. Nothing: there was none. */
  async ask<T>(question: CodeQuestion<T>): Promise<{ answer: T } | undefined> {
    const { VerifyCodeComponent } = await import('./verify-code.component');
    const title = question.template.config?.title?.value || 'VERIFY_CODE.TEXTLABEL';
    let sent: Promise<T> | undefined;
    const submit = (code: string) => (sent = question.submit(code));
    await this.modals.ask({
      component: VerifyCodeComponent,
      cssClass: 'auto-height',
      componentProps: { question: { ...question, submit } },
      htmlAttributes: { 'aria-label': this.translate.instant(title) },
    });
    // The modal may be gone before the answer is there: what was sent counts all the same.
    return sent?.then(
      (answer) => ({ answer }),
      () => undefined,
    );
  }
}

/** The form of the identity back end's codes, which describes none. */
export function sixDigitCode(title: string, description: string): CodeTemplate {
  const validations = { required: true, minLength: 6, maxLength: 6 };
  return {
    config: {
      title: { show: true, value: title },
      description: { show: true, value: description },
      // The way to a new code stands back behind the one that confirms.
      actions: { cancel: { show: true } },
      forms: { code: { show: true, type: 'tel', label: 'VERIFY_CODE.TEXTLABEL', validations } },
    },
  };
}
