// Prints the packages of the browsers that the e2e tests need and this machine lacks.
import { findChromium, headlessShell, wholeBrowsers } from './chromium';

for (const names of [wholeBrowsers, [headlessShell]]) if (!findChromium(names)) console.log(names[0]);
