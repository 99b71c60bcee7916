// After a build: joins the scripts that the first page needs into few files. The build cuts the code wherever some of
// the lazy pages share it and others don't, so that page waited for dozens of files, many of a few bytes.
import { readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import { rollup } from 'rollup';

interface Script {
  inputs: Record<string, unknown>;
  imports: { path: string; kind: string }[];
}

const folder = 'dist';
const read = (file: string) => readFileSync(join(folder, file), 'utf8');
const { outputs } = JSON.parse(read('stats.json')) as { outputs: Record<string, Script | undefined> };

/** A script and all that it imports, without what it loads later. */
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
 * The packages apart from our own code: a new version of the app leaves that file as it is, and so the pages that need
 * no other. Nobody imports the main script; it stays alone, as it changes with every page that it leads to.
 */
function fileOf(id: string): string | undefined {
  const script = basename(id);
  if (script === main || !firstLoad.has(script)) return undefined;
  const sources = Object.keys(outputs[script]?.inputs ?? {});
  return sources.every((source) => source.startsWith('node_modules/')) ? 'packages' : 'app';
}

// The build has dropped already what nobody uses.
const bundle = await rollup({ input: resolve(folder, main), treeshake: false, logLevel: 'warn' });
for (const script of bundle.watchFiles) rmSync(script);
const { output } = await bundle.write({
  dir: folder,
  compact: true,
  // Lazy pages, too, share code in many small files: smaller ones join another that is loaded with them.
  experimentalMinChunkSize: 3000,
  hashCharacters: 'base36',
  entryFileNames: 'main-[hash].js',
  chunkFileNames: ({ name }) => `${name.startsWith('chunk-') ? 'chunk' : name}-[hash].js`,
  manualChunks: fileOf,
});

const [entry] = output;
const preloads = entry.imports.map((script) => `<link rel="modulepreload" href="${script}">`).join('');
writeFileSync(
  join(folder, 'index.html'),
  page
    .replaceAll(/<link rel="modulepreload"[^>]*>/g, '')
    .replace(`<script src="${main}"`, `${preloads}<script src="${entry.fileName}"`),
);
rmSync(join(folder, 'stats.json'));

// On a local address the worker holds back every page until it has fetched the whole app. Customers' workers don't,
// so neither does the one that is tried out here.
const worker = read('ngsw-worker.js');
writeFileSync(join(folder, 'ngsw-worker.js'), worker.replace('isLocalhost(this.scope.registration.scope)', 'false'));
