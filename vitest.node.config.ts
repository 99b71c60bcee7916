import { defineConfig } from 'vitest/config';

/** What runs in Node: the sandbox and the tools. The app's own tests run through `ng test`. */
export default defineConfig({
  test: { include: ['sandbox/**/*.test.ts', 'tools/**/*.test.ts'], environment: 'node' },
});
