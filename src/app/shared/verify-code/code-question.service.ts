import { Injectable, inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { BackendAction } from '@core/records/backend';
import type { CodeField, CodeTemplate } from '@core/records/orders';
import { ModalsService } from '@core/ui/modals.service';
import type { FieldRule } from '@shared/forms/configured-field';
import type { TextFormat } from '@shared/forms/typed-as.directive';

interface AskedCode {
  template: CodeTemplate;
  /** Labels of the question's buttons, if they differ from the default ones. */
  buttons?: Partial<Record<'confirm' | 'cancel' | 'resend', string | null>>;
  resendRefusal?: (failure: unknown) => string;
}

/**
 * Describes a question for a one-time code in the middle of another flow. Its texts are plain text or translation keys.
 */
export interface CodeQuestion<T> extends AskedCode {
  /**
   * Sends what the user has typed to the back end. If the question asks for a PIN and a one-time code, `code` is the
   * PIN and `otp` is the one-time code. After a refusal, the user can try again.
   */
  submit: (code: string, otp?: string) => Promise<T>;
  /**
   * Requests a new code for the user. If it resolves with `undefined`, the question shows no message about the new
   * code.
   */
  resend?: () => Promise<unknown>;
  /**
   * Returns the message that the question shows after the back end has refused a code. By default, it is the back end's
   * own text.
   */
  refusal?: (failure: unknown) => string;
  /** Whether the field is emptied after the back end has refused the code. */
  emptiesRefused?: boolean;
}

/** Describes a question for a text, such as a code or a phone number. The page that asks receives the typed text. */
export interface TextQuestion<Renewed> extends AskedCode {
  /**
   * Sends the typed text while the question is still open. If the back end refuses it, the question shows the reason,
   * and the user can try again.
   */
  send?: (text: string) => Promise<void>;
  /** Formats the text while the user types. Needed only if the text isn't a code, but for example a phone number. */
  typedAs?: TextFormat;
  countedText?: FieldRule['countedText'];
  /**
   * Text that is filled in when the question opens, such as the phone number of a wallet account. If the question shows
   * a list of such numbers, a text that isn't in the list is ignored.
   */
  initial?: string;
  /**
   * Creates a new order, for which the customer receives a new code. The page then asks for that code. Resolves with
   * `undefined` if the request was cancelled.
   */
  orderAgain?: () => Promise<Renewed | undefined>;
}

type TextAnswer<Renewed> = { text: string; renewed?: undefined } | { text?: undefined; renewed: Renewed };

/** Question for a code or another text, with the fields that the modal (`VerifyCodeComponent`) needs to ask it. */
export type ShownQuestion = CodeQuestion<unknown> &
  Pick<TextQuestion<unknown>, 'orderAgain' | 'typedAs' | 'countedText' | 'initial'>;

/**
 * Opens a modal above the current page that asks for a one-time code, a PIN or the phone number of a wallet account.
 */
@Injectable({ providedIn: 'root' })
export class CodeQuestionService {
  private readonly modals = inject(ModalsService);
  private readonly translate = inject(TranslateService);

  /**
   * Asks for a one-time code. Resolves with the back end's answer to the accepted code, or with `undefined` if none was
   * accepted. The question closes when `page` is aborted, which happens when the user leaves that page. By default
   * `page` is the open page.
   */
  async ask<T>(question: CodeQuestion<T>, page?: AbortSignal): Promise<{ answer: T } | undefined> {
    let sent: Promise<T> | undefined;
    await this.show({ ...question, submit: (...typed) => (sent = question.submit(...typed)) }, page);
    // If the modal closes while the typed code is being sent to the back end, wait for the answer: the back end may
    // still accept the code.
    return sent?.then(
      (answer) => ({ answer }),
      () => undefined,
    );
  }

  /**
   * Asks the user for a text, such as a code or a phone number. Resolves with this text, with a new order if the user
   * requested another code, or with `undefined` if they gave up.
   */
  async askText<Renewed = never>({
    orderAgain,
    send,
    ...question
  }: TextQuestion<Renewed>): Promise<TextAnswer<Renewed> | undefined> {
    let answer: TextAnswer<Renewed> | undefined;
    let sending: Promise<void> | undefined;
    await this.show({
      ...question,
      submit: (text) => (sending = Promise.resolve(send?.(text)).then(() => void (answer = { text }))),
      orderAgain:
        orderAgain &&
        (async () => {
          const renewed = await orderAgain();
          answer = renewed && { renewed };
        }),
    });
    // If the modal closes while the typed text is being sent to the back end, wait for the answer: the back end may
    // still accept the text.
    await sending?.catch(() => undefined);
    return answer;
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

/**
 * Returns the texts and the field of the dialog that asks for a six-digit code. Used for codes of the identity back
 * end, because it doesn't send a description of the dialog.
 */
export function sixDigitCode(title: string, description: string): CodeTemplate {
  const validations = { required: true, minLength: 6, maxLength: 6 };
  return {
    config: {
      title: { show: true, value: title },
      description: { show: true, value: description },
      // `cancel` adds no button here. It only makes the dialog outline the button for requesting a new code, so that
      // the button "confirm" stands out.
      actions: { cancel: { show: true } },
      forms: { code: { show: true, type: 'tel', label: 'VERIFY_CODE.TEXTLABEL', validations } },
    },
  };
}

interface CodeForms {
  otpForm?: CodeField | null;
}

/**
 * Returns a template with the field for a one-time code that a bank or wallet has sent. `config` comes from the back
 * end's answer.
 */
export function sentCode(
  config: { forms?: unknown; actions?: Record<string, BackendAction | null | undefined> | null } | null | undefined,
): CodeTemplate {
  const { otpForm }: CodeForms = Object.assign({}, ...[config?.forms ?? []].flat());
  return { config: { title: otpForm?.title, forms: { code: otpForm }, actions: config?.actions } };
}
