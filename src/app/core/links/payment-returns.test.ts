/*
 * Checks how the address by which a customer returns from a payment is read into a payment, and
 * how that payment is turned into a link and read again. The path supplies the kind, the account
 * and the order. The method comes from the address or from the function passed as the third
 * argument, which stands for the stored method.
 */
import { expect, test } from 'vitest';
import type { PaymentMethodCode } from '../names/payments';
import { linkQueryOf } from './link-query';
import { isPaymentReturn, paymentReturnOf, returnLinkOf } from './payment-returns';

/**
 * Fields that the cases share. Each case is spread over them, so the home case replaces the
 * account type and number but keeps the order `a-1`.
 */
const line = { accountType: 'mobile', accountNumber: '50760010101', purchaseOrderId: 'a-1' } as const;

// What the address says wins over the stored method: `/yappy` gives `Async_Yappy` although
// `Async_PSE` is stored. The unknown type `no` gives no method at all, not the stored one. In the
// last case `7%2B7+` becomes `7+7+`, because a bare plus sign isn't read as a space.
test.each<[string, string, PaymentMethodCode | undefined, object]>([
  ['/status/mobile/packets/subscribers/50760010101/po/a-1', '', 'Async_PSE', { kind: 'packets', method: 'Async_PSE' }],
  ['/yappy/mobile/topups/subscribers/50760010101/po/a-1/', '', 'Async_PSE', { kind: 'topups', method: 'Async_Yappy' }],
  [
    '/paypal/home/packets/billingaccounts/900/po/a-1',
    'status=ok',
    undefined,
    { kind: 'packets', accountType: 'home', accountNumber: '900', method: 'Async_Paypal' },
  ],
  [
    '/status/mobile/invoices/subscribers/50760010101/po/a-1&lapPaymentMethodType=NEQUI',
    '',
    'Async_PSE',
    { kind: 'invoices', method: 'Async_Nequi' },
  ],
  [
    '/status/mobile/packets/subscribers/50760010101/po/a-1&lapPaymentMethodType=no',
    '',
    'Async_PSE',
    { kind: 'packets' },
  ],
  [
    '/status_nm/mobile/topups/subscribers/50760010101/po/a-1&code=77',
    '',
    'Async_NorvoMoney',
    { kind: 'topups', method: 'Async_NorvoMoney', norvoMoneyCode: '77' },
  ],
  [
    '/status_nm/mobile/invoices/subscribers/50760010101/po/a-1',
    'code=77',
    'Async_Paypal',
    { kind: 'invoices', method: 'Async_NorvoMoney_Inv', norvoMoneyCode: '77' },
  ],
  [
    '/status_nm/mobile/topups/subscribers/50760010101/po/a-1',
    'code=7%2B7+',
    'Async_NorvoMoney',
    { kind: 'topups', method: 'Async_NorvoMoney', norvoMoneyCode: '7+7+' },
  ],
])('the return address %s?%s leads to its order', (path, query, stored, expected) => {
  // The question mark is needed, because `linkQueryOf` drops everything before the first one. An
  // empty query gives an empty object.
  expect(paymentReturnOf(path, linkQueryOf(`?${query}`), () => stored)).toEqual({ ...line, ...expected });
});

// The two functions differ on purpose here: the address is recognised, but without an account
// number or an order there is no payment to return.
test.each([
  '/status/mobile/packets/subscribers/50760010101',
  '/status/mobile/packets/subscribers/50760010101/po/',
  '/status/mobile/packets/subscribers//po/a-1',
])('%s is a return address without an order', (path) => {
  expect([isPaymentReturn(path), paymentReturnOf(path)]).toEqual([true, undefined]);
});

// The first segment has to start the path, and mobile goes with `subscribers`, not
// `billingaccounts`. Which kinds are accepted also depends on the first segment: `/paypal` takes
// packets but not invoices.
test.each([
  '/status',
  '/movil/compras',
  '/status/tv/packets/subscribers/1/po/2',
  '/movil/status/mobile/packets/subscribers/1/po/2',
  '/nequi/mobile/packets/subscribers/1/po/2',
  '/async_pse/mobile/packets/subscribers/1/po/2',
  '/paypal/mobile/invoices/subscribers/1/po/2',
  '/status/home/packets/billingaccounts/1/po/2',
  '/status/mobile/packets/billingaccounts/1/po/2',
  '/status/mobile/packets/subscribers',
])('%s is no return address', (path) => {
  expect(isPaymentReturn(path)).toBe(false);
});

test('the return address of Wompi needs neither account nor order', () => {
  const method = 'Async_Wompi';
  const returned = paymentReturnOf('/status/mobile/invoices/subscribers/me', {}, () => method);
  expect(returned).toMatchObject({ method });
  // No stored method is passed this time, so the method has to come from the link itself.
  expect(returned && paymentReturnOf(returnLinkOf(returned))).toMatchObject({ method });
});

test.each([
  ['/status_nm/home/invoices/billingaccounts/900/po/a-1', 'Async_NorvoMoney_Inv'],
  ['/paypal/home/packets/billingaccounts/900/po/a-1', 'Async_Paypal'],
] as const)('the stored link for %s keeps all data of the payment except the wallet’s secret code', (path, method) => {
  const returned = paymentReturnOf(path, { code: '77' }, () => method);
  const link = returned ? returnLinkOf(returned) : '';
  // The digits 77 occur nowhere else in these addresses, so finding them would mean that the code
  // was written into the link.
  expect(link).not.toContain('77');
  expect(paymentReturnOf(link)).toEqual({ ...returned, norvoMoneyCode: undefined });
});
