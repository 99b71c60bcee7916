import { afterEach, beforeEach, vi } from 'vitest';

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});
// Test files share one page: a global that one file replaces would stay replaced for the next.
afterEach(() => vi.unstubAllGlobals());

/** The page in which tests run has no layout, so it can't observe sizes. */
globalThis.ResizeObserver ??= class {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
};
