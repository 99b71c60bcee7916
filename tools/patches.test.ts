import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { ownWorker } from './patches';

const worker = readFileSync(new URL('../node_modules/@angular/service-worker/ngsw-worker.js', import.meta.url), 'utf8');

test('the service worker can be made the app’s own', () => expect(ownWorker(worker)).toContain('if (false)'));

test.each([
  ['asks otherwise whether the address is local', 'isLocalhost(this', 'isLocal(this', 'Nothing to patch'],
  ['does something else on a local address', 'return initialize();', 'return wait();', 'Nothing to patch'],
  ['gives up a build otherwise', 'await this.versionFailed(', 'await this.failed(', 'Nothing to patch'],
  ['hears no requests', 'addEventListener("fetch"', 'addEventListener("request"', 'no longer answers'],
])('the build fails with one that %s', (_, phrase, other, message) => {
  expect(worker).toContain(phrase);
  expect(() => ownWorker(worker.replaceAll(phrase, other))).toThrow(message);
});
