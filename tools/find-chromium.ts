/*
 * Prints the path that findChromium returns, or exits with code 1 if it returns none.
 */
import { findChromium } from './chromium';

const path = findChromium();
if (path) console.log(path);
process.exitCode = path ? 0 : 1;
