import { listOf } from '../format/values';
import { type CountryCode, countryRules } from '../names/countries';
import type { ListOf } from '../records/backend';
import type { NewCardForm, StoredCard } from '../records/cards';
import type { AsyncOrderAnswer, OrderDetails, OrderForms, PurchaseOrder, PurchaseOrderConfig } from '../records/orders';

/** An order that waits to be paid: one form for what each back end answers in its own. */
export interface OpenOrder extends Readonly<OrderForms> {
  readonly id: string;
  /** The customer's stored cards. */
  readonly cards: readonly StoredCard[];
  /** Words of the brands that a new card may have. */
  readonly allowedCards: readonly string[];
  /** What is paid, as the check of the data lists it. */
  readonly data: NonNullable<PurchaseOrder['data']>;
  /** Buttons, terms and texts of the steps that follow. */
  readonly config: PurchaseOrderConfig;
}

/** `details`: what the choice of the method showed of a package or top-up. */
export function openOrderOf(answer: PurchaseOrder, country: CountryCode, details?: OrderDetails): OpenOrder {
  const data = answer.data || {};
  const config = answer.config || {};
  const forms = formsOf(config);
  const allowedCards = forms.newCardForm?.numberCard?.validations?.allowedCreditCards;
  const cards = [config.tokenizedCards, config.cards?.tokenizedCards].map(listOf).find((some) => some.length) ?? [];
  return {
    id: orderIdOf(answer),
    // Without its id none can pay.
    cards: cards.filter(({ tokenizedCardId }) => tokenizedCardId?.value),
    allowedCards:
      typeof allowedCards === 'object' && allowedCards ? listOf(allowedCards) : countryRules[country].cards.brands,
    ...forms,
    data: details ? { ...data, ...knownFrom(details, data) } : data,
    config,
  };
}

/** Where each back end has its own place for it. */
export function orderIdOf({ data, config }: PurchaseOrder | AsyncOrderAnswer): string {
  const { purchaseOrderId, purchaseorderId }: NonNullable<PurchaseOrder['data']> = data ?? {};
  return String(purchaseOrderId?.value || purchaseorderId?.value || config?.params?.purchaseorderId || '');
}

/** Of a purchase, the order may leave these to the details. What it costs must stand next to the button that pays. */
function knownFrom(details: OrderDetails, data: OpenOrder['data']): OpenOrder['data'] {
  const { detail, amount } = details.data ?? {};
  return { detail: data['description'] ?? detail, amount: data['amount'] || amount };
}

/** The forms stand in one record or in a list of records; a new card's fields also stand there directly. */
function formsOf({ forms }: PurchaseOrderConfig): OrderForms {
  const all: OrderForms & NewCardForm = Object.assign(
    {},
    ...listOf<OrderForms>(forms as ListOf<OrderForms>).reverse(),
    forms,
  );
  const { newBancardForm, billingDataForm, norvoMoneyForm, infoMessage } = all;
  const newCardForm = all.newCardForm ?? (all.numberCard && all);
  return { newCardForm, newBancardForm, billingDataForm, norvoMoneyForm, infoMessage };
}
