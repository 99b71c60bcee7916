/*
 * Checks how customers link home accounts and lines to their profile and remove them again, in
 * several countries and with failing or lost answers. A home account is linked by the data in its
 * form, a line by a code sent to it. The page shows what the user sees, while the sandbox's log
 * shows how many requests were sent and its state shows which accounts are left. Most faults
 * strike once, so that the next attempt in the same test can succeed.
 */
import type { Page } from '@playwright/test';
import type { CountryCode } from '@core/names/countries';
import { DiallingCode } from '../src/app/core/names/countries';
import { expect, signIn, signInAtAuth0, startAs, test } from './app';

const added = 'El nuevo servicio ha sido agregado.';

/**
 * The kind becomes part of the button's id: 'Fijo' gives #onFijoClickBtn. Each call signs in, so
 * use it only at the start of a test.
 */
async function openForm(page: Page, kind: 'Movil' | 'Fijo'): Promise<void> {
  await startAs(page, 'elena@kelda.test');
  await page.locator('#addServices').click();
  await page.locator(`#on${kind}ClickBtn`).click();
}

/** Opens an account from the list by its number. */
async function openAccount(page: Page, number: string): Promise<void> {
  // Waiting for the number in the title matters, because callers go on to click that title.
  await page.getByRole('button', { name: number }).click();
  await expect(page.locator('#openAccountsNoHeaderTitle:visible')).toContainText(number);
}

/**
 * The keys are the ids of the fields that the form has in that country, and the test types the
 * values in this order. Dates are given as bare digits.
 */
const homeData: Partial<Record<CountryCode, Record<string, string>>> = {
  PA: { documentNumberAddService: '8-123-456', subscriberNumberAddService: '552001' },
  GT: { documentNumberNotColumbiaNotCurrentCountry: '772001', annexNotColumbiaNotCurrentCountry: '1' },
  BO: { documentNumberAddService: '8-123-456', dobNotColumbiaNotCurrentCountry: '15031980' },
  CO: { documentNumberAddService: '8-123-456', expirationNotColumbiaNotCurrentCountry: '20052031' },
};
/**
 * Without the dialling code, which the test puts in front when it checks where the code was sent:
 * '61234567' is expected as the dialling code of PA, a space and the number.
 */
const lines: Partial<Record<CountryCode, string>> = {
  PA: '61234567',
  GT: '51234567',
  BO: '71234567',
  CO: '3001234567',
};

/**
 * The empty list leaves the test for PA without a tag.
 */
