import { defineConfig } from 'vitest/config';

/**
 * Configuration of the tests that run in Node, which are those of the sandbox and the tools. `ng test` runs the app's
 * own tests.
 */
export default defineConfig({
  test: { include: ['sandbox/**/*.test.ts', 'tools/**/*.test.ts'], environment: 'node' },
});
