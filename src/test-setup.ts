import { afterEach, beforeEach, vi } from 'vitest';

declare const jsdom: { window: Window };

// Node 25 and later have a storage of their own, which hides that of the simulated page.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  Object.defineProperty(globalThis, name, { value: jsdom.window[name], configurable: true, writable: true });
}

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
