import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Browser without a window. The e2e tests take a fifth less time in it than in others. */
export const headlessShell = 'chromium-headless-shell';

/**
 * Complete browsers, in which some e2e tests must run: the headless shell lacks features such as the back/forward
 * cache.
 */
export const fullBrowsers = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/**
 * Finds the browser for the e2e tests: `CHROMIUM_PATH` (needed for `--headed`, which requires a window), or else the
 * first of `names` on the PATH.
 */
export function findChromium(names = [headlessShell, ...fullBrowsers]): string | undefined {
  const folders = (process.env['PATH'] ?? '').split(delimiter);
  const candidates = [
    process.env['CHROMIUM_PATH'],
    ...names.flatMap((name) => folders.map((folder) => join(folder, name))),
  ];
  return candidates.find((path) => path && isExecutable(path));
}

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
