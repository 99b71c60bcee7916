/*
 * Takes an order paid with Async_Daviplata through the sandbox: creates it, confirms it with a
 * document, then with codes, and finally reads its status and the recorded charges. Both rows
 * expect one charge, whether the same code comes twice or a different one comes first.
 */
import type { AsyncOrderAnswer, OrderStatus } from '@core/records/orders';
import { afterEach, expect, test } from 'vitest';
import { orderIdOf } from '../../src/app/core/payment-flow/open-order';
import { startClient, type Client } from '../testing/client';

let client: Client;
// Each row starts its own sandbox, so this stops it even when an assertion fails.
afterEach(() => client.sandbox.stop());

test.each([
  [['123456', '123456'], 'FULFILLMENT_COMPLETE', ['Async_Daviplata']],
  [['654321', '123456'], 'FULFILLMENT_COMPLETE', ['Async_Daviplata']],
])('an order that receives the codes %o has the state %s', async (codes, state, charged) => {
  client = await startClient('ana', 'CO');
  const { account } = client.customer.lines[0];
  const place = `/payment/mobile/packets/subscribers/${account.msisdn}`;
  const target = `_format=json&targetMsisdn=${account.msisdn}`;
  const subject = { paymentMethod: 'Async_Daviplata', deviceId: 'd', offerId: '1001-TC' };
  const answer = await client.send<AsyncOrderAnswer>('POST', `${place}/purchaseordersasync?${target}`, subject);
  const id = orderIdOf(answer);
  const confirm = (body: object) => client.send('PUT', `${place}/purchaseordersasync/${id}?${target}`, body);

  await confirm({ ...subject, documentType: 'CC', documentNumber: '1020304050', phone: '3001234567' });
  // Sends the codes strictly in turn. A refused one is swallowed so that the next still goes out;
  // only the checks below decide.
  for (const code of codes) await confirm({ ...subject, code }).catch(() => undefined);

  const { data } = await client.send<OrderStatus>('GET', `${place}/purchaseorders/${id}/status?attempt=1&${target}`);
  expect(data?.stateOrder?.value).toBe(state);
  // Compares the whole list, because a second charge wouldn't show in the order's state.
  expect(client.sandbox.state.charges.map(({ paidWith }) => paidWith)).toEqual(charged);
});
