/*
 * Checks the detail pages behind the usage cards: a list of calls with filters, the same list with
 * thousands of rows, and the data use of each app. Each test opens a card's details by a click and
 * then looks for elements only in the page in view. Faults and replaced answers are set before the
 * sign-in, so the first request already meets them.
 */
import { expect, startAs, test } from './app';
import { inView } from './purchases';

test('filters the list of calls by kind and by day, and loads a failed list again when the user asks for it', async ({
  page,
  sandbox,
}) => {
  sandbox.faults.add({ path: '/calldetails', status: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  const card = inView(page, 'kelda-calls-messages').filter({ hasText: 'Llamadas' });
  await card.getByText('Ver detalles').click();
  await expect(page.getByRole('alert')).toContainText('detalle de tus llamadas');
  const details = inView(page, 'kelda-usage-details');
  await details.getByRole('button', { name: 'INTENTAR DE NUEVO' }).click();
  await expect(details.getByRole('listitem')).toHaveCount(12);
  await expect(page.getByRole('alert')).toHaveCount(0);

  await details.getByRole('button', { name: 'Entrantes' }).click();
  await expect(details.getByRole('listitem')).toHaveCount(4);
  await details.getByRole('button', { name: 'Desde' }).click();
  const nextMonth = page.getByRole('button', { name: 'Mes siguiente' });
  // Steps forward month by month until the button is disabled. If the calendar opens two months
  // back, the first pass clicks and fails its check, and the second clicks and passes. The short
  // timeouts leave time for further passes.
  await expect(async () => {
    if (await nextMonth.isEnabled()) await nextMonth.click({ timeout: 1000 });
    await expect(nextMonth).toBeDisabled({ timeout: 1000 });
  }).toPass();
  // Choose today to see the message for a day without calls: the latest simulated call is from yesterday.
  await page.getByRole('button', { name: /^Hoy, / }).click();
  await page.getByRole('button', { name: 'Listo' }).click();
  await expect(details.getByRole('status')).toHaveText('No hay registro de llamadas durante este periodo');

  // After a reload all 12 calls are back, so the filters don't outlast the page.
  await page.reload();
  await expect(details.getByRole('listitem')).toHaveCount(12);
});

test('draws the rows of a long list of calls as the user scrolls to them', async ({ page }) => {
  await page.route('**/calldetails**', async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    const [call] = json.data.callsList;
    // Copies the first call 5000 times and numbers the copies from 0, so the row with index 250
    // must read `Llamada 250`.
    const calls = Array.from({ length: 5000 }, (_, place) => ({
      ...call,
      destination: { show: true, formattedValue: `Llamada ${place}` },
    }));
    await route.fulfill({ response, json: { ...json, data: { callsList: calls } } });
  });
  await startAs(page, 'ana@kelda.test');
  await inView(page, 'kelda-calls-messages').filter({ hasText: 'Llamadas' }).getByText('Ver detalles').click();
  const rows = inView(page, 'kelda-usage-details').getByRole('listitem');
  // Rows come in steps of 100. Each scroll to the last row adds a step, from 100 to 200 to 300, so
  // index 250 exists only after the second scroll.
  await expect(rows).toHaveCount(100);
  await rows.last().scrollIntoViewIfNeeded();
  await expect(rows).toHaveCount(200);
  await rows.last().scrollIntoViewIfNeeded();
  await expect(rows.nth(250)).toContainText('Llamada 250');
});

test.describe('in Guatemala', () => {
  test.use({ country: 'GT' });

  test('shows the data use of each app, and closes the page after a switch of account', async ({ page, sandbox }) => {
    const [prepaid, postpaid] = sandbox.state.customer('elena')?.lines ?? [];
    await startAs(page, 'elena@kelda.test');
    await page.getByText(prepaid.account.displayId).locator('visible=true').first().click();
    await inView(page, 'kelda-internet-usage').getByText('Ver detalles').click();
    const details = inView(page, 'kelda-consumption-details');
    await expect(details).toContainText('1792 MB');
    await details.getByLabel('Paquete').selectOption('Redes sociales');
    await expect(details).toContainText('124 MB');
    // The reload returns to the figure of the first view, 1792 MB, because the chosen package
    // isn't kept.
    await page.reload();
    await expect(details).toContainText('1792 MB');

    await page.goBack();
    await page.locator('#openAccountsNoHeaderTitle:visible').click();
    await page.locator('ion-modal').getByText(postpaid.account.displayId).click();
    await page.waitForURL(/facturacion/);
    await expect(details).toHaveCount(0);
  });
});
