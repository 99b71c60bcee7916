import { type BrowserContext, type ConsoleMessage, type Page, test as base, expect } from '@playwright/test';
import type { CountryCode } from '@core/names/countries';
import { type Sandbox, createSandbox } from '../sandbox/server';

interface Options {
  /** Country of the app and its back ends. A test file or group sets it with `test.use({ country: 'CO' })`. */
  country: CountryCode;
  /** Whether users sign in through Auth0. */
  auth0: boolean;
  /** Platform of the simulated device. Undefined for the web build. */
  device: 'android' | 'ios' | undefined;
}

interface Fixtures {
  running: { sandbox: Sandbox; address: string };
  /** The test's own back ends. They also serve the app: `page.goto('/ingresar')` opens it there. */
  sandbox: Sandbox;
  /** Errors that pages have logged or thrown. A test fails if this list isn't empty at its end. */
  problems: string[];
}

export const test = base.extend<Options & Fixtures>({
  country: ['PA', { option: true }],
  auth0: [false, { option: true }],
  device: [undefined, { option: true }],

  running: async ({ country, auth0, device }, use) => {
    const sandbox = createSandbox({ country, auth0, device });
    const address = await sandbox.start();
    // `MIXED_TYPES=1 npx playwright test …` runs the tests with back ends that mix up texts, numbers and booleans.
    sandbox.state.mixedTypes = Boolean(process.env['MIXED_TYPES']);
    await use({ sandbox, address });
    await sandbox.stop();
  },
  sandbox: ({ running }, use) => use(running.sandbox),
  baseURL: ({ running }, use) => use(running.address),

  problems: [
    async ({ context }, use) => {
      const problems: string[] = [];
      collectProblems(context, problems);
      await use(problems);
      expect(problems).toEqual([]);
    },
    { auto: true },
  ],
});

export { expect };

/** Adds the errors that pages log or throw to the list. Needed only for browsers that a test starts itself. */
export function collectProblems(context: BrowserContext, problems: string[]): void {
  context.on('weberror', (thrown) => problems.push(String(thrown.error())));
  // Listen to the console, too, because Angular catches errors that the app throws, and only logs them.
  context.on('console', (message) => {
    if (message.type() === 'error' && !isProvoked(message)) problems.push(message.text());
  });
}

/**
 * Whether the test itself provoked this console error: it refused a request, cut a connection, or threw an error whose
 * text contains "by the flow". A missing file of the build is always a problem.
 */
function isProvoked(message: ConsoleMessage): boolean {
  const isMissingFile = message.text().includes(' 404 ') && !message.location().url.includes('/backend/');
  // Ignore an error that the headless browser logs whenever the app opens a second window.
  const isShell = message.text().includes("Failed to execute 'open' on 'Window': The provided callback");
  return (
    isShell ||
    (/^Failed to load resource|Failed to fetch dynamically imported module|by the flow/.test(message.text()) &&
      !isMissingFile)
  );
}

/**
 * Opens the app for a customer who is already signed in, on their first page. It takes a third of the time of `signIn`:
 * use it in tests that aren't about the session.
 */
export async function startAs(page: Page, user: string, { remembered = false } = {}): Promise<void> {
  await page.goto(`/sandbox/enter?user=${user}&remembered=${remembered}`);
}

/** Opens a second browser tab for the same customer, on their first page. */
export async function openSecondTab(context: BrowserContext): Promise<Page> {
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.getByRole('button', { name: 'Compras', exact: true }).locator('visible=true')).toBeVisible();
  return other;
}

/** Signs in through the sign-in pages, for tests about sessions, passwords or devices. Other tests use `startAs`. */
export async function signIn(
  page: Page,
  ...who: [user: string, password?: string, how?: SignInOptions]
): Promise<void> {
  await page.goto('/ingresar');
  await signInHere(page, ...who);
}

interface SignInOptions {
  remembered?: boolean;
}

/** Signs out through the profile menu. */
export async function signOut(page: Page): Promise<void> {
  // Click the last profile button, because both pages have one during a page transition. Wait longer than usual,
  // because a toast may cover it.
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click({ timeout: 20_000 });
  await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
  await page.waitForURL('**/ingresar');
}

/** Signs in on the sign-in page that is already open, for example after a sign-out. */
export async function signInHere(
  page: Page,
  user: string,
  password = 'Kelda123!',
  { remembered = false }: SignInOptions = {},
): Promise<void> {
  await page.locator('#goToLogin').click();
  // In some countries, the app first asks the user to accept the terms.
  const accept = page.getByRole('alertdialog').getByRole('button', { name: 'Aceptar' });
  await accept.or(page.locator('#user-text-field')).first().waitFor();
  if (await accept.isVisible()) await accept.click();
  await page.locator('#user-text-field').fill(user);
  await page.locator('#enterEmailPassButton').click();
  await page.locator('#password-input-field').fill(password);
  if (remembered) await page.locator('#rememberCheckInput').check();
  await page.locator('#enterOk').click();
}

/** Signs in through Auth0, in a test with the option `auth0`. */
export async function signInAtAuth0(page: Page, user = 'elena'): Promise<void> {
  await page.goto('/ingresar');
  await page.locator('#goToLogin').click();
  await submitAuth0Form(page, user);
}

/** Fills in and submits the form on Auth0's sign-in page. */
export async function submitAuth0Form(page: Page, user: string): Promise<void> {
  await page.getByLabel('Usuario').fill(user);
  await page.getByLabel('Contraseña').fill('Kelda123!');
  await page.getByRole('button', { name: 'Continuar' }).click();
}

/**
 * Reloads the page once its service worker is ready, so that the service worker handles the requests, as on every visit
 * after the first. The test needs the option `serviceWorkers: 'allow'`.
 */
export async function reloadWithServiceWorker(page: Page): Promise<void> {
  await page.waitForURL(signedInUrl);
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.reload();
}

/** Matches the first page after a sign-in: the list of accounts, or the first tab if the user has a single one. */
export const signedInUrl = /\/(movil|residencial|mis-servicios)/;

/** Skips the last page of a sign-up, which asks for an identity document. */
export async function skipDocument(page: Page): Promise<void> {
  await page.waitForURL('**/asociar');
  await page.locator('#wcSkip').click();
}

/** Signs in without a password: the operator's network recognises the line. Not every country supports this. */
export async function signInByLine(page: Page, sandbox: Sandbox, user: string): Promise<void> {
  sandbox.state.mobileNetworkUser = user;
  await page.goto('/ingresar');
  await page.locator('#hePhoneLoginNotCurrentCountry').click();
  await expect(page).toHaveURL(signedInUrl);
}
