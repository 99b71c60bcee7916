import { runInNewContext } from 'node:vm';

/** What the build changes in files that others write. It fails when they no longer have what it builds on. */
export function patched(text: string, phrase: string | RegExp, inItsPlace: string): string {
  if (text.search(phrase) < 0) throw new Error(`Nothing to patch: there is no ${phrase} any more`);
  return text.replace(phrase, () => inItsPlace);
}

// The worker is there for the app's own pages and files. Of a lost connection it makes an answer with the status 504,
// which would be taken for a word of the back end that was asked: such requests don't pass it.
const passOthers = `addEventListener('fetch', (event) => {
  const { mode, url } = event.request;
  const { scope } = registration;
  const isFile = url.startsWith(scope) && /^(assets\\/|[^/]*$)/.test(url.slice(scope.length).split('?')[0]);
  if (mode !== 'navigate' && !isFile) event.stopImmediatePropagation();
});
`;

/** The framework's service worker, as the app has it. */
export function ownWorker(worker: string): string {
  // On a local address it holds back every page until it has fetched the whole app. Customers' workers don't, so neither
  // does the one that is tried out here.
  const holdsBack = /isLocalhost\(this\.scope\.registration\.scope\)(?=\) \{\s*return initialize\(\);)/;
  // It fetches the whole app while the customer reads. When the connection is lost meanwhile, it would give up a good
  // build, and the browser's own error page would open in place of the app, which is there already.
  const givesUp = /(?<=`initializeFully for \$\{appVersion\.manifestHash\}`\);\s*)(?=await this\.versionFailed\()/;
  const own = passOthers + patched(patched(worker, holdsBack, 'false'), givesUp, 'if (err.isCritical) ');

  const answers = answersOf(own);
  const isRight =
    answers('mis-servicios', 'navigate') &&
    answers('main-1a2b3c.js') &&
    answers('assets/i18n/co.json') &&
    !answers('api/v2.0/offers');
  if (!isRight || answers('https://back-end.test/offers')) {
    throw new Error(
      'The service worker no longer answers for the pages and files of the app alone: see tools/patches.ts',
    );
  }
  return own;
}

interface FetchEvent {
  request: { url: string; mode: string; headers: Headers };
  respondWith: () => void;
  waitUntil: () => void;
  stopImmediatePropagation: () => void;
}

/** Runs the worker, and tells which requests it answers. */
function answersOf(worker: string): (address: string, mode?: string) => boolean {
  const scope = 'https://app.test/';
  const listeners: ((event: FetchEvent) => void)[] = [];
  const globals = {
    registration: { scope },
    // Nothing is ever found there: what the worker goes on with doesn't matter here.
    caches: { open: () => new Promise(() => undefined) },
    addEventListener: (type: string, listener: (event: FetchEvent) => void) => {
      if (type === 'fetch') listeners.push(listener);
    },
    URL,
  };
  runInNewContext(worker, Object.assign(globals, { self: globals }));

  return (address, mode = 'cors') => {
    let isAnswered = false;
    let isStopped = false;
    const event: FetchEvent = {
      request: { url: new URL(address, scope).href, mode, headers: new Headers() },
      respondWith: () => (isAnswered = true),
      waitUntil: () => undefined,
      stopImmediatePropagation: () => (isStopped = true),
    };
    for (const listener of listeners) if (!isStopped) listener(event);
    return isAnswered;
  };
}
