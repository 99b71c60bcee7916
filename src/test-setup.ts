import { afterEach, beforeEach, vi } from 'vitest';

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});
// Restore replaced global variables after each test, because all test files run in the same page.
afterEach(() => vi.unstubAllGlobals());

/** The tests run in a simulated page without a layout, which has no `ResizeObserver`. */
globalThis.ResizeObserver ??= class {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
};
