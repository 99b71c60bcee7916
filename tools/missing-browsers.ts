// Prints the names of the packages with the browsers that the e2e tests need, if they aren't installed.
import { findChromium, findProgram, headlessShell, fullBrowsers, webKitPrograms } from './browsers';

for (const names of [fullBrowsers, [headlessShell]]) if (!findChromium(names)) console.log(names[0]);
for (const [program, name] of Object.entries(webKitPrograms)) if (!findProgram(program)) console.log(name);
