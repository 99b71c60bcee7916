import type { OrderStatus, PurchaseOrder } from '@core/records/orders';
import { countryRules } from '../../src/app/core/names/countries';
import { button, dateText, shown, validityOf } from '../back-ends/values';
import { moneyText } from '../countries';
import { brandOf, maskedCardNumber } from '../world/bank';
import { inDays } from '../world/lines';
import type { Order, Purchase } from '../world/purchase-types';
import type { SignIn } from '../world/tokens';
import type { World } from '../world/world';
import { startCardProcess } from './card-processor';
import { newCardForm, storedCard } from './cards';
import { invoiceForm } from './invoice-data';
import { billRows, productRows } from './order-details';
import { productOf } from './purchases';
import { severalBillsRows } from './several-bills';

/**
 * Returns the answer that describes an order and how cards can pay it. Stored cards are only listed in full sessions.
 */
export function orderAnswer(order: Order, world: World, { secure }: SignIn): PurchaseOrder {
  const { id, purchase, method } = order;
  const { country } = world;
  const { kind, customer, line } = purchase;
  const isBill = kind === 'invoices';
  const asksToEnroll = isBill && !purchase.bills && line.account.businessUnit === 'home' && !line.automaticPaymentCard;
  const card =
    method === 'bancard' || method === 'bancardAsync'
      ? { newBancardForm: startCardProcess(world, customer, method === 'bancardAsync' ? order : undefined) }
      : { newCardForm: newCardForm(country, asksToEnroll) };
  const invoice = isBill ? undefined : invoiceForm(country, customer);
  const tokenizedCards = secure ? customer.cards.map(storedCard) : [];
  // Older back ends send the stored cards within `cards`. They send the forms, such as the one for a new card, as one
  // record instead of a list.
  const isUnified = countryRules[country].unified;
  // Rename the field with the line's number, because real back ends call it `accountNumber` in orders, but `msisdn` in
  // the details of a purchase.
  const { msisdn, ...rows } = productRows(purchase);
  return {
    data: isBill
      ? billRows(purchase)
      : {
          ...rows,
          ...(kind === 'autopackets' && { description: rows.detail }),
          ...renewalOf(purchase),
          accountNumber: msisdn,
        },
    config: {
      params: { purchaseorderId: id },
      ...(isUnified ? { tokenizedCards } : { cards: { tokenizedCards } }),
      forms: isUnified
        ? [card, ...(invoice ? [{ billingDataForm: invoice }] : [])]
        : { ...card, billingDataForm: invoice },
      actions: { submit: button('Continuar'), purchase: button('Pagar'), cancel: button('Cancelar') },
      termsAndConditions: { show: true, prefix: 'Al continuar aceptas los', label: 'Términos y Condiciones' },
      ...(asksToEnroll && {
        popupEnrollment: {
          show: true,
          title: 'Paga tus facturas automáticamente',
          description: 'Cada mes cobraremos tu factura a esta tarjeta.',
          actions: { enableEnrollment: button('Activar'), cancel: button('Ahora no') },
        },
      }),
    },
  };
}

/** Returns the rows that say when and how often a package is renewed. */
export const renewalRows = (days: number, next: Date) => ({
  nextPayment: shown(dateText(next), 'Próximo pago:'),
  frequency: shown(`Cada ${days} días`, 'Frecuencia:'),
});

const renewalOf = ({ kind, offer }: Purchase) =>
  kind === 'autopackets' && offer ? renewalRows(offer.days, inDays(offer.days)) : {};

const states = {
  open: 'PAYMENT_PENDING',
  pending: 'PAYMENT_PENDING',
  late: 'PAYMENT_PENDING',
  paid: 'FULFILLMENT_COMPLETE',
  refused: 'PAYMENT_NON_COMPLETE',
} as const;

/** Returns the answer to a status request: the order's state and what was paid. */
export function statusAnswer({ id, purchase, state, card, reason }: Order): OrderStatus {
  const { kind, line, receiver, amount, offer, bills } = purchase;
  const isBill = kind === 'invoices';
  const reference = id.slice(0, 8).toUpperCase();
  return {
    data: {
      stateOrder: { value: states[state] },
      orderId: shown(reference, 'Orden:'),
      ...(state === 'paid' && {
        transactionId: shown(`T-${reference}`, 'Transacción:'),
        numberReference: shown(`R-${reference}`, 'Referencia:'),
        product: shown(productOf(purchase), 'Producto:'),
        ...(isBill &&
          (bills ? severalBillsRows(bills) : { accountId: shown(line.account.displayId ?? '', 'Cuenta:') })),
        ...(!isBill && { accountNumber: shown(receiver.account.displayId ?? '', 'Número de línea:') }),
        ...(offer && { validity: validityOf(offer) }),
        ...renewalOf(purchase),
        amount: { label: 'Monto:', value: amount, formattedValue: moneyText(line.country, amount), show: true },
        ...(card && {
          cardBrand: shown(brandOf(card.number).name, 'Tarjeta:'),
          maskedAccountId: shown(maskedCardNumber(card), 'Número de tarjeta:'),
        }),
      }),
    },
    config: {
      // Only packages have their own texts for a successful payment.
      ...(state === 'paid' && offer && { message: { title: '¡Compra exitosa!', body: `Ya tienes ${offer.name}.` } }),
      ...(state === 'refused' && { message: { title: 'No pudimos completar tu pago', body: reason } }),
      options: { retries: { value: 4 }, retryTime: { value: 4 } },
    },
  };
}
