// Prints the packages of the browsers that the e2e tests need and this machine lacks.
import { findChromium, headlessShell, fullBrowsers } from './chromium';

for (const names of [fullBrowsers, [headlessShell]]) if (!findChromium(names)) console.log(names[0]);
