/*
 * Pays one bill from start to finish under every answer form, in two countries, against a freshly
 * started sandbox. Each step sends back the amount or id that the previous answer gave, as the app
 * would, so a form that breaks the chain fails the test.
 */
import type { CurrentBill } from '@core/records/billing';
import type { AsyncOrderAnswer, InvoiceOrderDetails, OrderStatus, PurchaseOrder } from '@core/records/orders';
import { expect, test } from 'vitest';
import { moneyOf, sumIn } from '../../src/app/core/format/money';
import { startClient } from '../testing/client';
import { answerForms, type AnswerFormName } from './answer-forms';

const names = Object.keys(answerForms) as AnswerFormName[];

test.each(names.flatMap((name) => (['PA', 'CO'] as const).map((country) => [name, country] as const)))(
  'with %s in %s, a bill can be paid, and the last amount that was shown is charged',
  async (name, country) => {
    const { sandbox, customer, send } = await startClient('bruno', country);
    // Set after `startClient` has signed in, so the form affects only the requests below.
    sandbox.state.answerForm = name;
    const { msisdn } = customer.lines[0].account;
    let told: { value: number; amount: number | string } | undefined;
    const listen = ({ data }: { data?: { dueAmount?: unknown } | null }) => {
      // An answer without a readable amount, as under "no data", keeps the last one. `value` is
      // the number to compare with the charge, `amount` the form that is sent back.
      told = sumIn(data?.dueAmount, moneyOf[country]) ?? told;
      return told?.amount;
    };

    const due = listen(await send<CurrentBill>('GET', `/mobile/billing/subscribers/${msisdn}/balance?_format=json`));
    const invoices = `/payment/mobile/invoices/subscribers/${msisdn}`;
    const details = `${invoices}/orderdetails?dueamount=${String(due)}&isPartialPayment=false&_format=json`;
    const amount = listen(await send<InvoiceOrderDetails>('GET', details));
    const deviceId = 'device-1';
    const subject = { amount, accountNumber: msisdn, isPartialPayment: false };
    const order = { ...subject, paymentMethod: 'creditCard', deviceId };
    const made = await send<PurchaseOrder>('POST', `${invoices}/purchaseorders?_format=json`, order);
    // The order itself can name a new amount, which then replaces the one from the details.
    listen(made as InvoiceOrderDetails);
    const id = made.config?.params?.purchaseorderId ?? '';
    const card = { deviceId, tokenizedCardId: customer.cards[0].id };
    const paid = await send<AsyncOrderAnswer>('PUT', `${invoices}/purchaseorders/${id}?_format=json`, card);
    // Under "order under another id" the payment answers with the id plus "-2", and the status is
    // asked with that. The charge keeps the first id.
    const paidId = paid.data?.purchaseOrderId?.value ?? id;
    // "paid before it is delivered" holds back completion only for attempts below 3 without
    // `force`, so attempt 5 gets the final state.
    const question = `${invoices}/purchaseorders/${paidId}/status?attempt=5&force=true&_format=json`;

    expect((await send<OrderStatus>('GET', question)).data?.stateOrder?.value).toBe('FULFILLMENT_COMPLETE');
    // The array must match in length too, so a second charge would fail.
    expect(sandbox.state.charges).toMatchObject([{ order: id, amount: told?.value, flow: 'factura', payer: msisdn }]);
    await sandbox.stop();
  },
);
