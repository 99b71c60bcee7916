/*
 * Supplies PayPal's part of an order: the data and texts shown before payment, and a confirmation
 * that checks the billing data and leads to the same simulated page as the bank methods.
 */
import { button, shown } from '../back-ends/values';
import { refuse } from '../http/endpoints';
import { productRows } from '../payments/order-details';
import type { AsyncMethod } from './async-method';
import { bankPageUrl } from './bank-orders';

/** PayPal orders: the customer checks the data in the app and pays on PayPal's page. */
export const paypal: AsyncMethod = {
  orderData: ({ purchase }) => {
    // Two rows are renamed because this answer calls them `categoryName` and
    // `targetAccountNumber`; the others pass unchanged.
    const { detail, msisdn, ...rows } = productRows(purchase);
    return { ...rows, categoryName: detail, targetAccountNumber: msisdn };
  },
  orderConfig: () => ({
    paymentMethod: shown('PayPal', 'Método de pago:'),
    orderDetailsTitle: { show: true, label: 'Detalle de tu compra' },
    actions: { purchase: button('Ir a PayPal'), cancel: button('Cancelar') },
  }),
  confirm: (call, order) => {
    call.requireFields('deviceId');
    const data = call.within('billingData').body;
    // Only the type is checked, so an empty string passes and a number doesn't; the error names
    // the first field that fails.
    const missing = ['fullname', 'nit', 'address', 'email'].find((field) => typeof data[field] !== 'string');
    if (missing) throw refuse(400, `The field "billingData.${missing}" is missing`);
    return { data: { redirectUrl: shown(bankPageUrl(call.origin, order)) } };
  },
};
