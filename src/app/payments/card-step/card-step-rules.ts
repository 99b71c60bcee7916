import { asItCame } from '@core/api/one-kind';
import { getExpiryYear } from '@core/format/cards';
import type { ChosenNewCard, ChosenStoredCard } from '@core/payment-flow/hand-overs';
import type { BackendAction } from '@core/records/backend';
import type { StoredCard } from '@core/records/cards';
import { isExpired } from '../new-card/card-expiry';
import type { TypedCard } from '../new-card/new-card-form';
import { type Actions, labelOf } from '../order/shown-actions';

/** Nothing is chosen while a card is registered elsewhere. */
export type CardChoice = StoredCard | 'addNewCard' | undefined;

/** `before`: what stands before the date of a card that still holds. */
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

/** As the customer knows it. */
export const cardNumberOf = ({ maskedCreditCardNumber }: Pick<StoredCard, 'maskedCreditCardNumber'>): string =>
  maskedCreditCardNumber?.formattedValue || maskedCreditCardNumber?.value || '';

export const needsCode = (card: StoredCard): boolean => card.extraValidationRequired?.value === true;

/** As the check of the data shows it and the payment sends it. */
export function chosenStoredCard(card: StoredCard, code: string): ChosenStoredCard {
  return {
    idcard: asItCame(card.tokenizedCardId)?.value ?? '',
    numberCard: cardNumberOf(card),
    expirationMonth: String(card.expirationMonth?.value ?? ''),
    expirationYear: String(card.expirationYear?.value ?? ''),
    cardType: card.cardBrand?.value ?? undefined,
    cvv: needsCode(card) ? code : undefined,
  };
}

/** `keeps`: what is paid needs the card again, so that it is stored in any case. `email`: in place of the typed one. */
export function chosenNewCard(typed: TypedCard, keeps: boolean, email = typed.email): ChosenNewCard {
  const { enrollMe: _, ...card } = typed;
  return { ...card, email, createPaymentToken: keeps || typed.createPaymentToken };
}

/** What the button says that leads on with a stored card; nothing when the back end shows none. */
export function continueLabel(actions: Actions): string | undefined {
  return labelOf(actions, ['confirm', 'submit', 'accept', 'initSubmit'])?.toUpperCase();
}

/** The same below the form of a new card. */
export function newCardLabel(actions: Actions, isEnrollment: boolean): string | undefined {
  const names = ['summarySubmit', 'submit', 'accept', 'initSubmit'];
  return labelOf(actions, ['confirm', ...(isEnrollment ? ['initSubmit'] : []), ...names])?.toUpperCase();
}

/** The button that gives the payment up. */
export function cancelAction(actions: Actions): BackendAction | null | undefined {
  return ['cancel', 'initCancel', 'summaryCancel'].map((name) => actions[name]).find((action) => action?.show);
}
