import { defineConfig } from '@playwright/test';
import { findChromium } from './tools/chromium';

const phone = { viewport: { width: 390, height: 844 }, hasTouch: true };
const walks = 'walks/*.test.ts';

/** Each test starts a sandbox of its own (see e2e/app.ts), so that they run side by side. */
export default defineConfig({
  testDir: 'e2e',
  testMatch: '**/*.test.ts',
  fullyParallel: true,
  workers: process.env['CI'] ? 6 : undefined,
  forbidOnly: Boolean(process.env['CI']),
  // A flow that fails on a busy machine alone is listed as flaky.
  retries: process.env['CI'] ? 1 : 0,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: process.env['CI'] ? [['list']] : [['list'], ['html', { open: 'never' }]],
  use: {
    locale: 'es-CO',
    // It fetches the whole app in every test. Flows about a lost connection allow it.
    serviceWorkers: 'block',
    // Writing one takes a tenth of the time; `--trace on` asks for it.
    trace: 'on-first-retry',
    // Half of what is drawn is motion. Flows about taps while a page changes ask for it: "no-preference".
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
  // A flow that differs little between the two is walked at one size: it has the tag of that.
  projects: [
    { name: 'phone', testIgnore: walks, grepInvert: /@desktop/, use: phone },
    { name: 'desktop', testIgnore: walks, grepInvert: /@phone/, use: { viewport: { width: 1280, height: 800 } } },
    // Customers who pay in every way: a fixed part of it, or all (`npm run walks`).
    { name: 'walks', testMatch: walks, use: phone },
  ],
});
