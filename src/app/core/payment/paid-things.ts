import { type FollowedPayment, type Payment, receiverOf } from './payment';

/**
 * Returns a key for each thing that a payment pays for: a package or a top-up for a certain line, or a bill. Two
 * payments with a key in common pay for the same thing twice.
 */
export function thingsPaidBy(payment: Partial<Payment | FollowedPayment>): readonly string[] {
  const { selectedAccountNumber = '' } = payment;
  switch (payment.paymentFlowName) {
    case 'recargas':
      return [`top-up ${receiverOf({ ...payment, selectedAccountNumber })}`];
    case 'compras': {
      const { offerId, packageId } = payment.packageInfo ?? {};
      const id = offerId?.value ?? packageId;
      return id ? [`package ${id} ${receiverOf({ ...payment, selectedAccountNumber })}`] : [];
    }
    case 'autoPacks':
      return payment.offerId ? [`package ${payment.offerId} ${selectedAccountNumber}`] : [];
    case 'factura': {
      if (payment.invoices) return [...payment.invoices.home, ...payment.invoices.mobile].map((id) => `bill ${id}`);
      const { value, formattedValue } = payment.purchaseOrderDetail?.invoiceId ?? {};
      // If the back end names no invoice, the payment is for the account's only bill.
      const ids = [value, formattedValue].filter(Boolean);
      return (ids.length ? [...new Set(ids)] : [`of ${selectedAccountNumber}`]).map((id) => `bill ${id}`);
    }
    default:
      return [];
  }
}
