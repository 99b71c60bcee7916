import { type Locator, type Page, expect } from '@playwright/test';

/** Pages that were left stay in the document, out of sight. */
export const inView = (page: Page, selector: string): Locator => page.locator(`${selector}:visible`);

/** What the next page needs is being read. */
export const waitingBar = (page: Page): Locator => page.locator('kelda-waiting .bar');

export const openTab = (
  page: Page,
  name: 'Consumos' | 'Compras' | 'Facturación' | 'Servicios' | 'Más',
): Promise<void> => page.getByRole('button', { name, exact: true }).locator('visible=true').click();

export async function choosePackage(page: Page, name: string): Promise<void> {
  await openTab(page, 'Compras');
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).click();
}

export async function openTopUps(page: Page): Promise<void> {
  await openTab(page, 'Compras');
  await inView(page, 'kelda-recharge-type')
    .getByText(/^Recargas$/i)
    .click();
}

/** The first of the packages that can be shared, from the open shop. */
export async function shareOffer(page: Page): Promise<void> {
  const catalogue = inView(page, 'kelda-recharge-type');
  await catalogue.getByRole('button', { name: 'Paquetes semanales y mensuales' }).click();
  await catalogue
    .getByRole('button', { name: /Compartir/ })
    .first()
    .click();
}

/** The method by the first words of its name. */
export async function payWith(page: Page, method: string): Promise<void> {
  await inView(page, 'kelda-choose-payment-method')
    .getByRole('button', { name: new RegExp(`^${method}`) })
    .click();
}

/** The whole bill, up to the choice of the method. */
export async function payBill(page: Page): Promise<void> {
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
}

export async function payBillWith(page: Page, method: string): Promise<void> {
  await payBill(page);
  await payWith(page, method);
}

/** A card that is stored, by its last digits. */
export async function chooseCard(page: Page, ending: string, code?: string): Promise<void> {
  await inView(page, 'kelda-bill-pay').getByLabel(`**** ${ending}`).check();
  if (code) await inView(page, '#cvvCode').fill(code);
  await inView(page, '#continueToPayBill').click();
}

/** `more`: fields that only some countries ask for, by their id. */
export async function typeNewCard(page: Page, card: NewCard, more: Record<string, string> = {}): Promise<void> {
  await inView(page, '#addNewCard').check();
  await fillCardForm(page, card, more);
}

interface NewCard {
  number: string;
  code: string;
}

/** The form is there already: the customer has no card to choose. */
export async function fillCardForm(
  page: Page,
  { number, code }: NewCard,
  more: Record<string, string> = {},
): Promise<void> {
  const fields = { cardNumber: number, expDate: '1230', cvc: code, nameOnCard: 'Ana Morales', ...more };
  for (const [id, text] of Object.entries(fields)) await inView(page, `#${id}`).fill(text);
  await inView(page, '#showVerifySection').click();
}

/** The last look before money moves. */
export const check = (page: Page): Locator => inView(page, 'kelda-verify-detail');

export const pay = (page: Page): Promise<void> => inView(page, '#showPaymentSummary').click();

/** Types a code once the overlay of the last one is gone: until then what is typed is lost. */
export async function typeCode(page: Page, code: string): Promise<void> {
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await inView(page, '#codeInput').fill(code);
}

export async function enterCode(page: Page, code: string): Promise<void> {
  await typeCode(page, code);
  await inView(page, '#verifyCodeSubmit').click();
}

/** The list takes what is typed once nothing covers it any more: hence the click. */
export async function chooseBank(page: Page, name: string): Promise<void> {
  const bank = inView(page, 'kelda-auto-complete input');
  await bank.click();
  await bank.fill(name.toLowerCase());
  await page.getByRole('option', { name }).click();
}

/** By the keyboard. The framework's button joins in a moment after the form is complete. */
export async function sendFrom(field: Locator): Promise<void> {
  const form = field.locator('xpath=ancestor::form');
  await expect(form.locator('ion-button[type=submit]').getByRole('button')).toBeEnabled();
  await field.press('Enter');
}

/** How the payment ended, as the customer reads it. */
export const result = (page: Page): Locator => inView(page, 'kelda-payment-summary');

/** The way on from the end of a payment. */
export async function goBackToStart(page: Page): Promise<void> {
  await inView(page, '#redirectToFactura').click();
  await expect(result(page)).toHaveCount(0);
}
