/*
 * Prepares a payment that needs no further choice by the customer. `storedMethod` looks for a
 * stored card or account of the kind that `world.oneClick` asks for. If there is one,
 * `oneClickOffer` opens an order for it and returns the order's id with the labels, forms and
 * buttons. Asking for the offer therefore changes `world.orders`, even if the customer never pays.
 */
import { randomUUID } from 'node:crypto';
import type { OneClickPaymentOffer } from '@core/records/orders';
import { button, shown } from '../back-ends/values';
import { maskedAccountNumber } from '../world/bank';
import type { Purchase } from '../world/purchase-types';
import type { World } from '../world/world';
import { storedCard } from './cards';
import { invoiceForm } from './invoice-data';
import { orderOfferId } from './payment-methods';

/**
 * Returns the part of the order details that lets the customer pay at one tap with a stored payment method. Undefined
 * if the switch `oneClick` is off or the customer has stored no such method.
 */
export function oneClickOffer(purchase: Purchase, world: World): OneClickPaymentOffer | undefined {
  const { kind, customer } = purchase;
  const paymentMethod = world.oneClick && storedMethod(purchase, world.oneClick);
  if (!paymentMethod) return undefined;
  // Reached only with a payment method, so no order is left behind when there is nothing to offer.
  // Each call opens another order, also for the same purchase.
  const purchaseorderId = randomUUID();
  const method = paymentMethod.creditCard ? 'creditCard' : 'Async_Bancolombia';
  world.orders.set(purchaseorderId, { id: purchaseorderId, purchase, method, state: 'open' });
  const label = (text: string) => ({ label: text, show: true });
  return {
    show: true,
    titles: {
      paymentMethodTitle: label('Paga con un toque'),
      bannerTitle: label('Rápido'),
      billingDataTitle: { label: 'Datos de facturación', show: kind !== 'invoices' },
    },
    paymentMethod,
    params: { purchaseorderId },
    forms: kind === 'invoices' ? [] : [{ billingDataForm: invoiceForm(purchase.line.country, customer) }],
    actions: { submit: button('Pagar'), changeBillingData: button('Editar datos') },
  };
}

function storedMethod(
  { kind, line, customer, offer }: Purchase,
  wanted: NonNullable<World['oneClick']>,
): OneClickPaymentOffer['paymentMethod'] {
  if (wanted !== 'account') {
    // "card with code" picks the first card that needs a code; any other wanted value except
    // "account" picks the first that doesn't.
    const card = customer.cards.find(({ needsCode }) => needsCode === (wanted === 'card with code'));
    return card && { creditCard: storedCard(card) };
  }
  const account = customer.paymentAccounts.find(({ method }) => method === 'Async_Bancolombia');
  // The account is offered only for packages. Top-ups and bills get undefined, even if the
  // customer has one.
  return kind !== 'packets' || !account
    ? undefined
    : {
        Async_Bancolombia: {
          maskedAccountId: { ...shown(maskedAccountNumber(account)), value: account.number },
          cardBrand: shown('Bancolombia'),
          tokenId: shown(account.id),
          offerId: offer && orderOfferId(line.country, offer.id),
        },
      };
}
