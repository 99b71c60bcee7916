import { afterEach, beforeEach, vi } from 'vitest';

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
});
// Test files share one page: what one replaces there is the next one's, too.
afterEach(() => vi.unstubAllGlobals());

/** The tests' page has no layout, and so no sizes to observe. */
globalThis.ResizeObserver ??= class {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
};
