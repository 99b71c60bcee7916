/*
 * Checks how a customer changes and ends what renews by itself: recurring packages and
 * subscriptions. The tests act on the page "Servicios" and compare the list there with the answers
 * of the simulated back end, which can refuse a request or lose its answer. The list has to follow
 * what the back end really holds.
 */
import { expect, startAs, test } from './app';
import { checkStep, chooseCard, goBackToStart, inView, openTab, pay, summaryStep } from './purchases';

test('renews the second of two recurring packages with another card, and then cancels it', async ({
  page,
  sandbox,
}) => {
  // Refers to the back end's own state, so it shows at the end of the test which renewals are
  // left.
  const line = sandbox.state.customer('carla')?.lines[0];
  await startAs(page, 'carla@kelda.test');
  await openTab(page, 'Servicios');
  await page.getByRole('button', { name: /^Internet 40 GB/ }).click();
  await inView(page, '#editAutoPackEnrollment').click();
  await chooseCard(page, '4444', '123');
  await expect(checkStep(page)).toContainText('Internet 40 GB');
  await inView(page, '#editInvoiceDetails').click();
  await inView(page, '#fullname').fill('Carla Paz');
  await page.getByRole('button', { name: 'CONTINUAR' }).locator('visible=true').click();
  await expect(checkStep(page)).toContainText('Carla Paz');
  await pay(page);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  // The list must match in length too, so a second charge would fail here.
  expect(sandbox.state.charges).toMatchObject([{ product: 'Internet 40 GB', kind: 'autopackets' }]);
  await goBackToStart(page);

  const second = page.getByRole('button', { name: /^Internet 40 GB/ });
  await expect(second).toContainText('4444');
  await second.click();
  // Lose the answer after the back end has cancelled the renewal: the app must still remove the package from the list.
  sandbox.faults.add({ path: '/enrollments/', method: 'DELETE', drop: 'answer', times: 1 });
  await inView(page, '#deleteAutoPackEnrollment').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'ELIMINAR' }).click();
  await expect(second).toHaveCount(0);
  await expect(page.getByRole('button', { name: /^Internet 12 GB/ })).toBeVisible();
  // The order was cancelled for the chosen package alone: the renewal of the other one is still
  // stored.
  expect(line?.renewals.map(({ offerId }) => offerId)).toEqual(['1004']);
});

test('keeps a subscription whose cancellation was refused, and removes a cancelled one', async ({ page, sandbox }) => {
  await startAs(page, 'carla@kelda.test');
  await openTab(page, 'Servicios');
  // Serves both attempts. The fault below applies once, so the first is refused and the second
  // goes through.
  const end = async () => {
    await inView(page, '#unsubscribe0').click();
    await page.getByRole('alertdialog').getByRole('button', { name: 'ELIMINAR' }).click();
  };
  sandbox.faults.add({ path: '/unsubscribeoffers', status: 409, body: { message: 'Hoy no es posible.' }, times: 1 });
  await end();
  await expect(page.getByText('Hoy no es posible.').locator('visible=true')).toBeVisible();
  await expect(inView(page, '#unsubscribe0')).toBeVisible();
  await end();
  await expect(page.getByText('Aún no tienes suscripciones activas.')).toBeVisible();
});
