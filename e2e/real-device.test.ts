import { connectPhone, nativeCalls } from './device-bridge';
import { expect, openSession, signIn, test } from './app';

test.use({ device: 'android' });

test('the app starts on a phone, and signs in with a password', async ({ page }) => {
  await connectPhone(page);
  await signIn(page, 'ana@kelda.test');
  await expect(page).toHaveURL(openSession);
  expect(await nativeCalls(page, 'SplashScreen.hide')).toHaveLength(1);
});
