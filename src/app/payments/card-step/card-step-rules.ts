import { originalRecord } from '@core/api/field-types';
import { getExpiryYear } from '@core/format/cards';
import type { ChosenNewCard, ChosenStoredCard } from '@core/payment-flow/hand-overs';
import type { BackendAction } from '@core/records/backend';
import type { StoredCard } from '@core/records/cards';
import { isExpired } from '../new-card/card-expiry';
import type { TypedCard } from '../new-card/new-card-form';
import { type Actions, labelOf } from '../order/shown-actions';

/**
 * Choice of the user in the list of cards. Undefined while a new card is being registered in the processor's window.
 */
export type CardChoice = StoredCard | 'addNewCard' | undefined;

/**
 * Returns the text for the expiry date of a card. `before` is the text in front of the date. An expired card gets a
 * fixed text without a date.
 */
export function expiryText(
  { expirationMonth, expirationYear }: Pick<StoredCard, 'expirationMonth' | 'expirationYear'>,
  before = 'Expira ',
): { isOver: boolean; text: string } {
  const month = expirationMonth?.formattedValue ?? '';
  const year = expirationYear?.formattedValue ?? '';
  if (!month || !year) return { isOver: false, text: '' };
  const isOver = isExpired(Number(month), Number(getExpiryYear(year)));
  return { isOver, text: isOver ? 'Tarjeta vencida' : `${before}${month}/${year}` };
}

/** Returns the masked number of a card, as customers see it. */
export const cardNumberOf = ({ maskedCreditCardNumber }: Pick<StoredCard, 'maskedCreditCardNumber'>): string =>
  maskedCreditCardNumber?.formattedValue || maskedCreditCardNumber?.value || '';

export const needsCode = (card: StoredCard): boolean => card.extraValidationRequired?.value === true;

/** Converts a stored card to the record that the check shows and the payment sends. */
export function chosenStoredCard(card: StoredCard, code: string): ChosenStoredCard {
  return {
    idcard: originalRecord(card.tokenizedCardId)?.value ?? '',
    numberCard: cardNumberOf(card),
    expirationMonth: String(card.expirationMonth?.value ?? ''),
    expirationYear: String(card.expirationYear?.value ?? ''),
    cardType: card.cardBrand?.value ?? undefined,
    cvv: needsCode(card) ? code : undefined,
  };
}

/**
 * Converts a new card to the record that the check shows and the payment sends. With `keeps`, the card is stored even
 * if the user didn't ask for it. `email` replaces the typed e-mail address.
 */
export function chosenNewCard(typed: TypedCard, keeps: boolean, email = typed.email): ChosenNewCard {
  const { enrollMe: _, ...card } = typed;
  return { ...card, email, createPaymentToken: keeps || typed.createPaymentToken };
}

/** Returns the label of the button that continues with a stored card. Undefined if the back end hides the button. */
export function continueLabel(actions: Actions): string | undefined {
  return labelOf(actions, ['confirm', 'submit', 'accept', 'initSubmit'])?.toUpperCase();
}

/** Returns the label of the button below the form for a new card. Undefined if the back end hides the button. */
export function newCardLabel(actions: Actions, isEnrollment: boolean): string | undefined {
  const names = ['summarySubmit', 'submit', 'accept', 'initSubmit'];
  return labelOf(actions, ['confirm', ...(isEnrollment ? ['initSubmit'] : []), ...names])?.toUpperCase();
}

/** Returns the first visible action that cancels the payment. */
export function cancelAction(actions: Actions): BackendAction | null | undefined {
  return ['cancel', 'initCancel', 'summaryCancel'].map((name) => actions[name]).find((action) => action?.show);
}
