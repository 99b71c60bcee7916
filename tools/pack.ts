// Runs after a build, and joins its many small scripts into a few files. The build creates a script for each piece of
// code that several lazy pages share, so each page would otherwise wait for dozens of files.
import { createHash } from 'node:crypto';
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import { rollup } from 'rollup';
import { patchServiceWorker, replacePhrase } from './patches';

/** JavaScript file of the finished build, as the bundler's `stats.json` describes it. */
interface Script {
  /** Source file at which the bundler began this file: the app's first one, or one that is imported lazily. */
  entryPoint?: string;
  inputs: Record<string, unknown>;
  imports: { path: string; kind: string }[];
}

const folder = 'dist';
const read = (file: string) => readFileSync(join(folder, file), 'utf8');
const { outputs } = JSON.parse(read('stats.json')) as { outputs: Record<string, Script | undefined> };

/** Returns a script and all scripts that it imports, except those that it imports lazily. */
function withImports(script: string, found = new Set<string>()): Set<string> {
  if (found.has(script)) return found;
  found.add(script);
  for (const { path, kind } of outputs[script]?.imports ?? []) {
    if (kind === 'import-statement') withImports(path, found);
  }
  return found;
}

const page = read('index.html');
const [, main = ''] = /<script src="([^"]+)" type="module">/.exec(page) ?? [];
const firstLoad = withImports(main);

/**
 * Groups of pages that most customers open after the first one, in this order. The scripts of a group become one file,
 * which loads while the customer is still reading the previous page. Code that several groups share belongs to the
 * first of them.
 */
const nextPages = {
  start: [
    'core/ui/overlay-controllers',
    'core/session/refresh-token-handler.service',
    'shell/start/web-start.service',
    'shell/start/missing-pictures.service',
    'core/help/zendesk.service',
    'shell/root/waiting.component',
  ],
  'sign-in': [
    'auth/login/login.component',
    'auth/login-password/login-password.component',
    'shell/root/outage.component',
  ],
  account: [
    'accounts/dashboard/dashboard.component',
    'shell/tabs/tabs.routes',
    'dashboard/balance-card/balance-card.component',
    'dashboard/calls-messages/calls-messages.component',
    'dashboard/hybrid-balance/hybrid-balance.component',
    'dashboard/internet-usage/internet-usage.component',
    'dashboard/my-plan/my-plan.component',
    'dashboard/my-plan-home/my-plan-home.component',
    'dashboard/package-details/package-details.component',
    'dashboard/web/web.component',
    'billing/billing-card/billing-card.component',
    'offers/third-party-package/thrid-party-package.component',
  ],
  purchase: [
    'offers/catalogue/recharge-type.component',
    'payments/choice/choose-payment-method.component',
    'payments/card-step/bill-pay.component',
    'payments/verification/verify-detail.component',
    'payments/summary/payment-summary.component',
  ],
};

const nextFiles = new Map<string, string>();
for (const [file, sources] of Object.entries(nextPages)) {
  for (const source of sources) {
    const entryPoint = `src/app/${source}.ts`;
    const [script] = Object.entries(outputs).find(([, output]) => output?.entryPoint === entryPoint) ?? [];
    if (!script) throw new Error(`Nothing imports ${entryPoint} later: mend the list in tools/pack.ts`);
    for (const needed of withImports(script)) if (!nextFiles.has(needed)) nextFiles.set(needed, file);
  }
}

/**
 * Returns the name of the file to which a script belongs. Packages and the app's own code are in separate files,
 * because most new versions change only the app's code, so that browsers can keep the packages in their cache. The main
 * script stays alone, because it changes whenever any page changes.
 */
function fileOf(id: string): string | undefined {
  const script = basename(id);
  if (script === main) return undefined;
  const sources = Object.keys(outputs[script]?.inputs ?? {});
  // Keep the code of the monitoring service in a separate file, which the service worker doesn't fetch in advance,
  // because most deployments don't use it.
  if (sources.some((source) => source.includes('/@newrelic/'))) return 'monitoring';
  if (!firstLoad.has(script)) return nextFiles.get(script);
  return sources.every((source) => source.startsWith('node_modules/')) ? 'packages' : 'app';
}

// Don't look for unused code, because the build has already removed it.
const bundle = await rollup({ input: resolve(folder, main), treeshake: false, logLevel: 'warn' });
for (const script of bundle.watchFiles) rmSync(script);
const { output } = await bundle.write({
  dir: folder,
  compact: true,
  // Join files below this size in bytes with others that load at the same time. Lazy pages would otherwise share their
  // code in many small files.
  experimentalMinChunkSize: 3000,
  hashCharacters: 'base36',
  entryFileNames: 'main-[hash].js',
  chunkFileNames: ({ name }) => `${name.startsWith('chunk-') ? 'chunk' : name}-[hash].js`,
  manualChunks: fileOf,
  // Load late scripts with the function of start-page.js, which can try again after a failure.
  plugins: [{ name: 'late scripts', renderDynamicImport: () => ({ left: 'keldaImport(', right: ')' }) }],
});

// Add a hash to the name of start-page.js, so that a page never loads this script from another version of the app,
// which may expect other data.
const beforeApp = read('start-page.js').replaceAll(/^ *\/\/.*\n/gm, '');
const startPage = `start-page-${createHash('sha256').update(beforeApp).digest('hex').slice(0, 8)}.js`;
writeFileSync(join(folder, startPage), beforeApp);
rmSync(join(folder, 'start-page.js'));

const [entry] = output;
const preloads = entry.imports.map((script) => `<link rel="modulepreload" href="${script}">`).join('');
// List the files that the app loads in advance, one for each group of `nextPages`. Leave out the first group, "start",
// because the app already loads it when it starts.
const [, ...comingFiles] = Object.keys(nextPages);
const scriptsToCome = comingFiles.map((file) => output.find(({ name }) => name === file)?.fileName);
const patches: [phrase: string, inItsPlace: string][] = [
  ['<meta name="next-pages" content="', `<meta name="next-pages" content="${scriptsToCome.join(' ')}`],
  ['<script src="start-page.js"', `<script src="${startPage}"`],
  [`<script src="${main}"`, `${preloads}<script src="${entry.fileName}"`],
];
writeFileSync(
  join(folder, 'index.html'),
  patches
    .reduce((text, patch) => replacePhrase(text, ...patch), page.replaceAll(/<link rel="modulepreload"[^>]*>/g, ''))
    // Write the date of the build into the page. The page then differs in each build, so that browsers also fetch its
    // HTTP headers again, which they cache together with the page.
    .concat(`<!-- ${new Date().toISOString()} -->\n`),
);
rmSync(join(folder, 'stats.json'));

writeFileSync(join(folder, 'ngsw-worker.js'), patchServiceWorker(read('ngsw-worker.js')));
