import type { CountryCode } from '@core/names/countries';
import type { PaymentMethodCode } from '@core/names/payments';
import type { PaymentMethodMap, PaymentMethodOption } from '@core/records/orders';
import { button, link, shown, shownMoney } from '../back-ends/values';
import { moneyText } from '../countries';
import { isMobile, planOf } from '../world/lines';
import type { Purchase } from '../world/purchase-types';
import { confirmationOf, withFee } from './loans';
import { WALLET, walletMethod } from './wallet-methods';

/** Payment methods of banks and wallets, with their labels. */
const bankAndWalletMethods: Partial<Record<CountryCode, [PaymentMethodCode, string][]>> = {
  CO: [
    ['Async_PSE', 'PSE'],
    ['Async_Nequi', 'Nequi'],
    ['Async_Bancolombia', 'Bancolombia'],
    ['Async_Daviplata', 'DaviPlata'],
  ],
  PA: [
    ['Async_Yappy', 'Yappy'],
    ['Async_ClaveCard', 'Clave'],
  ],
  SV: [
    ['Async_bitcoins', 'Bitcoin'],
    ['Async_Paypal', 'PayPal'],
  ],
};
const qrMethods: Partial<Record<CountryCode, PaymentMethodCode>> = { BO: 'qrPayment', PY: 'norvoQrPos' };

/** Tells whether a purchase is paid in Nequi's app. Packages are paid on Nequi's page instead. */
export const isNativeNequi = ({ kind }: Purchase): boolean => kind !== 'packets';

/** Countries that list a loan among the payment methods of a package. */
const packageLoanCountries: readonly CountryCode[] = ['PA', 'SV'];

/** Offer id of a top-up that is paid from the balance or with the bill. */
export const TOP_UP_ID = 'recarga';

/** Returns the id of a package in orders, which differs from the offer's id in Colombia. */
export const orderOfferId = (country: CountryCode, offerId: string): string =>
  country === 'CO' ? `${offerId}-TC` : offerId;

/** Returns the payment methods for a purchase, in the order in which the app lists them. */
export function methodsFor(purchase: Purchase, { balanceCode }: { balanceCode: boolean }): PaymentMethodMap {
  const { kind, line, receiver, amount, offer } = purchase;
  const { country, balance } = line;
  const methods: PaymentMethodMap = {};
  const add = (paymentMethodName: PaymentMethodCode, label: string, more: Partial<PaymentMethodOption> = {}) => {
    methods[paymentMethodName] = { paymentMethodName, label, show: true, ...more };
  };
  const confirmation = (message: string) => ({
    message: { label: message, show: true },
    actions: { purchase: link('Comprar'), cancel: button('Cancelar') },
  });
  const topUpId = kind === 'topups' && { offerId: TOP_UP_ID };

  if (offer && amount === 0) {
    add('freePacket', 'Gratis', { offerId: offer.id });
    return methods;
  }
  const plan = isMobile(line) ? planOf(line.account) : undefined;
  // A line can't top itself up from its own balance.
  if ((plan === 'prepaid' || plan === 'hybrid') && kind !== 'invoices' && (offer || receiver !== line)) {
    const isEnough = balance >= amount;
    add('coreBalance', 'Saldo de recargas', {
      ...topUpId,
      description: {
        label: 'Saldo disponible:',
        formattedValue: moneyText(country, balance),
        show: true,
        validForPurchase: isEnough,
      },
      otpRequired: balanceCode,
      confirmation: confirmation(
        isEnough
          ? 'Se descontará de tu saldo de recargas.'
          : 'Tu saldo no es suficiente. Recarga y vuelve a intentarlo.',
      ),
    });
  }
  if (
    offer &&
    plan === 'prepaid' &&
    packageLoanCountries.includes(country) &&
    withFee(amount) <= line.creditLimit - line.debt
  ) {
    const loanAmount = shownMoney(country, withFee(amount), 'Total del préstamo:');
    const texts = confirmationOf('Se descontará de tus próximas recargas.');
    const actions = { purchase: button('Aceptar'), cancel: button('Cancelar') };
    const purchaseDetail = shown(offer.name, 'Detalle:');
    add('Loan_Packets', 'Norvo te presta', {
      offerId: offer.id,
      confirmation: { ...texts, purchaseDetail, feeAmount: null, loanAmount, actions },
    });
  }
  if (country === 'CO' && plan === 'prepaid' && kind === 'packets') add('emergencyLoan', 'Préstamo de emergencia');
  add('creditCard', 'Tarjeta de crédito o débito', {
    isRecurrent: true,
    ...(country === 'CO' && offer && { offerId: orderOfferId(country, offer.id) }),
  });
  if (country === 'PY') {
    add('bancard', 'Tarjeta con Bancard', { isRecurrent: true });
    add('bancardAsync', 'Pago en Bancard');
  }
  if (line.bill && plan && kind !== 'invoices') {
    const charge = confirmation('Se sumará a tu próxima factura.');
    // To charge a purchase to the bill, a hybrid line needs a one-time code, and a postpaid line needs none.
    if (plan === 'postpaid') add('invoiceCharge', 'Cargo a factura', { ...topUpId, confirmation: charge });
    if (plan === 'hybrid')
      add('invoiceChargeSecurity', 'Cargo a factura con código', { ...topUpId, confirmation: charge });
  }
  for (const [method, label] of bankAndWalletMethods[country] ?? []) {
    if (method === 'Async_Paypal' && kind === 'invoices') continue;
    add(method, label, {
      ...(country === 'CO' && offer && { offerId: orderOfferId(country, offer.id) }),
      ...(method === 'Async_Nequi' && { isNative: isNativeNequi(purchase) }),
    });
  }
  for (const [method, more] of walletMethod(purchase)) add(method, WALLET, more);
  const qr = qrMethods[country];
  if (qr) add(qr, 'Código QR');
  return methods;
}
