/*
 * Follows the stored record of a payment from the press until its customer has been told the end.
 * A test starts a record with untilTold, calls the function it gives with an outcome, and reads
 * the storage after each step. Orders and users are told apart by plain ids, so one test can play
 * several followers, users or tabs. The sealing at a sign-out works on the same records and is
 * tried here too.
 */
import { beforeEach, expect, test } from 'vitest';
import { paymentTypeForDeeplink, untoldPayments, userUUID } from '../storage/stored-keys';
import { sealPayments, unsealPayments } from './sealed-payments';
import { methodUnderWay, untilTold, untoldPayment } from './untold-payments';

const payment = { paymentFlowName: 'recargas', selectedAccountNumber: '701', thirdPartyNumber: '702' } as const;
const order = { orderId: 'PO-1', payment, method: 'Async_Nequi' } as const;

// The user is set anew as well, because one test leaves another one signed in.
beforeEach(() => {
  localStorage.clear();
  userUUID.set('ana');
});

test('an order keeps what each of its followers knows, until one of them has told the end', () => {
  const toldByPage = untilTold({ ...order, payerAccount: '703' });
  // After a return from outside little is known of it.
  const toldByRequest = untilTold({ orderId: 'PO-1', payment: { ...payment, thirdPartyNumber: undefined } });
  // The second follower brings no other line and no payer. What was stored before wins over what
  // it brings, so 702 and 703 stay.
  const known = { user: 'ana', flow: 'recargas', account: '701', thirdPartyNumber: '702', payerAccount: '703' };
  expect(untoldPayments.get()).toEqual([expect.objectContaining({ id: 'PO-1', ...known })]);
  toldByRequest('success');
  // The record is gone by now. A late "warning" finds nothing to mark and must not bring it back.
  toldByPage('warning');
  expect(untoldPayments.get()).toBeUndefined();
});

test('a press that has done nothing takes away neither what a page still follows nor what is still to be told', () => {
  const toldByPage = untilTold({ ...order, link: '/status' });
  untilTold(order)();
  expect(untoldPayment('PO-1')?.link).toBe('/status');
  toldByPage('warning');
  // The press first clears isKnownUnderWay; the call without an outcome puts back the record as it
  // stood before the press, mark included.
  untilTold(order)();
  expect(untoldPayment('PO-1')?.isKnownUnderWay).toBe(true);
  // PO-2 had no record before the press, so going back to that state removes it.
  untilTold({ ...order, orderId: 'PO-2' })();
  expect(untoldPayment('PO-2')).toBeUndefined();
});

test('what the customer knows to be under way is kept; a new press makes it news again', () => {
  untilTold(order)('warning');
  expect(untoldPayment('PO-1')?.isKnownUnderWay).toBe(true);
  const told = untilTold(order);
  expect(untoldPayment('PO-1')?.isKnownUnderWay).toBeUndefined();
  told('failed');
  expect(untoldPayment('PO-1')).toBeUndefined();
});

test('after a sign-out its customer has yet to be told', () => {
  const told = untilTold(order);
  // The outcome now comes under another user than the one at the press, so the record is left
  // untouched.
  userUUID.set('bruno');
  told('success');
  expect(untoldPayment('PO-1')).toMatchObject({ user: 'ana' });
});

test('an end that came behind another tab is told once somebody looks, or at the next start', () => {
  const look = (hidden: boolean) => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  };
  // While the page is hidden, the end is only noted as unreadEnd. The record goes once the page is
  // seen.
  look(true);
  untilTold(order)('success');
  expect(untoldPayment('PO-1')).toMatchObject({ unreadEnd: 'success' });
  look(false);
  expect(untoldPayment('PO-1')).toBeUndefined();
  // Takes away the test's own property, so that the document's inherited one counts again.
  Reflect.deleteProperty(document, 'hidden');
});

test('after a sign-out nobody but its customer can read whose line it was', async () => {
  untilTold(order);
  const left = untoldPayments.get();
  await sealPayments();
  // Only whole quoted values count, so digits that happen to stand within the sealed text can't
  // fail the test.
  expect(JSON.stringify(untoldPayments.get())).not.toMatch(/"(70\d|ana)"/);
  // The key is made from the user's id. With another id unsealing fails quietly and the record
  // stays sealed.
  await unsealPayments('bruno');
  expect(untoldPayments.get()).not.toEqual(left);
  await unsealPayments('ana');
  expect(untoldPayments.get()).toEqual(left);
});

test('what another tab notes or tells during a sign-out stays so', async () => {
  const tell = untilTold(order);
  // Not awaited yet: the sealing has taken its list, with PO-1 alone, and waits for the encryption
  // while the next two lines change the storage. Afterwards it finds PO-1 changed and doesn't
  // write it back.
  const sealing = sealPayments();
  tell('success');
  untilTold({ ...order, orderId: 'PO-2' });
  await sealing;
  expect(untoldPayments.get()?.map(({ id }) => id)).toEqual(['PO-2']);
});

test('nothing of the customer is kept that no order needs', () => {
  untilTold({ payment });
  // The generated id and the time are set apart, since either could contain 70 and a digit by
  // chance.
  const [{ id, at, ...record }] = untoldPayments.get() ?? [];
  expect([id, at]).toEqual([expect.any(String), expect.any(Number)]);
  expect(JSON.stringify(record)).not.toMatch(/70\d/);
});

test('each order has its own method; of one that isn’t known the browser’s last choice is', () => {
  untilTold(order);
  paymentTypeForDeeplink.set('Async_Daviplata');
  expect([methodUnderWay('PO-1'), methodUnderWay('PO-2')]).toEqual(['Async_Nequi', 'Async_Daviplata']);
});
