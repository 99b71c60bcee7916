import { expect, test } from 'vitest';
import type { BackendField } from '@core/records/backend';
import type { QuestionName } from '@core/records/verification';
import { askedQuestions, questionsForm } from './security-questions';

const options = [{ value: 'pre', label: 'Prepago' }];

test.each<[string, Partial<Record<QuestionName, BackendField | null>>, asked: string[], sent: string[]]>([
  [
    'all',
    { billingType: { options }, idType: {}, invoiceId: {} },
    ['billingType', 'idType', 'invoiceId'],
    ['billingType', 'idType', 'invoiceId'],
  ],
  [
    'none that is hidden',
    { idType: { show: false }, invoiceId: { show: true } },
    ['invoiceId'],
    ['idType', 'invoiceId'],
  ],
  [
    'none to pick from nothing',
    { billingType: { options: '' }, idType: null, invoiceId: {} },
    ['invoiceId'],
    ['billingType', 'invoiceId'],
  ],
])('asks %s, and can be sent once what is asked is answered', (_, forms, asked, sent) => {
  expect(askedQuestions({ forms }).map(({ name }) => name)).toEqual(asked);
  const form = questionsForm({ forms });
  expect(Object.keys(form.value)).toEqual(sent);
  for (const name of asked) {
    expect(form.valid).toBe(false);
    form.controls[name].setValue('1');
  }
  expect(form.valid).toBe(true);
});