const sizes = { PA: [], GT: '@phone', BO: '@desktop', CO: '@phone' };
for (const country of ['PA', 'GT', 'BO', 'CO'] as const) {
  const size = sizes[country];
  test.describe(country, () => {
    test.use({ country });

    test('links a home account and a line, and opens both', { tag: size }, async ({ page, sandbox }) => {
      await openForm(page, 'Fijo');
      for (const [id, text] of Object.entries(homeData[country] ?? {})) {
        // Type key by key, so that a field which reacts to keystrokes gets them.
        await page.locator(`#${id}`).pressSequentially(text);
      }
      await page.locator('#addResidentialAccount').dblclick();
      await expect(page.getByText(added)).toBeVisible();
      // A double click must link the account once. Count after the success message, when a second
      // request would have been sent as well.
      expect(sandbox.requests.to('/users/me/accounts/home')).toHaveLength(1);

      const line = lines[country] ?? '';
      await page.locator('#addServices').click();
      await page.locator('#onMovilClickBtn').click();
      await page.locator('#lineNumber').fill(line);
      await page.locator('#addMobileAccountBtn').dblclick();
      await expect(page.locator('#codeDestination')).toContainText(`${DiallingCode[country]} ${line}`);
      expect(sandbox.requests.to('/users/me/accounts/mobile')).toHaveLength(1);
      await page.locator('#otpInput').fill('123456');
      await page.locator('#onVerifyBtn').click();
      await expect(page.getByText(added)).toBeVisible();

      await openAccount(page, line);
      // The title of the open account also opens the list for switching, here from the line to the
      // home account linked above.
      await page.locator('#openAccountsNoHeaderTitle:visible').click();
      await page.locator('ion-modal').getByRole('button', { name: '820014417' }).click();
      await expect(page).toHaveURL(/\/residencial\//);
    });
  });
}

test('keeps the typed data after a refusal and a lost answer, and leads back to the list', async ({
  page,
  sandbox,
}) => {
  await openForm(page, 'Fijo');
  const document = page.locator('#documentNumberAddService');
  const subscriber = page.locator('#subscriberNumberAddService');
  await document.fill('8-123-456');
  // The sandbox refuses this number, and the next one is accepted.
  await subscriber.fill('999999');
  await page.locator('#addResidentialAccount').click();
  await expect(page.getByRole('alert')).toContainText('No hemos podido asociar tus cuentas');
  await expect(document).toHaveValue('8-123-456');

  await subscriber.fill('552001');
  sandbox.faults.add({ path: '/accounts/home', drop: 'answer', times: 1 });
  await page.locator('#addResidentialAccount').click();
  // The refused request is the first of the two, and the one whose answer is lost is the second.
  await expect.poll(() => sandbox.requests.to('/users/me/accounts/home')).toHaveLength(2);
  await expect(page.locator('ion-loading')).toHaveCount(0);
  // Checked after the overlay has gone, when the app has finished dealing with the lost answer.
  await expect(subscriber).toHaveValue('552001');

  await page.locator('#onMovilClickBtn').click();
  await page.locator('#lineNumber').fill('61234567');
  sandbox.faults.add({ path: '/accounts/mobile', drop: true, times: 1 });
  await page.locator('#addMobileAccountBtn').click();
  await expect(page.getByRole('alert')).toContainText('No pudimos enviar el código');
  await expect(page.locator('#lineNumber')).toHaveValue('61234567');
  await page.locator('#onBackPressBtn, #backClickedBtn').locator('visible=true').click();
  await expect(page.locator('#addServices')).toBeVisible();
});

test.describe('in Bolivia', () => {
  test.use({ country: 'BO' });

  test('asks for a line if the home account can only be linked through one', { tag: '@phone' }, async ({ page }) => {
    await openForm(page, 'Fijo');
    // For this document the sandbox answers that the account needs a line, and the app must then
    // show the form for lines by itself.
    await page.locator('#documentNumberAddService').fill('2222222');
    await page.locator('#dobNotColumbiaNotCurrentCountry').pressSequentially('15031980');
    await page.locator('#addResidentialAccount').click();
    await expect(page.getByRole('alert')).toContainText('agregue la cuenta a través de tu cuenta móvil');
    await expect(page.locator('#lineNumber')).toBeVisible();
  });
});

test(
  'loads a form without fields again when the user asks for it, and leaves the other form usable',
  { tag: '@phone' },
  async ({ page, sandbox }) => {
    const home = { show: true, label: 'Hogar' };
    // Each answer serves one load of the form. The first has a home form without fields, the
    // second adds a usable form for lines, and the third load gets the sandbox's own answer.
    const answer = (config: object) =>
      sandbox.faults.add({ path: '/secondary-account-link/', body: { config }, times: 1 });
    answer({ actions: { home }, forms: [{ homeForm: { service: null } }] });
    await startAs(page, 'elena@kelda.test');
    await page.locator('#addServices').click();
    await expect(page.getByRole('alert')).toContainText('Hubo un error');
    const forms = [{ mobileForm: { msisdn: { show: true } }, homeForm: { service: null } }];
    answer({ actions: { home, mobile: { show: true } }, forms });
    const retry = page.getByRole('button', { name: 'INTENTAR DE NUEVO' });
    await retry.click();
    // The form for lines works although the home form is still broken, and the error returns only
    // when the user opens the home form.
    await page.locator('#onMovilClickBtn').click();
    await expect(page.locator('#lineNumber')).toBeVisible();
    await page.locator('#onFijoClickBtn').click();
    await expect(page.getByRole('alert')).toContainText('Hubo un error');
    await retry.click();
    await page.locator('#onFijoClickBtn').click();
    await expect(page.locator('#documentNumberAddService')).toBeVisible();
    await expect(page.getByRole('alert')).toHaveCount(0);
  },
);

test('removes another account and the open one, even if an answer is lost', async ({ page, sandbox }) => {
  // The name may be a part of the label, so 'Hogar' finds "Hogar Triple". The confirming button
  // needs an exact match, or "Eliminar Hogar" would match it as well.
  const remove = async (name: string) => {
    await page
      .locator('ion-modal')
      .getByRole('button', { name: `Eliminar ${name}` })
      .click();
    await page.getByRole('button', { name: 'ELIMINAR', exact: true }).click();
  };
  // A function, because the list must be read anew after each removal.
  const others = () => sandbox.state.customer('elena')?.linked.map(({ account }) => account.displayLabel);
  await signIn(page, 'elena@kelda.test');
  await openAccount(page, '65512503');
  await page.locator('#openAccountsNoHeaderTitle:visible').click();
  await page.locator('#editAccounts').click();

  sandbox.faults.add({ path: '/billingaccounts/', status: 500, times: 1 });
  await remove('Hogar');
  await page.getByText('En este momento no podemos eliminar la cuenta').waitFor();
  await page.getByRole('button', { name: 'OK' }).click();
  expect(others()).toContain('Hogar Triple');

  // This time the removal takes effect but the app isn't told, and the account must vanish from
  // the list all the same.
  sandbox.faults.add({ path: '/billingaccounts/', drop: 'answer', times: 1 });
  await remove('Hogar');
  await expect(page.locator('#deleteAccountHomeServices')).toHaveCount(0);
  // The button that was pressed is gone, so the focus must move to a place that still exists.
  await expect(page.locator('ion-modal').getByRole('heading', { name: 'Mis Cuentas' })).toBeFocused();
  expect(others()).not.toContain('Hogar Triple');

  // This is the account that is open, so the app has to leave it for the list.
  await remove('Control');
  await expect(page).toHaveURL(/\/mis-servicios$/);
  await expect(page.locator('[id^=openAccounts]')).toHaveCount(4);
  // The browser's history must not lead back into the removed account.
  await page.goBack();
  await expect(page).toHaveURL(/\/mis-servicios$/);
  // Load everything again, to see that the four accounts are not just what the page remembered.
  await page.reload();
  await expect(page.locator('[id^=openAccounts]')).toHaveCount(4);
});

test.describe('in Paraguay', () => {
  test.use({ country: 'PY' });

  test(
    'accepts a number with or without its leading zero, and sends one code at a time',
    { tag: '@phone' },
    async ({ page, sandbox }) => {
      // In Paraguay, users accept the terms first.
      await page.addLocatorHandler(page.getByRole('button', { name: 'Aceptar', exact: true }), (button) =>
        button.click(),
      );
      await startAs(page, 'ana@kelda.test');
      // Works only while an account is open, because it starts from that account's title.
      const openFromDrawer = async () => {
        await page.locator('#openAccountsNoHeaderTitle:visible').click();
        await page.locator('#addMobileOrHomeAccountMobile').click();
      };
      const askForCode = async (line: string) => {
        await page.locator('#lineNumber').fill(line);
        await page.locator('#addMobileAccountBtn').click();
      };
      await openFromDrawer();
      await page.locator('#onBackPressBtn').click();
      await expect(page).toHaveURL(/\/movil\//);

      await openFromDrawer();
      await askForCode('0981234567');
      // The leading zero is dropped behind the dialling code: 0981234567 becomes 595 981234567.
      await expect(page.locator('#codeDestination')).toContainText('595 981234567');
      await page.goBack();
      await expect(page.locator('#lineNumber')).toHaveValue('');
      // The same number again, while its first code is still pending: the app must refuse without
      // sending a second request, so the count below stays at one.
      await askForCode('0981234567');
      await page.getByText('La transacción está en curso').waitFor();
      await page.getByRole('button', { name: 'OK' }).click();
      expect(sandbox.requests.to('/users/me/accounts/mobile')).toHaveLength(1);

      // Another number, this time without the zero, does get its code.
      await askForCode('982234567');
      await page.locator('#codeDestination').waitFor();
      await page.reload();
      await expect(page).toHaveURL(/\/mis-servicios$|\/movil\//);
    },
  );
});

test.describe('in a session that was opened through Auth0', () => {
  test.use({ auth0: true, country: 'SV' });

  test(
    'removes an account, and keeps the session though its tokens can’t be renewed',
    { tag: '@phone' },
    async ({ page, sandbox }) => {
      await signInAtAuth0(page);
      await openAccount(page, '75512501');
      await page.locator('#openAccountsNoHeaderTitle:visible').click();
      await page.locator('#editAccounts').click();
      // From here on every renewal is refused for good, not just for the moment.
      sandbox.faults.add({ path: '/oauth/token', status: 403, body: { error: 'invalid_grant' } });
      // Start waiting before the removal, so that the answer can't be missed. Awaiting it at the
      // end proves that a renewal was really tried; without it the test could pass untouched by
      // the fault.
      const refused = page.waitForResponse(
        (answer) => answer.url().includes('/oauth/token') && answer.status() === 403,
      );
      await page.locator('#deleteAccountHomeServices').click();
      await page.getByRole('button', { name: 'ELIMINAR', exact: true }).click();
      await expect(page.locator('#deleteAccountHomeServices')).toHaveCount(0);
      await expect(page.locator('ion-loading, ion-alert')).toHaveCount(0);
      await expect(page.locator('ion-modal')).toContainText('Control 10 GB');
      await refused;
    },
  );
});

test('removes the user’s only account', { tag: '@phone' }, async ({ page, sandbox }) => {
  const { customers, unlinkedHome } = sandbox.state;
  // Give Hugo his one account before he signs in, so that the app loads it. It goes into both
  // lists, as his line and as a linked account.
  const hugo = customers.find(({ user }) => user === 'hugo');
  hugo?.lines.push(unlinkedHome);
  hugo?.linked.push(unlinkedHome);
  await startAs(page, 'hugo@kelda.test');
  await page.locator('#openAccountsNoHeaderTitle:visible').click();
  await page.locator('#editAccounts').click();
  await page.locator('#deleteAccountHomeServices').click();
  await page.getByRole('button', { name: 'ELIMINAR', exact: true }).click();
  // With no account left, the app must offer to add one.
  await expect(page.locator('#addAccountText')).toBeVisible();
});
