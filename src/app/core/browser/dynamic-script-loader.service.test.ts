/*
 * Checks that scripts are added only from allowed origins, one after another, and once per web
 * component. The tests find the script elements in the head and dispatch load or error to them.
 * The head must be emptied before each test, because the counts include every script in it.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, test } from 'vitest';
import { DynamicScriptLoaderService, loadScripts } from './dynamic-script-loader.service';
import { setUpDevice, web } from './testing/device';

beforeEach(() => document.head.replaceChildren());
const scripts = () => [...document.head.querySelectorAll('script')];
const turn = () => new Promise((resolve) => setTimeout(resolve));

// The whole origin counts, scheme included. In the third address, pay.example is only a user name
// and the host is evil.example. A relative address belongs to the page's own origin, which isn't
// allowed here.
test.each([
  ['https://pay.example/fp.js?s=1', true],
  ['https://pay.example.evil.example/fp.js', false],
  ['https://pay.example@evil.example/fp.js', false],
  ['http://pay.example/fp.js', false],
  ['fp.js', false],
])('loads gateway scripts only from allowed origins: %s', async (url, allowed) => {
  setUpDevice({ ...web, allowedScriptOrigins: ['https://pay.example'] });
  const loaded = TestBed.inject(DynamicScriptLoaderService).load(url);
  expect(scripts()).toHaveLength(allowed ? 1 : 0);
  scripts()[0]?.dispatchEvent(new Event('load'));
  await expect(loaded).resolves.toEqual([{ loaded: allowed }]);
});

test('stops loading a list of scripts at the first failure', async () => {
  const done = loadScripts(['https://a.example/1.js', 'https://a.example/2.js', 'https://a.example/3.js']);
  scripts()[0].dispatchEvent(new Event('load'));
  // The second script is added only after the promise of the first has continued; without this
  // turn, scripts()[1] would be undefined.
  await turn();
  scripts()[1].dispatchEvent(new Event('error'));
  await expect(done).resolves.toBe(false);
  expect(scripts().map(({ src }) => src)).toEqual(['https://a.example/1.js']);
});

test("adds a web component's script once for concurrent requests, and again after a failure", async () => {
  setUpDevice({ ...web, webComponentScriptOrigins: ['https://wc.example'] });
  const loader = TestBed.inject(DynamicScriptLoaderService);
  const load = () => loader.loadComponent('https://wc.example/tips.js', 'tips_script');
  const both = Promise.all([load(), load()]);
  expect(scripts()).toHaveLength(1);
  scripts()[0].dispatchEvent(new Event('error'));
  // Both callers get false, and the failed element is gone, so the next call can add a new one.
  expect([await both, scripts()]).toEqual([[false, false], []]);

  const again = load();
  scripts()[0].dispatchEvent(new Event('load'));
  // The last load resolves without another event or element, because the script has already
  // loaded.
  expect([await again, await load(), scripts().length]).toEqual([true, true, 1]);
  await expect(loader.loadComponent('https://other.example/tips.js', 'x')).resolves.toBe(false);
});
