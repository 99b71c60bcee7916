import { type BrowserContext, type ConsoleMessage, type Page, test as base, expect } from '@playwright/test';
import type { CountryCode } from '@core/names/countries';
import { type Sandbox, createSandbox } from '../sandbox/server';

interface Options {
  /** Whose app the test opens: `test.use({ country: 'CO' })`. */
  country: CountryCode;
  /** The country signs in through Auth0. */
  auth0: boolean;
  /** Opens the device build, on a simulated device. */
  device: 'android' | 'ios' | undefined;
}

interface Fixtures {
  running: { sandbox: Sandbox; address: string };
  /** The test's own back ends; its pages open there by path: `page.goto('/ingresar')`. */
  sandbox: Sandbox;
  /** What the page wrote to the console as an error, and what it threw. A test fails when any is left. */
  problems: string[];
}

export const test = base.extend<Options & Fixtures>({
  country: ['PA', { option: true }],
  auth0: [false, { option: true }],
  device: [undefined, { option: true }],

  running: async ({ country, auth0, device }, use) => {
    const sandbox = createSandbox({ country, auth0, device });
    const address = await sandbox.start();
    // Any flow can be walked like that: OTHER_KINDS=1 npx playwright test …
    sandbox.state.otherKinds = Boolean(process.env['OTHER_KINDS']);
    await use({ sandbox, address });
    await sandbox.stop();
  },
  sandbox: ({ running }, use) => use(running.sandbox),
  baseURL: ({ running }, use) => use(running.address),

  problems: [
    async ({ context }, use) => {
      const problems: string[] = [];
      context.on('weberror', (thrown) => problems.push(String(thrown.error())));
      // The framework catches what the app throws, and writes it down.
      context.on('console', (message) => {
        if (message.type() === 'error' && !isProvoked(message)) problems.push(message.text());
      });
      await use(problems);
      expect(problems).toEqual([]);
    },
    { auto: true },
  ],
});

export { expect };

/**
 * Flows refuse requests and cut connections, and see what the customer is told; what they throw in the browser's place
 * says "by the flow". A file that the build lacks is a fault.
 */
function isProvoked(message: ConsoleMessage): boolean {
  const isMissingFile = message.text().includes(' 404 ') && !message.location().url.includes('/backend/');
  // The browser without a window has this to say when the app opens a second one.
  const isShell = message.text().includes("Failed to execute 'open' on 'Window': The provided callback");
  return (
    isShell ||
    (/^Failed to load resource|Failed to fetch dynamically imported module|by the flow/.test(message.text()) &&
      !isMissingFile)
  );
}

/**
 * Opens the app as a customer of the sandbox who has signed in before, on their first page. For flows that are about
 * something else than the session: it takes a third of the time of `signIn`.
 */
export async function startAs(page: Page, user: string, { remembered = false } = {}): Promise<void> {
  await page.goto(`/sandbox/enter?user=${user}&remembered=${remembered}`);
}

/** The same customer's second tab, on their first page. */
export async function openAnother(context: BrowserContext): Promise<Page> {
  const other = await context.newPage();
  await other.goto('/');
  await expect(other.getByRole('button', { name: 'Compras', exact: true }).locator('visible=true')).toBeVisible();
  return other;
}

/** Signs in by the way that a person takes: for flows about signing in or out, about a password, or on a device. */
export async function signIn(page: Page, ...who: [user: string, password?: string, how?: How]): Promise<void> {
  await page.goto('/ingresar');
  await signInHere(page, ...who);
}

interface How {
  remembered?: boolean;
}

/** By the menu of whoever is signed in. */
export async function signOut(page: Page): Promise<void> {
  // While pages change, both have the button. For a while a message may lie above it.
  await page.getByRole('button', { name: 'Mi perfil' }).locator('visible=true').last().click({ timeout: 20_000 });
  await page.getByRole('button', { name: 'CERRAR SESIÓN' }).click();
  await page.waitForURL('**/ingresar');
}

/** On the sign-in page that is open, as after a sign-out. */
export async function signInHere(
  page: Page,
  user: string,
  password = 'Kelda123!',
  { remembered = false }: How = {},
): Promise<void> {
  await page.locator('#goToLogin').click();
  // Some countries have their terms accepted first.
  const accept = page.getByRole('alertdialog').getByRole('button', { name: 'Aceptar' });
  await accept.or(page.locator('#user-text-field')).first().waitFor();
  if (await accept.isVisible()) await accept.click();
  await page.locator('#user-text-field').fill(user);
  await page.locator('#enterEmailPassButton').click();
  await page.locator('#password-input-field').fill(password);
  if (remembered) await page.locator('#rememberCheckInput').check();
  await page.locator('#enterOk').click();
}

/** In a country that signs in through Auth0. */
export async function signInAtAuth0(page: Page, user = 'elena'): Promise<void> {
  await page.goto('/ingresar');
  await page.locator('#goToLogin').click();
  await typePassword(page, user);
}

/** On Auth0's page. */
export async function typePassword(page: Page, user: string): Promise<void> {
  await page.getByLabel('Usuario').fill(user);
  await page.getByLabel('Contraseña').fill('Kelda123!');
  await page.getByRole('button', { name: 'Continuar' }).click();
}

/** From now on the worker stands before the network, as on all visits but the first. Needs `serviceWorkers: 'allow'`. */
export async function withServiceWorker(page: Page): Promise<void> {
  await page.waitForURL(openSession);
  await page.evaluate(() => navigator.serviceWorker.ready);
  await page.reload();
}

/** Whoever has one account is led on to its first tab. */
export const openSession = /\/(movil|residencial|mis-servicios)/;

/** A sign-up ends with the question for an identity document, which can wait. */
export async function skipDocument(page: Page): Promise<void> {
  await page.waitForURL('**/asociar');
  await page.locator('#wcSkip').click();
}

/** The operator's network recognises the line, and lets its customer in without a password. Not in every country. */
export async function enterByLine(page: Page, sandbox: Sandbox, user: string): Promise<void> {
  sandbox.state.mobileNetworkUser = user;
  await page.goto('/ingresar');
  await page.locator('#hePhoneLoginNotCurrentCountry').click();
  await expect(page).toHaveURL(openSession);
}
