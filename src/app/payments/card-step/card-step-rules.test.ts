/*
 * Tests the pure functions that turn cards and back-end actions into texts, records and button
 * labels. The clock is fixed for every test, because the text for the expiry date depends on the
 * current month.
 */
import type { StoredCard } from '@core/records/cards';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { TypedCard } from '../new-card/new-card-form';
import { chosenNewCard, chosenStoredCard, continueLabel, expiryText, newCardLabel } from './card-step-rules';

const shown = <V extends string | number>(value: V) => ({ value, formattedValue: String(value) });
const card = (month: string, year: string): StoredCard => ({
  tokenizedCardId: { value: 'tok' },
  maskedCreditCardNumber: { value: '411111******1111', formattedValue: '**** 1111' },
  expirationMonth: shown(month),
  expirationYear: shown(year),
  cardBrand: { value: 'VISA' },
});

// Months count from zero, so this is 31 December 2026 at 23:00 local time, the last hour in which
// a card for 12/2026 is still valid.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 11, 31, 23) }));
afterEach(() => vi.useRealTimers());

// The year may have two or four digits: 26 and 2026 give the same verdict, but the text repeats
// the year as it was given.
test.each([
  ['12', '2026', 'Expira 12/2026'],
  ['12', '26', 'Expira 12/26'],
  ['11', '2026', 'Tarjeta vencida'],
])('on 31 December 2026, a card that expires %s/%s has the text "%s"', (month, year, text) => {
  expect(expiryText(card(month, year)).text).toBe(text);
});

test('sends a security code only for a card that requires it', () => {
  const stored = card('12', '2030');
  const wantsCode = { ...stored, extraValidationRequired: { value: true } };
  // The code 123 is passed in here too, and must be dropped because the card doesn't ask for it.
  expect(chosenStoredCard(stored, '123').cvv).toBeUndefined();
  expect(chosenStoredCard(wantsCode, '123')).toEqual({
    idcard: 'tok',
    numberCard: '**** 1111',
    expirationMonth: '12',
    expirationYear: '2030',
    cardType: 'VISA',
    cvv: '123',
  });
});

test('stores a new card if the user or the payment requires it', () => {
  const typed: TypedCard = {
    numberCard: '4111111111111111',
    expirationMonth: '12',
    expirationYear: '2030',
    email: 'typed@kelda.test',
    createPaymentToken: false,
    enrollMe: true,
  };
  // The record for the payment has no `enrollMe`, so the expected value is the typed card without
  // it.
  const { enrollMe: _, ...rest } = typed;
  expect(chosenNewCard(typed, false)).toEqual(rest);
  expect(chosenNewCard(typed, true, 'own@kelda.test')).toMatchObject({
    createPaymentToken: true,
    email: 'own@kelda.test',
  });
  expect(chosenNewCard({ ...typed, createPaymentToken: true }, false).createPaymentToken).toBe(true);
});

test('labels the button by the first action with a label, and hides it if the back end hides all actions', () => {
  const submit = { label: 'Pagar', show: false };
  const initSubmit = { show: true, label: 'Afiliar' };
  expect(continueLabel({ submit })).toBeUndefined();
  // `submit` comes before `initSubmit` in the search, so its label wins although only `initSubmit`
  // is visible. For an enrolment, `initSubmit` is searched before `submit`, which gives AFILIAR
  // below.
  expect(continueLabel({ submit, initSubmit })).toBe('PAGAR');
  expect(continueLabel({})).toBe('CONTINUAR');
  expect(newCardLabel({ submit, initSubmit }, true)).toBe('AFILIAR');
});
