import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { checkStep, chooseCard, choosePackage, inView, pay, choosePaymentMethod, summaryStep } from './purchases';

test('reacts to each tap of a card payment at once', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  sandbox.faults.add({ path: '/purchaseorders', delay: 1500 });
  await choosePaymentMethod(page, 'Tarjeta');
  const method = inView(page, 'kelda-choose-payment-method').getByRole('button', { name: /^Tarjeta/ });
  await expect(method).toHaveAttribute('aria-busy', 'true', { timeout: 500 });

  await inView(page, 'kelda-bill-pay').getByText('Agregar Tarjeta').click();
  await expect(inView(page, '#cardNumber')).toBeFocused();
  await expect(inView(page, '#cardNumber')).toBeInViewport();
  // The arrow keys move the selection through the list of payment cards, and keep the focus within the list.
  await inView(page, '#tokenCard0').focus();
  await page.keyboard.press('ArrowUp');
  await expect(inView(page, '#addNewCard')).toBeChecked();
  await expect(inView(page, '#addNewCard')).toBeFocused();

  await chooseCard(page, '1111');
  await pay(page);
  await expect(page.locator('ion-loading')).toContainText('Estamos procesando tu pago', { timeout: 1000 });
  await expect(summaryStep(page)).toBeVisible();
});

/** Taps a button and, `pause` milliseconds later, the same point of the screen again, like an impatient user. */
async function tapTwice(page: Page, button: string, pause: number): Promise<void> {
  const { x, y, width, height } = (await inView(page, button).boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  await inView(page, button).click();
  await page.waitForTimeout(pause);
  await page.mouse.click(x + width / 2, y + height / 2);
}

test('a second tap at the same point of the screen neither pays nor closes the summary', async ({ page, sandbox }) => {
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await tapTwice(page, '#continueToPayBill', 500);
  await expect(checkStep(page)).toBeVisible();
  await page.goBack();
  await page.goBack();
  expect(sandbox.state.charges).toEqual([]);

  await choosePaymentMethod(page, 'Saldo');
  // The button is dimmed as long as it ignores taps.
  await page.waitForFunction(() => {
    const button = document.querySelector('kelda-verify-detail #showPaymentSummary');
    return button && Number(getComputedStyle(button).opacity) < 1;
  });
  await tapTwice(page, '#showPaymentSummary', 700);
  await expect(summaryStep(page)).toContainText('¡Compra exitosa!');
  // Press a key, because the summary ignores taps in its first moment, but not key presses.
  await inView(page, '#redirectToFactura').getByRole('button').press('Enter');
  await expect(summaryStep(page)).toHaveCount(0);
});
