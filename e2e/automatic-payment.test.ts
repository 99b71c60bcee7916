/*
 * Takes one customer through enrolling a card for automatic payments, replacing it and removing
 * it, and checks after each step what the billing tab shows. The steps share one page and one
 * sandbox state, so their order matters: two attempts to remove the card are refused for different
 * reasons and leave one enrolled, and the third succeeds. None of this may cause a charge.
 */
import { expect, startAs, test } from './app';
import { chooseCard, goBackToStart, inView, openTab, pay, choosePaymentMethod, summaryStep } from './purchases';

test('adds, replaces and removes the card for automatic payments, and always shows the current one', async ({
  page,
  sandbox,
}) => {
  const enroll = async (button: string, ending: string, code?: string) => {
    await inView(page, 'kelda-auto-payment').getByRole('button', { name: button }).click();
    await choosePaymentMethod(page, 'Tarjeta');
    await chooseCard(page, ending, code);
    await pay(page);
    await expect(summaryStep(page)).toBeVisible();
    await goBackToStart(page);
    await openTab(page, 'Facturación');
    await expect(inView(page, 'kelda-auto-payment')).toContainText(ending);
  };
  await startAs(page, 'bruno@kelda.test');
  await enroll('Afiliarme', '1111');
  await enroll('Cambiar tarjeta', '4444', '123');

  const remove = async () => {
    await inView(page, '#removeEnrollments').click();
    await page.getByRole('button', { name: 'BORRAR' }).click();
  };
  // Simulate another browser tab, in which the customer has meanwhile chosen another card for the automatic payments.
  const bruno = sandbox.state.customer('bruno');
  if (bruno) bruno.lines[0].automaticPaymentCard = bruno.cards[0];
  await remove();
  await expect(page.getByText('Esta afiliación ya terminó.').locator('visible=true')).toBeVisible();
  // The page showed 4444 until now. The refusal must therefore make it load the current card,
  // 1111, instead of keeping the stale one.
  await expect(inView(page, 'kelda-auto-payment')).toContainText('1111');
  sandbox.faults.add({ path: '/enrollments/', method: 'DELETE', status: 409, body: { message: 'Hoy no.' }, times: 1 });
  await remove();
  await expect(page.getByText('Hoy no.').locator('visible=true')).toBeVisible();
  await expect(inView(page, 'kelda-auto-payment')).toContainText('1111');
  // Lose the answer to the request that removes the card: the app must still tell the customer that it was removed.
  sandbox.faults.add({ path: '/enrollments/', method: 'DELETE', drop: 'answer', times: 1 });
  await remove();
  await expect(page.getByText('ha sido eliminada').locator('visible=true')).toBeVisible();
  // The first enrollment began with this button, so its return shows that no card is enrolled any
  // more.
  await expect(inView(page, 'kelda-auto-payment').getByRole('button', { name: 'Afiliarme' })).toBeVisible();
  expect(sandbox.state.charges).toEqual([]);
});
