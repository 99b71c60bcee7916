/*
 * Applies patchServiceWorker to the worker in node_modules, so that a framework update that
 * changes the patched code fails here. The other tests alter one phrase of that worker and expect
 * an error.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { patchServiceWorker } from './patches';

const worker = readFileSync(new URL('../node_modules/@angular/service-worker/ngsw-worker.js', import.meta.url), 'utf8');

test('patches the service worker of the installed framework', () =>
  expect(patchServiceWorker(worker)).toContain('if (false)'));

// The first three changes hide code that a pattern looks for. The last leaves both patterns
// intact, so only the trial run of the worker can notice it.
test.each([
  ['checks for a local address in another way', 'isLocalhost(this', 'isLocal(this', 'Nothing to patch'],
  ['does something else on a local address', 'return initialize();', 'return wait();', 'Nothing to patch'],
  ['discards a build in another way', 'await this.versionFailed(', 'await this.failed(', 'Nothing to patch'],
  ['does not listen to requests', 'addEventListener("fetch"', 'addEventListener("request"', 'no longer answers'],
])('rejects a service worker that %s', (_, phrase, other, message) => {
  // If the phrase were absent, replaceAll would change nothing and the case would test the
  // ordinary worker.
  expect(worker).toContain(phrase);
  expect(() => patchServiceWorker(worker.replaceAll(phrase, other))).toThrow(message);
});
