/*
 * Checks which questions are shown, which get a control, and that the form turns valid only with
 * the last visible answer.
 */
import { expect, test } from 'vitest';
import type { BackendField } from '@core/records/backend';
import type { QuestionName } from '@core/records/verification';
import { askedQuestions, questionsForm } from './security-questions';

const options = [{ value: 'pre', label: 'Prepago' }];

// `asked` holds the names shown and `sent` those with a control. A hidden `idType` is still sent,
// while null removes it from both.
test.each<[string, Partial<Record<QuestionName, BackendField | null>>, asked: string[], sent: string[]]>([
  [
    'all questions',
    { billingType: { options }, idType: {}, invoiceId: {} },
    ['billingType', 'idType', 'invoiceId'],
    ['billingType', 'idType', 'invoiceId'],
  ],
  [
    'no hidden question',
    { idType: { show: false }, invoiceId: { show: true } },
    ['invoiceId'],
    ['idType', 'invoiceId'],
  ],
  [
    'no selection without options',
    { billingType: { options: '' }, idType: null, invoiceId: {} },
    ['invoiceId'],
    ['billingType', 'invoiceId'],
  ],
])('asks %s, and is valid once the visible questions are answered', (_, forms, asked, sent) => {
  expect(askedQuestions({ forms }).map(({ name }) => name)).toEqual(asked);
  const form = questionsForm({ forms });
  expect(Object.keys(form.value)).toEqual(sent);
  for (const name of asked) {
    // Runs before each answer, so a form that turns valid too early fails here.
    expect(form.valid).toBe(false);
    form.controls[name].setValue('1');
  }
  expect(form.valid).toBe(true);
});
