import { defineConfig } from '@playwright/test';
import { findChromium, hasWebKit } from './tools/browsers';

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true };
const walks = 'walks/*.test.ts';
const webkit = 'webkit/*.test.ts';

/**
 * Configuration of the flows in e2e/. Each test starts its own sandbox (see e2e/app.ts), so that tests can run in
 * parallel.
 */
export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.test.ts',
  fullyParallel: true,
  workers: process.env['CI'] ? 6 : undefined,
  forbidOnly: Boolean(process.env['CI']),
  // A flow that fails only because the machine is busy passes the retry, and is listed as flaky.
  retries: process.env['CI'] ? 1 : 0,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: process.env['CI'] ? [['list']] : [['list'], ['html', { open: 'never' }]],
  use: {
    locale: 'es-CO',
    // Block the service worker, because it would fetch the whole app in every test. Tests that need it, such as those
    // of a lost connection, allow it.
    serviceWorkers: 'block',
    // Record a trace only on a retry, because recording takes a tenth of a test's time. `--trace on` records every run.
    trace: 'on-first-retry',
    // Switch off animations, because they are half of the drawing work. Tests of taps during a page transition switch
    // them on.
    reducedMotion: 'reduce',
    launchOptions: {
      executablePath: findChromium(),
      args: [
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-gpu',
        '--disable-quic',
        '--disable-sync',
      ],
    },
  },
  // A flow that hardly differs between phone and desktop runs at one size only, and has the tag of that size.
  projects: [
    { name: 'phone', testIgnore: [walks, webkit], grepInvert: /@desktop/, use: phone },
    {
      name: 'desktop',
      testIgnore: [walks, webkit],
      grepInvert: /@phone/,
      use: { viewport: { width: 1280, height: 800 } },
    },
    // Simulated customers who pay by every method while something goes wrong. `npm test` runs a fixed selection of
    // these walks, `npm run walks` runs all.
    { name: 'walks', testMatch: walks, use: phone },
    // The main paths in the browser engine of iPhones. Systems without it leave them out, but CI needs them.
    ...(process.env['CI'] || hasWebKit() ? [{ name: 'webkit', testMatch: webkit, workers: 1, timeout: 240_000 }] : []),
  ],
});
