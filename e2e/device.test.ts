/*
 * Runs the app on a simulated Android device and checks the sign-in with Google and the lock by
 * fingerprint or face. The tests steer the device through `setDevice` and `window.keldaDevice`,
 * move the page's clock to simulate an absence, and then read what the app did from the device's
 * calls, from `localStorage` and from the page. An absence runs from `pause` to `resume` or to a
 * new load of the page. Settings for the prompt must be in place before the app resumes or starts,
 * because it may ask for the finger at that moment.
 */
import type { Page } from '@playwright/test';
import type { SimulatedDevice } from '@platform/simulated/simulated-device';
import type { Sandbox } from '../sandbox/server';
import { auth0Settings } from '../sandbox/sign-in/auth0';
import type { Customer } from '../sandbox/world/customers';
import { expect, signedInUrl, signIn, signOut, test } from './app';
import { setDevice } from './simulated-device';

test.use({ device: 'android' });

/**
 * Pairs each call with its first argument. The list starts afresh with a new load of the page,
 * which the counts of prompts below rely on.
 */
const calls = (page: Page, facility: string) =>
  page.evaluate(
    (name) =>
      window.keldaDevice?.calls.filter((call) => call.facility === name).map(({ call, args }) => [call, args[0]]),
    facility,
  );
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key);
const google = (page: Page) => page.getByRole('button', { name: 'google' });
const activate = (page: Page) => page.locator('#biometricVerificationActivateButton');

test('signs in with Google, sets up the fingerprint lock, and signs out of Google with the app', async ({ page }) => {
  await page.goto('/ingresar');
  await google(page).click();
  await expect(page.getByText('Accede ahora con tu huella dactilar')).toBeVisible();

  // With a refusal, the setup page must stay open and `isBiometricsEnabled` must stay unset, so
  // that the user can try again.
  await setDevice(page, { biometricRefusal: -108 });
  await activate(page).click();
  await expect.poll(() => stored(page, 'isFromBiometrics')).toBe('true');
  expect(await stored(page, 'isBiometricsEnabled')).toBeNull();
  await expect(activate(page)).toBeVisible();

  await page.evaluate(() => delete window.keldaDevice?.biometricRefusal);
  await activate(page).click();
  await expect(page).toHaveURL(signedInUrl);
  expect(await stored(page, 'isBiometricsEnabled')).toBe('true');

  await signOut(page);
  expect(await calls(page, 'social accounts')).toEqual([
    ['signIn', 'google'],
    ['signOut', 'google'],
  ]);
});

