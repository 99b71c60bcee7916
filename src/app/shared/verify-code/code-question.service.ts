import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { BackendAction } from '@core/records/backend';
import type { CodeField, CodeTemplate } from '@core/records/orders';
import { ModalsService } from '@core/ui/modals.service';
import type { FieldRule } from '@shared/forms/configured-field';
import type { TypedForm } from '@shared/forms/typed-as.directive';

interface AskedCode {
  template: CodeTemplate;
  /** In place of the usual words. */
  buttons?: Partial<Record<'confirm' | 'cancel' | 'resend', string | null>>;
  resendRefusal?: (failure: unknown) => string;
}

/** What a code is asked for in the middle of another flow. Texts are translated, or keys. */
export interface CodeQuestion<T> extends AskedCode {
  /** Does what the code confirms. While it refuses, another code may follow. `otp`: what the second field holds. */
  submit: (code: string, otp?: string) => Promise<T>;
  /** Has a new code sent. Nothing: there is nothing to tell of it. */
  resend?: () => Promise<unknown>;
  /** What a refused code says, in place of the back end's own text. */
  refusal?: (failure: unknown) => string;
  /** A refused code is typed anew. */
  emptiesRefused?: boolean;
}

/** What is typed goes back to the page, which sends it. */
export interface TextQuestion<Renewed> extends AskedCode {
  /** Sends it while the question is open: what is refused is told there, and typed anew. */
  send?: (text: string) => Promise<void>;
  /** The form of what is typed, where that is no code. */
  typedAs?: TypedForm;
  counts?: FieldRule['counts'];
  /** Text that the field holds when it opens. Ignored if the field offers a list without it. */
  initial?: string;
  /** A new code comes with a new order, for which the page asks again. Nothing when the request was dropped. */
  renew?: () => Promise<Renewed | undefined>;
}

type TextAnswer<Renewed> = { text: string; renewed?: undefined } | { text?: undefined; renewed: Renewed };

/** What the modal draws. */
export type ShownQuestion = CodeQuestion<unknown> &
  Pick<TextQuestion<unknown>, 'renew' | 'typedAs' | 'counts' | 'initial'>;

/** Asks for a one-time code, a PIN or an account above the open page. */
@Injectable({ providedIn: 'root' })
export class CodeQuestionService {
  private readonly modals = inject(ModalsService);
  private readonly translate = inject(TranslateService);

  /** What came of the code that was accepted. Nothing: there was none. `page`: the one that the question belongs to. */
  async ask<T>(question: CodeQuestion<T>, page?: AbortSignal): Promise<{ answer: T } | undefined> {
    let sent: Promise<T> | undefined;
    await this.show({ ...question, submit: (...typed) => (sent = question.submit(...typed)) }, page);
    // The modal may be gone before the answer is there: what was sent counts all the same.
    return sent?.then(
      (answer) => ({ answer }),
      () => undefined,
    );
  }

  /** What was typed, or the new order of who asked for a new code. Nothing when the user gave up. */
  async askText<Renewed = never>({
    renew,
    send,
    ...question
  }: TextQuestion<Renewed>): Promise<TextAnswer<Renewed> | undefined> {
    let given: TextAnswer<Renewed> | undefined;
    let sending: Promise<void> | undefined;
    await this.show({
      ...question,
      submit: (text) => (sending = Promise.resolve(send?.(text)).then(() => void (given = { text }))),
      renew:
        renew &&
        (async () => {
          const renewed = await renew();
          given = renewed && { renewed };
        }),
    });
    // The page that follows may close the question before all is done.
    await sending?.catch(() => undefined);
    return given;
  }

  private async show(question: ShownQuestion, page?: AbortSignal): Promise<void> {
    const title = question.template.config?.title?.value || 'VERIFY_CODE.TEXTLABEL';
    const asked = {
      component: import('./verify-code.component').then(({ VerifyCodeComponent }) => VerifyCodeComponent),
      cssClass: 'auto-height',
      componentProps: { question },
      htmlAttributes: { 'aria-label': this.translate.instant(title) },
    };
    await this.modals.ask(asked, page);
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

interface CodeForms {
  otpForm?: CodeField | null;
}

/** A code that a bank or wallet has sent, as the order or subscription describes its field. */
export function sentCode(
  config: { forms?: unknown; actions?: Record<string, BackendAction | null | undefined> | null } | null | undefined,
): CodeTemplate {
  const { otpForm }: CodeForms = Object.assign({}, ...[config?.forms ?? []].flat());
  return { config: { title: otpForm?.title, forms: { code: otpForm }, actions: config?.actions } };
}
