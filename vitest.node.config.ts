import { defineConfig } from 'vitest/config';

/**
 * Configuration for the tests of the sandbox and the tools, which run in Node. `ng test` runs the tests of the app
 * itself.
 */
export default defineConfig({
  test: { include: ['sandbox/**/*.test.ts', 'tools/**/*.test.ts'], environment: 'node' },
});
