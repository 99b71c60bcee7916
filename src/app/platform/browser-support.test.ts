/*
 * Runs sample user agents through both functions and compares name and support as one pair.
 */
import { expect, test } from 'vitest';
import { browserNameOf, isSupportedBrowser } from './browser-support';

const chromium =
  'Mozilla/5.0 (Linux; Android 10) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0 Mobile Safari/537.36';

// Name and support are judged separately: the UC Browser sample is still named "chrome", and
// "Edge/18" passes because the minimum of 79 applies to "EdgA" alone.
test.each([
  [chromium, 'chrome', true],
  [`${chromium} EdgA/78.0.1`, 'edge-chromium', false],
  [`${chromium} EdgA/79.0`, 'edge-chromium', true],
  [`${chromium} UCBrowser/13.4`, 'chrome', false],
  [`${chromium} Edge/18.17763`, 'edge', true],
  ['Mozilla/5.0 (iPhone) AppleWebKit/605.1.15 Version/17.0 Mobile/15E148 Safari/604.1', 'safari', true],
])('names the browser and says whether the app supports it: %s', (userAgent, name, isSupported) => {
  expect([browserNameOf(userAgent), isSupportedBrowser(userAgent)]).toEqual([name, isSupported]);
});
