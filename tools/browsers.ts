import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/**
 * Name of a browser that runs without a window. The e2e tests take a fifth less time in it than in complete browsers.
 */
export const headlessShell = 'chromium-headless-shell';

/**
 * Names of complete browsers. Some e2e tests need one, because the headless shell lacks features such as the
 * back/forward cache.
 */
export const fullBrowsers = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/**
 * Returns the path of the browser for the e2e tests: the one in `CHROMIUM_PATH` or, if that isn't set, the first
 * installed one of `names`. To use Playwright's option `--headed`, set `CHROMIUM_PATH` to a complete browser, because
 * the headless shell can't open a window.
 */
export function findChromium(names = [headlessShell, ...fullBrowsers]): string | undefined {
  const named = process.env['CHROMIUM_PATH'];
  return named && isExecutable(named) ? named : findProgram(...names);
}

/**
 * Programs with which the tests in e2e/webkit control WebKit, the engine of Safari, with the names of their packages.
 */
export const webKitPrograms = { WebKitWebDriver: 'webkit2gtk-driver', Xvfb: 'xvfb' };

export const hasWebKit = (): boolean => Object.keys(webKitPrograms).every((name) => findProgram(name));

/** Returns the path of the first installed program of `names`. */
export function findProgram(...names: string[]): string | undefined {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find(isExecutable);
}

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
