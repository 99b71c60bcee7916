import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';

const root = new URL('../', import.meta.url);
const read = (file: string) => readFileSync(new URL(file, root), 'utf8');
const git = ['ls-files', '--cached', '--others', '--exclude-standard'];
const files = execFileSync('git', git, { cwd: root, encoding: 'utf8' }).split('\n').filter(Boolean);

const isCode = (file: string) => /\.[jt]s$/.test(file) && !/^public\/|\.test\.ts$/.test(file);
const comments = /\/\*[^]*?\*\/|(?<=^|\s)\/\/.*/g;
/** All words in the project's code. A name in the documentation must be one of them. */
const known = new Set(
  files.filter(isCode).flatMap(
    (file) =>
      read(file)
        .replace(comments, '')
        .match(/kelda-[a-z-]+|\w+/g) ?? [],
  ),
);

/** Names in the documentation that belong to Android, iOS or HTTP, not to the project. */
const foreign = /^(NS[A-Z]|ETag$|immutable$|requestLegacyExternalStorage$)/;
/** Files that the documentation names, but that only a build or a deployment creates. */
const built = /^dist\/|\.js(on)?$/;

/**
 * Tells whether a path in the documentation names a file or folder of the project. The path may leave out the first
 * folders.
 */
const isFile = (path: string): boolean =>
  files.some((file) => `/${file}`.endsWith(`/${path}`) || (path.endsWith('/') && `/${file}`.includes(`/${path}`)));

/**
 * Returns the names in a page of the documentation that don't exist in the project: neither as a file nor in the code.
 */
function unknownNames(page: string): string[] {
  const text = page.replace(/^```.*?^```/gms, '');
  const words = Array.from(text.matchAll(/`([^`\n]+)`/g), ([, word = '']) => word);
  return words.filter((word) => {
    if (built.test(word) || foreign.test(word)) return false;
    if (/^\w[\w@./-]*(\/|\.(ts|mjs|scss|md))$/.test(word)) return !isFile(word);
    const isName = /^[A-Za-z]\w*(\.\w+)*$|^kelda-[a-z-]+$/.test(word) && /[a-z]/.test(word);
    return isName && word.split('.').some((name) => !known.has(name));
  });
}

test.each(files.filter((file) => file.endsWith('.md')))('%s names only files and declarations that exist', (file) => {
  expect(unknownNames(read(file))).toEqual([]);
});

test('finds names that do not exist', () => {
  const missing = [
    'core/names/nowhere.ts',
    'core/nowhere/',
    'KeldaApiService.forgetAll',
    'forgottenName',
    'kelda-none',
  ];
  const page = ['core/names/countries.ts', 'core/names/', 'KeldaApiService', 'listOf', 'kelda-alert', ...missing];
  expect(unknownNames(page.map((name) => `\`${name}\``).join(' '))).toEqual(missing);
});
