// Prints the names of the packages with the browsers that the e2e tests need, if they aren't installed.
import { findChromium, headlessShell, fullBrowsers } from './chromium';

for (const names of [fullBrowsers, [headlessShell]]) if (!findChromium(names)) console.log(names[0]);
