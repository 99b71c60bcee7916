import { type FollowedPayment, type Payment, receiverOf } from '../payment';

/**
 * Returns a key for each thing that a payment pays for: a package, a top-up, a loan or a transfer for a certain line, or
 * a bill. Two payments with a key in common pay for the same thing twice.
 */
export function thingsPaidBy(payment: Partial<Payment | FollowedPayment>): readonly string[] {
  const { selectedAccountNumber = '' } = payment;
  switch (payment.paymentFlowName) {
    case 'recargas':
      return [`top-up ${receiverOf({ ...payment, selectedAccountNumber })}`];
    case 'compras': {
      if (!payment.packageInfo) return [];
      const { offerId, packageId } = payment.packageInfo;
      const id = offerId?.value ?? packageId;
      // Only a customer who borrows money chooses no package.
      return [`${id ? `package ${id}` : 'loan'} ${receiverOf({ ...payment, selectedAccountNumber })}`];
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
    case 'saldoTransfer':
      return [`transfer ${payment.targetMsisdn}`];
    default:
      return [];
  }
}