test('leads a user without biometrics to the phone’s settings, and offers the lock afterwards', async ({ page }) => {
  await page.goto('/ingresar');
  await setDevice(page, { biometricKind: 'notSetUp' });
  await google(page).click();
  await expect(page.getByText('Accede ahora por biométricos')).toBeVisible();
  await activate(page).click();
  await page.getByRole('button', { name: 'Configurar' }).click();
  await expect.poll(() => calls(page, 'settings')).toEqual([['open', 'security']]);

  // The app checks the phone again when it resumes. The first time it finds nothing new and offers
  // to skip; the second time it finds a face and offers that lock.
  await page.evaluate(() => window.keldaDevice?.resume());
  await expect(page.getByRole('button', { name: 'Saltar' })).toBeVisible();
  await setDevice(page, { biometricKind: 'face' });
  await page.evaluate(() => window.keldaDevice?.resume());
  await expect(page.getByText('Accede ahora por reconocimiento facial')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Saltar' })).toBeHidden();
  await page.locator('#biometricVerificationSkipButton').click();
  await expect(page).toHaveURL(signedInUrl);
  // Skipping stores `'false'`, which differs from the null of a user who hasn't chosen yet.
  expect(await stored(page, 'isBiometricsEnabled')).toBe('false');
});

test('refuses an unknown Google user, signs them out of Google, and allows a password', async ({ page }) => {
  await page.goto('/ingresar');
  await setDevice(page, { socialAccount: { email: 'nadie@kelda.test', token: 't' } });
  await google(page).click();
  await expect(page.getByText('No pudimos iniciar sesión con Google. Por favor')).toBeVisible();
  expect(await calls(page, 'social accounts')).toEqual([
    ['signIn', 'google'],
    ['signOut', 'google'],
  ]);
  expect(await stored(page, 'userType')).toBeNull();
  await signIn(page, 'ana@kelda.test');
  await expect(page).toHaveURL(signedInUrl);
});

test.describe('an app with a fingerprint lock', { tag: '@phone' }, () => {
  const prompts = async (page: Page) => (await calls(page, 'biometrics'))?.length;
  const services = (page: Page) => page.getByRole('button', { name: 'Pospago' });
  /** Whether the lock covers the pages, so that a tap can't reach them. */
  const isCovered = (page: Page) =>
    page.evaluate(async () => {
      // Waits for a frame so that the last change is laid out. Then the topmost element at the
      // point decides: if it isn't inside a page of the outlet, something lies over the pages.
      await new Promise(requestAnimationFrame);
      return !document.elementFromPoint(100, 100)?.closest('ion-router-outlet > .ion-page');
    });

  const signInAtAuth0 = async (page: Page, sandbox: Sandbox) => {
    await page.goto('/ingresar');
    const elena = sandbox.state.customer('elena@kelda.test') as Customer;
    const issuer = { iss: '', aud: auth0Settings('').AUTH0_CLIENT_ID ?? '', sub: elena.uuid, nonce: '' };
    const tokens = sandbox.state.tokens.openSession(elena, 'username-password', true, issuer) as Record<string, string>;
    const { IdToken: idToken, AccessToken: accessToken, RefreshToken: refreshToken } = tokens;
    // The device returns these tokens as the result of the sign-in, so they must be set before the
    // click that starts it.
    await setDevice(page, { signIn: { idToken, accessToken, refreshToken } });
    await page.locator('#goToLogin').click();
  };

  for (const auth0 of [false, true]) {
    test.describe(auth0 ? 'with Auth0' : 'without Auth0', () => {
      test.use({ auth0, country: auth0 ? 'SV' : 'PA' });

      // The limit lies between the one minute that opens at once and the six that ask. With both
      // kinds of sign-in, the five rows make ten tests.
      for (const [absence, minutes, isAsked] of [
        ['left it for', 1, false],
        ['left it for', 6, true],
        // Test an absence of 90 minutes, too, because the session's token expires in this time.
        ['left it for', 90, true],
        // Test a closed app, too: the operating system may close it while the user pays in their bank's app.
        ['closed it for', 1, false],
        ['closed it for', 6, true],
      ] as const) {
        const end = isAsked ? 'asks for the finger once, before it shows anything,' : 'opens at once';
        test(`${end} after its user has ${absence} ${minutes} min`, async ({ page, sandbox }) => {
          const now = Date.now();
          // Starts the page's clock in the past, so that setting it to `now` later makes up the
          // absence. For 6 minutes it starts 360,000 ms early.
          await page.clock.install({ time: now - minutes * 60_000 });
          if (minutes > 60) sandbox.state.tokens.lifetime = 240;
          await (auth0 ? signInAtAuth0(page, sandbox) : signIn(page, 'elena@kelda.test'));
          await expect(services(page)).toBeVisible();
          sandbox.state.tokens.lifetime = 3600;
          // Switches the lock on without the setup page. `pause` marks the start of the absence,
          // so it must come before the clock moves.
          await page.evaluate(() => {
            localStorage.setItem('isBiometricsEnabled', 'true');
            window.keldaDevice?.pause();
          });

          await page.clock.setSystemTime(now);
          if (absence === 'closed it for') {
            await page.addInitScript(() => {
              // A closed app starts with a new device object, so the setting must be there as soon
              // as the object is assigned to `window`. The setter below adds it at that moment;
              // `setDevice` after `goto` could come too late for the first prompt.
              const value = (device: SimulatedDevice) => Object.assign(device, { biometricRefusal: 'open' });
              let found: SimulatedDevice | undefined;
              Object.defineProperty(window, 'keldaDevice', { get: () => found, set: (made) => (found = value(made)) });
            });
            await page.goto('/');
          } else {
            await setDevice(page, { biometricRefusal: 'open' });
            await page.evaluate(() => window.keldaDevice?.resume());
          }
          if (isAsked) {
            // Checked once, without polling, because the pages must be covered from the start.
            expect(await isCovered(page)).toBe(true);
            await expect.poll(() => prompts(page)).toBe(1);
            // Close the locked app once more: that doesn't count as presence.
            if (absence === 'closed it for') await page.goto('/');
            await expect.poll(() => prompts(page)).toBe(1);
            expect(await isCovered(page)).toBe(true);
            // The prompt was left open until now; clearing the refusal lets it succeed.
            await setDevice(page, { biometricRefusal: undefined });
          }
          await expect.poll(() => isCovered(page)).toBe(false);
          await expect(services(page)).toBeVisible();
          await services(page).click();
          await expect(page).toHaveURL('/movil/facturacion');
          // Counted again at the end, because neither the unlock nor the next page may cause a
          // second prompt.
          expect(await prompts(page)).toBe(isAsked ? 1 : 0);
        });
      }
    });
  }

  for (const isClosed of [false, true])
    test(`explains the end of the session if no fingerprint is left${isClosed ? ', also at a start' : ''}`, async ({
      page,
    }) => {
      await page.clock.install();
      await signIn(page, 'elena@kelda.test');
      await expect(services(page)).toBeVisible();
      await page.evaluate(() => {
        localStorage.setItem('isBiometricsEnabled', 'true');
        window.keldaDevice?.pause();
      });
      await page.clock.fastForward('10:00');
      const without = { biometricKind: 'notSetUp', biometricRefusal: -106 } as const;
      if (isClosed) {
        await page.addInitScript((facts) => {
          let found: SimulatedDevice | undefined;
          const set = (made: SimulatedDevice) => (found = Object.assign(made, facts));
          Object.defineProperty(window, 'keldaDevice', { get: () => found, set });
        }, without);
        await page.goto('/');
      } else {
        await setDevice(page, without);
        await page.evaluate(() => window.keldaDevice?.resume());
      }
      const reason = page.getByRole('alertdialog');
      await expect(reason).toContainText('no tiene una huella o un rostro registrado');
      await reason.getByRole('button', { name: 'Configurar' }).click();
      await expect.poll(() => calls(page, 'settings')).toEqual([['open', 'security']]);
      await expect(page.locator('#user-text-field')).toBeVisible();
    });

  test('remembers that a user has chosen the lock after another user has done so, too', async ({ page }) => {
    const enter = async (user: string) => {
      await setDevice(page, { socialAccount: { email: `${user}@kelda.test`, token: 't' } });
      await google(page).click();
      await expect(activate(page)).toBeVisible();
      return stored(page, 'isBiometricsEnabled');
    };
    await page.goto('/ingresar');
    // The second user must start with null although the first has just chosen the lock, and the
    // first must find `'true'` again afterwards. So the choice belongs to a user, not to the
    // phone.
    for (const user of ['ana', 'bruno']) {
      expect(await enter(user)).toBeNull();
      await activate(page).click();
      await signOut(page);
    }
    expect(await enter('ana')).toBe('true');
  });

  test('asks for the finger once it is visible, also after a start in the background or a change of the clock', async ({
    page,
  }) => {
    await page.clock.install();
    await signIn(page, 'elena@kelda.test');
    await expect(services(page)).toBeVisible();
    await page.evaluate(() => localStorage.setItem('isBiometricsEnabled', 'true'));

    // Ten minutes pass while the app is in the background. The phone's clock shows only one, because it was set back.
    await page.evaluate(() => window.keldaDevice?.pause());
    // The page's clock moves 1 minute on and the device's clock is set back by 9, so the true
    // absence is 1 + 9 = 10 minutes and the lock must ask.
    await page.clock.setSystemTime(Date.now() + 60_000);
    await setDevice(page, { clockSetBy: -9 * 60_000 });
    await page.evaluate(() => window.keldaDevice?.resume());
    await expect.poll(() => prompts(page)).toBe(1);

    await setDevice(page, { clockSetBy: 0 });
    await page.evaluate(() => window.keldaDevice?.pause());
    await page.clock.fastForward('10:00');
    await page.addInitScript(() => {
      // Makes the app start hidden. Without `configurable`, the later change to visible would
      // throw.
      Object.defineProperty(document, 'hidden', { value: true, configurable: true });
    });
    await page.goto('/');
    // A prompt that must not come can't be awaited, so the app gets a second in which it could
    // wrongly ask.
    await page.waitForTimeout(1000);
    expect(await prompts(page)).toBe(0);
    // Changing the property fires no event, so the test sends the one that a browser would send.
    await page.evaluate(() => {
      Object.defineProperty(document, 'hidden', { value: false });
      document.dispatchEvent(new Event('visibilitychange'));
    });
    await expect(services(page)).toBeVisible();
    expect(await prompts(page)).toBe(1);
  });
});
