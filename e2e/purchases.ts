import { type Locator, type Page, expect } from '@playwright/test';

/** Finds visible elements only: pages that the user has left stay in the document, hidden. */
export const inView = (page: Page, selector: string): Locator => page.locator(`${selector}:visible`);

/** Finds the progress bar that is shown while the data of the next page load. */
export const loadingBar = (page: Page): Locator => page.locator('kelda-waiting .bar');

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

/** Presses "Compartir" at the first package that can be shared. The tab "Compras" has to be open. */
export async function shareOffer(page: Page): Promise<void> {
  const catalogue = inView(page, 'kelda-recharge-type');
  await catalogue.getByRole('button', { name: 'Paquetes semanales y mensuales' }).click();
  await catalogue
    .getByRole('button', { name: /Compartir/ })
    .first()
    .click();
}

/** Chooses a payment method by the first words of its name. */
export async function choosePaymentMethod(page: Page, method: string): Promise<void> {
  await inView(page, 'kelda-choose-payment-method')
    .getByRole('button', { name: new RegExp(`^${method}`) })
    .click();
}

/** Starts to pay the whole bill, up to the choice of the payment method. */
export async function startBillPayment(page: Page): Promise<void> {
  await openTab(page, 'Facturación');
  await inView(page, '#payBill').click();
}

export async function startBillPaymentWith(page: Page, method: string): Promise<void> {
  await startBillPayment(page);
  await choosePaymentMethod(page, method);
}

/** Chooses a stored card by its last digits, and continues. */
export async function chooseCard(page: Page, ending: string, code?: string): Promise<void> {
  await inView(page, 'kelda-bill-pay').getByLabel(`**** ${ending}`).check();
  if (code) await inView(page, '#cvvCode').fill(code);
  await inView(page, '#continueToPayBill').click();
}

/** Enters a new card in place of a stored one. `more` contains values for the additional fields of a country, by id. */
export async function typeNewCard(page: Page, card: NewCard, more: Record<string, string> = {}): Promise<void> {
  await inView(page, '#addNewCard').check();
  await fillCardForm(page, card, more);
}

interface NewCard {
  number: string;
  code: string;
}

/** Expiry of a new card, as it is typed: December, four years from now. */
export const futureExpiry = `12${String(new Date().getFullYear() + 4).slice(-2)}`;

/** Fills in the card form, and continues. The form is already open if the customer has no stored card. */
export async function fillCardForm(
  page: Page,
  { number, code }: NewCard,
  more: Record<string, string> = {},
): Promise<void> {
  const fields = { cardNumber: number, expDate: futureExpiry, cvc: code, nameOnCard: 'Ana Morales', ...more };
  for (const [id, text] of Object.entries(fields)) await inView(page, `#${id}`).fill(text);
  await inView(page, '#showVerifySection').click();
}

/** Finds the check: the page "Verificación", the last step before paying. */
export const checkStep = (page: Page): Locator => inView(page, 'kelda-verify-detail');

export const pay = (page: Page): Promise<void> => inView(page, '#showPaymentSummary').click();

/**
 * Types a one-time code, a PIN or the number of a wallet account. Waits until the overlay is gone, because typing is
 * ignored before that.
 */
export async function typeCode(page: Page, code: string): Promise<void> {
  await expect(page.locator('ion-loading')).toHaveCount(0);
  await inView(page, '#codeInput').fill(code);
}

export async function enterCode(page: Page, code: string): Promise<void> {
  await typeCode(page, code);
  await inView(page, '#verifyCodeSubmit').click();
}

/** Chooses a bank. The click waits until nothing covers the field: typing is ignored before that. */
export async function chooseBank(page: Page, name: string): Promise<void> {
  const bank = inView(page, 'kelda-auto-complete input');
  await bank.click();
  await bank.fill(name.toLowerCase());
  await page.getByRole('option', { name }).click();
}

/** Submits a form with the Enter key. Waits for its button, which is enabled a moment after the form is complete. */
export async function submitWithEnter(field: Locator): Promise<void> {
  const form = field.locator('xpath=ancestor::form');
  await expect(form.locator('ion-button[type=submit]').getByRole('button')).toBeEnabled();
  await field.press('Enter');
}

/** Finds the summary, which tells the customer the outcome of a payment. */
export const summaryStep = (page: Page): Locator => inView(page, 'kelda-payment-summary');

/** Leaves the summary by its button "VOLVER AL INICIO". */
export async function goBackToStart(page: Page): Promise<void> {
  await inView(page, '#redirectToFactura').click();
  await expect(summaryStep(page)).toHaveCount(0);
}
