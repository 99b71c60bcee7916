/*
 * Checks the widgets of a line while the sandbox delays, fails or adds to its answers. Each test
 * prepares the sandbox first and then signs in with `startAs`, because the widgets load after
 * that. The widget checks go through `figures`, which counts only visible widgets, so those of a
 * page kept in the background don't disturb them.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';

const figures = (page: Page) => page.locator('kelda-master-component:visible');
/** Finds a visible widget by its text, because the widgets of two tabs are visible during a page transition. */
const showing = (page: Page, text: string) => figures(page).filter({ hasText: text });

async function openLine(page: Page, number: string | undefined): Promise<void> {
  await page
    .getByText(number ?? '')
    .locator('visible=true')
    .first()
    .click();
  await page.waitForURL(/movil/);
}

test('shows the new line in every widget after a switch, even if answers for the old one are late', async ({
  page,
  sandbox,
}) => {
  const [prepaid, , hybrid] = sandbox.state.customer('elena')?.lines ?? [];
  sandbox.faults.add({ path: `${prepaid.account.msisdn}/balance`, delay: 1500 });
  await startAs(page, 'elena@kelda.test');
  await openLine(page, prepaid.account.displayId);
  await expect(showing(page, 'Mensajes')).toHaveCount(1);

  await openLine(page, prepaid.account.displayId);
  await openLine(page, hybrid.account.displayId);
  await page.waitForURL(/facturacion$/);
  await page.getByText('Consumos').locator('visible=true').click();
  await expect(showing(page, 'Internet del plan 10 GB')).toHaveCount(1);
  // Waits until each balance request for the prepaid line has its status. Before that, the two
  // checks for absent widgets would pass even if a late answer could still bring them back.
  await expect
    .poll(() => sandbox.requests.to(`${prepaid.account.msisdn}/balance`).every(({ status }) => status))
    .toBe(true);
  await expect(showing(page, 'Internet 3 GB')).toHaveCount(0);
  await expect(showing(page, 'Minutos a todo destino')).toHaveCount(0);
});

test('shows all known widgets beside unknown ones', async ({ page, sandbox }) => {
  sandbox.state.strangeWidgets = true;
  await startAs(page, 'ana@kelda.test');
  await page.waitForURL(/movil/);
  const titles = figures(page).locator('h2');
  // Sorting makes the order on the page irrelevant, and comparing the full list also fails on a
  // title too many.
  await expect
    .poll(async () => (await titles.allTextContents()).sort())
    .toEqual([
      'Consejos para ti',
      'Consumo de Internet',
      'Detalle de Internet',
      'Llamadas',
      'Mensajes',
      'Préstamos',
      'Regala un paquete',
      'Saldo',
    ]);
});

test('shows one error for a failed card, and loads it again when the user asks for it', async ({ page, sandbox }) => {
  // The fault is used up by the first request, so the retry below gets a good answer.
  sandbox.faults.add({ path: '/balance/voice', status: 500, times: 1 });
  await startAs(page, 'ana@kelda.test');
  await page.waitForURL(/movil/);
  await expect(page.getByRole('alert')).toContainText('historial de llamadas');
  await page.getByRole('button', { name: /INTENTAR DE NUEVO/ }).click();
  await expect(showing(page, 'Minutos a todo destino')).toHaveCount(1);
});
