import { FormControl, FormRecord, Validators } from '@angular/forms';
import { noWhitespaceValidator } from '@core/format/validators';
import { listOf } from '@core/format/values';
import type { BackendField, ListOf } from '@core/records/backend';
import { type QuestionName, type SecurityQuestions, questionNames } from '@core/records/verification';

export interface Question {
  name: QuestionName;
  field: BackendField;
}

/** Returns the questions to show. A selection without options can't be answered, so it is left out. */
export function askedQuestions({ forms }: SecurityQuestions): Question[] {
  return questionNames.flatMap((name): Question[] => {
    const field = forms?.[name];
    if (!field || field.show === false) return [];
    if (name !== 'billingType') return [{ name, field }];
    const hasOptions = listOf(field.options as ListOf<unknown>).length > 0;
    return hasOptions ? [{ name, field: { ...field, placeholder: field.placeholder || 'Elige una opción' } }] : [];
  });
}

/**
 * Creates a control for every question, including those that aren't shown, because the back end expects an answer to
 * each, even if it is empty.
 */
export function questionsForm(questions: SecurityQuestions): FormRecord<FormControl<string>> {
  const asked = askedQuestions(questions).map(({ name }) => name);
  const controls = questionNames
    .filter((name) => questions.forms?.[name])
    .map((name) => {
      const validators = asked.includes(name) ? [Validators.required, noWhitespaceValidator] : [];
      return [name, new FormControl('', { nonNullable: true, validators })];
    });
  return new FormRecord(Object.fromEntries(controls));
}
