/*
 * Plays unusual answers to the purchase of a package, a top-up and a bill payment by wallet. The
 * runner opens the tab first, and the `steps` then lead the customer to the request whose answer
 * is replaced, mostly with helpers shared with the other purchase tests. After that, the runner
 * waits for the answer and compares the text.
 */
import type { Page } from '@playwright/test';
import { button, link } from '../../sandbox/back-ends/values';
import { choosePackage, choosePaymentMethod, enterCode, inView, openTopUps } from '../purchases';
import type { AnswerFormRow } from './row';

/**
 * Fixes the package, because the runner passes nothing but the page to `steps`. The name and price
 * return in the first row's expected text.
 */
const chooseSmallPackage = (page: Page) => choosePackage(page, 'Internet 1 GB');

/**
 * The runner finds answers with a case-sensitive `includes`, so `/orderDetails` of the wallet and
 * `/packets/orderdetails` of the packages are different requests.
 */
export const purchaseRows: AnswerFormRow[] = [
  {
    form: 'the answer lists the payment methods of a package, but has no `data`',
    user: 'ana@kelda.test',
    page: 'Consumos',
    answers: {
      '/packets/orderdetails': {
        config: {
          actions: {
            paymentMethods: [{ CREDITCARD: { paymentMethodName: 'creditCard', label: 'Tarjeta', show: true } }],
          },
        },
      },
    },
    steps: chooseSmallPackage,
    where: 'kelda-choose-payment-method',
    reads: 'B/. 1.00 Internet 1 GB, 65512101 Escoge tu forma de pago Tarjeta',
  },
  {
    form: 'the answer has a notice in place of the payment methods',
    user: 'ana@kelda.test',
    page: 'Consumos',
    answers: {
      '/packets/orderdetails': {
        data: {},
        config: { actions: { paymentMethods: { show: true, value: 'Hoy no puedes comprar este paquete.' } } },
      },
    },
    steps: chooseSmallPackage,
    where: '.kelda-error-alert',
    reads: 'Hoy no puedes comprar este paquete.',
  },
  {
    form: 'the amounts of a top-up come without a row for the number, but with the link that changes it',
    user: 'ana@kelda.test',
    page: 'Consumos',
    answers: {
      '/rechargeamounts': {
        config: {
          form: { rechargeDetail: { rechargeAmounts: { options: [{ show: true, value: '5' }] } } },
          actions: { changeMsisdn: link('Otro número'), continue: button('Continuar') },
        },
      },
    },
    steps: openTopUps,
    where: 'kelda-recargas .receiver',
    reads: 'Otro número',
  },
  {
    form: 'the wallet refuses the order, and writes this as a text',
    country: 'SV',
    user: 'bruno@kelda.test',
    page: 'Facturación',
    answers: { '/orderDetails': { data: { status: 'false', message: 'Tu cuenta Norvo Money está bloqueada.' } } },
    // The order matters: the bill opens the payment methods, the wallet asks for a code, and the
    // payment is authorised last. The refusal is expected on the wallet's page.
    steps: async (page) => {
      await inView(page, '#payBill').click();
      await choosePaymentMethod(page, 'Norvo Money');
      await enterCode(page, '75512101');
      await page.getByText('Autorizar el pago').click();
    },
    where: 'kelda-wallet-page kelda-alert',
    reads: /Tu cuenta Norvo Money está bloqueada\./,
  },
];
