import { beforeEach } from 'vitest';

beforeEach(() => localStorage.clear());

/** The tests' page has no layout, and so no sizes to observe. */
globalThis.ResizeObserver ??= class {
  observe = () => undefined;
  unobserve = () => undefined;
  disconnect = () => undefined;
};
