import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

/** The rooms of the house, lowest first. A room imports from itself and from the rooms below it. */
const rooms = ['platform', 'core', 'shared'];
const features = ['auth', 'accounts', 'dashboard', 'offers', 'payments', 'billing', 'profile', 'identity', 'business'];

/** The rooms within core, in the same order. */
const coreRooms = [
  ...['names', 'records', 'storage', 'state', 'format', 'accounts', 'events', 'ui', 'payment', 'browser', 'tabs'],
  ...['analytics', 'api', 'help', 'network', 'purchases', 'session', 'offers', 'linked-accounts', 'links'],
];

const forbid = (folder, patterns, message, ignores = []) => ({
  files: [`src/app/${folder}/**/*.ts`],
  ignores,
  rules: { 'no-restricted-imports': ['error', { patterns: [{ group: patterns, message }] }] },
});

const above = (room) => [
  ...rooms.slice(rooms.indexOf(room) + 1).flatMap((name) => [`@${name}/*`, `**/app/${name}/**`]),
  ...features.map((name) => `../**/${name}/**`).filter(() => room !== 'core'),
  '**/shell/**',
];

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
  ...rooms.map((room) => forbid(room, above(room), 'Imports point one way: features, shared, core, platform.')),
  ...coreRooms.map((room, place) =>
    forbid(
      `core/${room}`,
      [...above('core'), ...coreRooms.slice(place + 1).map((higher) => `../**/${higher}/**`)],
      'A room of core imports from itself and from those before it in the list above.',
      ['**/*.test.ts', '**/testing/**'],
    ),
  ),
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
  ...features.map((feature) =>
    forbid(
      feature,
      [...features.filter((other) => other !== feature).map((other) => `../**/${other}/**`), '**/shell/**'],
      'Features do not import each other: what both need moves down to shared or core.',
    ),
  ),
);
