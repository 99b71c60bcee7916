import type { Page } from '@playwright/test';

/**
 * Records everything that the page sends or stores, even if it deletes it later: requests, storage, history and
 * console.
 */
export async function recordTraces(page: Page): Promise<string[]> {
  const traces: string[] = [];
  page.on('console', (message) => traces.push(message.text()));
  page.on('request', (request) =>
    traces.push(`${request.url()} ${JSON.stringify(request.headers())} ${request.postData() ?? ''}`),
  );
  await page.exposeFunction('leaveTrace', (text: string) => void traces.push(text));
  await page.addInitScript(() => {
    const { leaveTrace } = window as unknown as { leaveTrace: (text: string) => void };
    const watch = (owner: object, ...names: string[]) => {
      for (const name of names) {
        const original = Reflect.get(owner, name) as (...values: unknown[]) => unknown;
        Reflect.set(owner, name, function (this: unknown, ...values: unknown[]) {
          leaveTrace(JSON.stringify([name, ...values]));
          return original.apply(this, values);
        });
      }
    };
    watch(Storage.prototype, 'setItem');
    watch(History.prototype, 'pushState', 'replaceState');
    watch(IDBObjectStore.prototype, 'put', 'add');
  });
  return traces;
}

/**
 * Returns the recorded requests, log messages and stored values that contain a secret number, such as that of a card.
 * The same digits within a time or an id don't count.
 */
export function tracesContaining(traces: readonly string[], number: string): string[] {
  const pattern = new RegExp(`(?<![\\w.-])${Array.from(number).join('[ -]?')}(?![\\w.-])`);
  return traces.filter((trace) => pattern.test(trace.replace(/%\w\w/g, unescape)));
}
