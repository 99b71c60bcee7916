import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

/** Has no window to draw, and takes a fifth less time than the others. */
export const headlessShell = 'chromium-headless-shell';

/** The shell lacks some of what these do, such as keeping a page that was left for the back button. */
export const wholeBrowsers = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];

/** The browser that the flows run in: `CHROMIUM_PATH` (`--headed` wants one with a window), else the first one on the PATH. */
export function findChromium(names = [headlessShell, ...wholeBrowsers]): string | undefined {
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
