// Runs after a build. Fails if the files that load before the sign-in page can be used exceed the size limit.
import { readFileSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';

const budget = 220_000;
const folder = process.argv[2] ?? 'dist';
const read = (file: string) => readFileSync(join(folder, file), 'utf8');

/** Returns a script and all scripts that it imports, except those that it imports lazily. */
function withImports(script: string, found = new Set<string>()): Set<string> {
  // Scripts can import each other in a circle, or share an import, so a script that was already
  // found ends the search here.
  if (found.has(script)) return found;
  found.add(script);
  // The quote must directly follow "from" or "import". So `from"./a.js"` counts, while the bracket
  // in `import("./a.js")` keeps lazy scripts out.
  for (const [, imported = ''] of read(script).matchAll(/(?:from|import)\s*["']\.\/([^"']+\.js)["']/g)) {
    withImports(imported, found);
  }
  return found;
}

const page = read('index.html');
const namesIn = (pattern: RegExp) => Array.from(page.matchAll(pattern), ([, file = '']) => file);
const entries = namesIn(/<script src="([^"]+)"/g);
const scripts = [...new Set(entries.flatMap((entry) => [...withImports(entry)]))];

const weigh = (file: string) => ({ file, bytes: gzipSync(readFileSync(join(folder, file))).length });
const tables = readdirSync(join(folder, 'assets/i18n')).map((name) => weigh(`assets/i18n/${name}`));
/**
 * The tables hold the same texts for different countries, so count only the largest, as the worst
 * case. Without a start value, reduce throws if the folder is empty.
 */
const largestTable = tables.reduce((largest, table) => (table.bytes > largest.bytes ? table : largest));
const styles = namesIn(/<link rel="stylesheet" href="([^"]+)"/g);
/**
 * The scripts are already free of duplicates, so code that two entries share is weighed once.
 */
const load = [...['index.html', 'settings.json', ...styles, ...scripts].map(weigh), largestTable];
const total = load.reduce((sum, { bytes }) => sum + bytes, 0);

const kilobytes = (bytes: number) => `${(bytes / 1000).toFixed(1)} kB`;
console.log(`First load: ${kilobytes(total)} compressed, of ${kilobytes(budget)}`);
// A total of exactly 220,000 bytes still passes. Setting the exit code, instead of exiting at
// once, lets the list below be printed first.
if (total > budget) {
  console.error('What the first screen does not need must load after it. The heaviest files:');
  for (const { file, bytes } of load.sort((a, b) => b.bytes - a.bytes).slice(0, 5)) {
    console.error(`${kilobytes(bytes).padStart(10)}  ${file}`);
  }
  process.exitCode = 1;
}
