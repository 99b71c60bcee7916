import { listOf } from '../format/values';
import { type CountryCode, countryRules } from '../names/countries';
import type { ListOf } from '../records/backend';
import type { NewCardForm, StoredCard } from '../records/cards';
import type { AsyncOrderAnswer, OrderDetails, OrderForms, PurchaseOrder, PurchaseOrderConfig } from '../records/orders';

/** Order that can be paid, in the same form for all back ends. */
export interface OpenOrder extends Readonly<OrderForms> {
  readonly id: string;
  readonly cards: readonly StoredCard[];
  /** Names of the brands that a new card may have. */
  readonly allowedCards: readonly string[];
  /** Fields that describe the purchase, as the check lists them. */
  readonly data: NonNullable<PurchaseOrder['data']>;
  /** Buttons, terms and texts of the payment's next steps. */
  readonly config: PurchaseOrderConfig;
}

/**
 * Converts a back end's answer to an order. `details` belong to a package or top-up, and were loaded by the step for
 * choosing a payment method.
 */
export function openOrderOf(answer: PurchaseOrder, country: CountryCode, details?: OrderDetails): OpenOrder {
  const data = answer.data || {};
  const config = answer.config || {};
  const forms = formsOf(config);
  const allowedCards = forms.newCardForm?.numberCard?.validations?.allowedCreditCards;
  const cards = [config.tokenizedCards, config.cards?.tokenizedCards].map(listOf).find((some) => some.length) ?? [];
  return {
    id: orderIdOf(answer),
    // Leave out stored cards without an id, because they can't pay.
    cards: cards.filter(({ tokenizedCardId }) => tokenizedCardId?.value),
    allowedCards:
      typeof allowedCards === 'object' && allowedCards ? listOf(allowedCards) : countryRules[country].cards.brands,
    ...forms,
    data: details ? { ...data, ...describePurchase(details, data) } : data,
    config,
  };
}

/** Returns the id of an order. Each back end puts it in a different field. */
export function orderIdOf({ data, config }: PurchaseOrder | AsyncOrderAnswer): string {
  const { purchaseOrderId, purchaseorderId }: NonNullable<PurchaseOrder['data']> = data ?? {};
  return String(purchaseOrderId?.value || purchaseorderId?.value || config?.params?.purchaseorderId || '');
}

/**
 * Returns the description and the price of a purchase, because the price must be shown next to the button that pays. If
 * the order lacks them, they come from the details of the purchase.
 */
function describePurchase(details: OrderDetails, data: OpenOrder['data']): OpenOrder['data'] {
  const { detail, amount } = details.data ?? {};
  return { detail: data['description'] ?? detail, amount: data['amount'] || amount };
}

/**
 * Returns the forms of an order, which come as one record or as a list of records. The record can also contain the
 * fields of a new card directly, without a form around them.
 */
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
