/*
 * Checks the way of a new customer from the registration form to the first signed-in page.
 * `signUp` fills in the form and leaves the page at the confirmation, whose form depends on
 * whether the user name is a phone number or an e-mail address. A sign-up by phone then leads to a
 * question for an identity document, which the second group of tests answers, skips or can't load.
 * The tests compare the page with the requests recorded by the sandbox where the number or order
 * of the requests matters.
 */
import type { Page } from '@playwright/test';
import { expect, signedInUrl, skipDocument, test } from './app';
import { inView, typeCode } from './purchases';

const password = 'Nueva123!';

/**
 * Sends the form without waiting for an answer. The caller has to wait for the confirmation that
 * it expects.
 */
async function signUp(page: Page, userName: string): Promise<void> {
  await page.goto('/registro');
  await page.locator('#firstNameSignUp').fill('Lucía');
  await page.locator('#lastNameSignUp').fill('Mora');
  await page.locator('#realEmailSignUp').fill(userName);
  await page.locator('#passwordSignUp').fill(password);
  await page.locator('#submitBtnSignUp').click();
}

test.describe('a new customer', () => {
  test('signs up by phone number, and is signed in after confirming it', async ({ page, sandbox }) => {
    await signUp(page, '61234567');
    await expect(page.locator('#codeInput')).toBeVisible();
    // A wrong code first: it must show one message, and leave the dialog ready for the right code.
    await page.locator('#codeInput').fill('000000');
    await page.locator('#verifyCodeSubmit').click();
    await expect(page.getByText('No pudimos verificar el código').locator('visible=true')).toHaveCount(1);
    await typeCode(page, '123456');
    await page.locator('#verifyCodeSubmit').click();
    await skipDocument(page);
    await expect(page).toHaveURL(signedInUrl);
    // The path also matches other requests, so only those with POST are counted. A second one
    // would mean that the wrong code or the sign-in had registered the customer again.
    expect(sandbox.requests.to('/users').filter(({ method }) => method === 'POST')).toHaveLength(1);
  });

  test('can still confirm the phone number after closing the dialog for the code', async ({ page }) => {
    await signUp(page, '61234567');
    await page.getByRole('button', { name: 'Cerrar' }).click();
    // After the dialog has been closed, the code goes into a field of the page itself, which has
    // another id than the one in the dialog.
    await page.locator('#otpInput').fill('123456');
    await page.locator('#onVerifyBtn').click();
    await skipDocument(page);
    await expect(page).toHaveURL(signedInUrl);
  });

  test('signs up by e-mail, and can sign in after confirming the address', async ({ page }) => {
    await signUp(page, 'lucia@kelda.test');
    await expect(page.locator('#emailToVerify')).toContainText('lucia@kelda.test');
    await page.locator('#onResendVerificationCode').click();
    await expect(page.getByText('Revisa tu correo electrónico')).toBeVisible();
    await page.getByRole('button', { name: 'CONTINUAR' }).last().click();
    const [{ link }] = await (await page.request.get('/sandbox/messages')).json();
    // Opens the link outside of the page, as a mail program would. The page stays where it is, and
    // the customer goes on there to sign in.
    await page.request.get(link);
    await inView(page, '#user-text-field').fill('lucia@kelda.test');
    await inView(page, '#enterEmailPassButton').click();
    await inView(page, '#password-input-field').fill(password);
    await inView(page, '#enterOk').click();
    await expect(page).toHaveURL(signedInUrl);
  });
});

test.describe('the question for an identity document after a sign-up', () => {
  test.beforeEach(async ({ page }) => {
    await signUp(page, '61234567');
    // The code is typed but not sent. Each test sends it itself, so that it can first add faults
    // that affect the next page.
    await typeCode(page, '123456');
  });

  test('adds the accounts that belong to the document', async ({ page, sandbox }) => {
    await page.locator('#verifyCodeSubmit').click();
    // This document already belongs to somebody. Its refusal must leave the form open for another
    // try.
    await page.locator('#wcDocument').fill('4015521');
    await page.locator('#wcAssociate').click();
    await expect(page.getByRole('alert')).toContainText('ya está asociado');

    await page.locator('#wcDocument').fill('8-123-456');
    // Keeps the renewal under way for 1.5 seconds, long enough for the form to be closed in the
    // meantime.
    sandbox.faults.add({ path: '/auth/refresh-token', delay: 1500 });
    await page.locator('#wcAssociate').click();
    // Close the form for identity documents before the session has new tokens. The list of accounts must wait for them,
    // because only they contain the added accounts.
    await page.locator('#wcFinish').dispatchEvent('click');
    await page.getByRole('button', { name: '820014417' }).click();
    await expect(page).toHaveURL(/\/residencial\//);
    const asked = sandbox.requests.all().map(({ url }) => url);
    // Finds the position of the first request for each path, or −1 if there is none.
    const [renewal, list] = ['/auth/refresh-token', '/uuid/'].map((part) =>
      asked.findIndex((url) => url.includes(part)),
    );
    // Rules out −1, so a renewal that never happened can't pass as an early one. The next line
    // also fails if the list was never requested, since no position is less than −1.
    expect(renewal).toBeGreaterThan(0);
    expect(renewal).toBeLessThan(list);
  });

  test('can be skipped, and doesn’t return', async ({ page }) => {
    await page.locator('#verifyCodeSubmit').click();
    await skipDocument(page);
    await expect(page).toHaveURL(signedInUrl);
    // The entries are functions, so that each navigation starts only after the previous one has
    // been checked. Going back, opening the address directly and reloading must all lead past the
    // form.
    for (const again of [() => page.goBack(), () => page.goto('/asociar'), () => page.reload()]) {
      await again();
      await expect(page).toHaveURL(signedInUrl);
      await expect(page.locator('kelda-add-document-id')).toHaveCount(0);
    }
  });

  test('can be skipped if its form fails to load', async ({ page, sandbox }) => {
    // Fails the first load and the one retry below. The customer must get past the question even
    // though the form never appeared.
    sandbox.faults.add({ path: '/components/documents.js', status: 503, times: 2 });
    await page.locator('#verifyCodeSubmit').click();
    await expect(page.getByText('No pudimos cargar el formulario')).toBeVisible();
    await page.locator('#retryAssociation').click();
    await expect(page.getByText('No pudimos cargar el formulario')).toBeVisible();
    await page.locator('#leaveAssociation').click();
    await expect(page).toHaveURL(signedInUrl);
  });
});
