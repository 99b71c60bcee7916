/*
 * Configures ESLint for the app, its sandbox and its tests, and adds two rules of its own that
 * keep imports pointing from higher layers to lower ones. The lists of layers hold the order. A
 * shared rule factory turns an import into an absolute path and asks a function for the app or the
 * sandbox whether it is allowed; a returned text becomes the lint error. To move a folder to
 * another layer, change the lists, not the functions.
 */
import { dirname, relative, resolve, sep } from 'node:path';
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

/**
 * Folders of src/app in layers, lowest first. A file imports only from lower layers and from its own folder, so
 * features don't import each other.
 */
const features = ['auth', 'accounts', 'dashboard', 'offers', 'payments', 'billing', 'profile', 'identity', 'business'];
/**
 * The features form a single layer, and different folders of one layer may not import each other.
 * That is what keeps the features apart.
 */
const layers = [['platform'], ['core'], ['shared'], features, ['shell']];

/** Folders within core in layers, lowest first. Files that aren't listed here are below all of them. */
const coreLayers = [
  ...['names', 'settings', 'records', 'storage', 'state', 'format', 'accounts', 'events', 'ui', 'payment', 'browser'],
  ...['tabs', 'analytics', 'api', 'help', 'network', 'payment-flow', 'session', 'offers', 'linked-accounts', 'links'],
];

/** Folders and files of the sandbox in layers, lowest first. */
const sandboxLayers = [
  ['http', 'countries', 'request-log'],
  ['world'],
  ['back-ends'],
  ['content', 'sign-in', 'profile'],
  ['accounts', 'dashboard', 'payments'],
  ['offers', 'billing', 'banks'],
  ['control'],
  ['server'],
  ['main'],
];

const app = resolve(import.meta.dirname, 'src/app');
const sandbox = resolve(import.meta.dirname, 'sandbox');
/**
 * A folder that isn't listed gets -1, which is below the lowest layer: listed folders may import
 * from it, but it may not import from them.
 */
const levelIn = (list, folder) => list.findIndex((layer) => layer.includes(folder));
/**
 * Gives the parts of a path below the root, without the extension: core/state/store.ts becomes
 * core, state, store. A file directly in core has its own name as second part, so the lists can
 * name files as well as folders.
 */
const foldersOf = (root, path) => relative(root, path).replace(/\.ts$/, '').split(sep);

/** Returns why a file may not import another. Undefined if it may. */
function importError(file, imported) {
  const [[folder, inner], [otherFolder, otherInner]] = [foldersOf(app, file), foldersOf(app, imported)];
  // Equal levels are refused too. With payments and billing both at 3, neither can import the
  // other, while payments can import from shared, at 2.
  if (folder !== otherFolder && levelIn(layers, folder) <= levelIn(layers, otherFolder)) {
    return 'Imports point one way: shell, features, shared, core, platform. What two features need moves down.';
  }
  // Tests are exempt from the order within core only. The layers above apply to them as well.
  const isTest = /\.test\.ts$|\/testing\//.test(file);
  // Within core, each name has a level of its own. "format" at 5 may import from "state" at 4, but
  // not the other way round. Unlisted names get -1 and so may not import listed ones.
  const isAbove =
    folder === 'core' && otherFolder === 'core' && coreLayers.indexOf(inner) < coreLayers.indexOf(otherInner);
  return isAbove && !isTest ? `In core, "${inner}" stands below "${otherInner}" and can't import from it.` : undefined;
}

/** Returns why a file of the sandbox may not import another. Undefined if it may. */
function sandboxImportError(file, imported) {
  const [[folder], [otherFolder]] = [foldersOf(sandbox, file), foldersOf(sandbox, imported)];
  // Folders that share a layer, such as accounts and dashboard, can't import each other, just as
  // in the app.
  const isAllowed = folder === otherFolder || levelIn(sandboxLayers, folder) > levelIn(sandboxLayers, otherFolder);
  return isAllowed ? undefined : `In the sandbox, "${folder}" can't import from "${otherFolder}": see sandboxLayers.`;
}

/**
 * Makes a rule for one root folder. The given function gets the importing file and the imported
 * path, and returns a message if the import is forbidden.
 */
const importRule = (root, errorOf) => ({
  create: (context) => {
    const check = ({ source }) => {
      const path = String(source?.value).replace(/^@(?=(platform|core|shared)\/)/, `${app}/`);
      const imported = resolve(dirname(context.filename), path);
      // Imports that lead out of the root aren't judged, so the layers govern only what lies
      // within it.
      const message = /^[./]/.test(path) && imported.startsWith(root) && errorOf(context.filename, imported);
      if (message) context.report({ node: source, message });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      TSImportType: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
});

/**
 * For a file that matches several entries, later ones override earlier ones. The entry that allows
 * the console in the sandbox, tools and e2e tests therefore has to stay below the general one for
 * TypeScript.
 */
export default tseslint.config(
  { ignores: ['dist/', '.angular/', 'node_modules/', 'public/', 'test-results/', 'playwright-report/'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...tseslint.configs.stylistic],
    rules: {
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/no-non-null-assertion': 'error',
      '@typescript-eslint/no-invalid-void-type': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      'no-console': ['error', { allow: ['error', 'warn'] }],
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/component-selector': ['error', { type: 'element', prefix: 'kelda', style: 'kebab-case' }],
      '@angular-eslint/directive-selector': ['error', { type: 'attribute', prefix: 'kelda', style: 'camelCase' }],
    },
  },
  {
    files: ['**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
  { files: ['sandbox/**/*.ts', 'tools/**/*.ts', 'e2e/**/*.ts'], rules: { 'no-console': 'off' } },
  {
    files: ['src/app/**/*.ts'],
    plugins: { app: { rules: { imports: importRule(app, importError) } } },
    rules: { 'app/imports': 'error' },
  },
  {
    files: ['sandbox/**/*.ts'],
    ignores: ['**/*.test.ts', 'sandbox/testing/**'],
    plugins: { sandbox: { rules: { imports: importRule(sandbox, sandboxImportError) } } },
    rules: { 'sandbox/imports': 'error' },
  },
  {
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.test.ts', 'src/app/core/storage/stored-value.ts'],
    rules: {
      'no-restricted-globals': [
        'error',
        { name: 'localStorage', message: 'Declare what is stored in stored-keys.ts.' },
      ],
    },
  },
  {
    files: ['src/app/**/*.ts'],
    ignores: ['**/*.test.ts', 'src/app/core/api/kelda-api.service.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        { selector: "ImportSpecifier[imported.name='HttpClient']", message: 'KeldaApiService sends all requests.' },
      ],
    },
  },
);
