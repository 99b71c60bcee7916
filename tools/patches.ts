import { runInNewContext } from 'node:vm';

/**
 * Replaces a phrase in a file that another tool has created. Throws if the phrase is missing, as may happen after an
 * update of that tool.
 */
export function replacePhrase(text: string, phrase: string | RegExp, replacement: string): string {
  if (text.search(phrase) < 0) throw new Error(`Nothing to patch: there is no ${phrase} any more`);
  return text.replace(phrase, () => replacement);
}

// Code that limits the service worker to the app's own pages and files. Without a connection, the worker answers with
// the status 504, which the app would mistake for an answer of the back end.
const passOthers = `addEventListener('fetch', (event) => {
  const { mode, url } = event.request;
  const { scope } = registration;
  const isFile = url.startsWith(scope) && /^(assets\\/|[^/]*$)/.test(url.slice(scope.length).split('?')[0]);
  if (mode !== 'navigate' && !isFile) event.stopImmediatePropagation();
});
`;

/** Returns the framework's service worker with the changes that the app needs. */
export function patchServiceWorker(worker: string): string {
  // On localhost, the framework's worker delays every page until it has fetched the whole app. Elsewhere it doesn't.
  // Remove the delay, so that tests on localhost run as on a customer's phone.
  const startDelay = /isLocalhost\(this\.scope\.registration\.scope\)(?=\) \{\s*return initialize\(\);)/;
  // If the connection is lost while the service worker fetches the app in the background, the framework's worker stops
  // using the files that it has already cached, and the browser shows its own error page. Let the worker use them.
  const failureHandling =
    /(?<=`initializeFully for \$\{appVersion\.manifestHash\}`\);\s*)(?=await this\.versionFailed\()/;
  const own =
    passOthers + replacePhrase(replacePhrase(worker, startDelay, 'false'), failureHandling, 'if (err.isCritical) ');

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

/** Runs the service worker, and returns a function that tells whether the worker answers a request. */
function answersOf(worker: string): (address: string, mode?: string) => boolean {
  const scope = 'https://app.test/';
  const listeners: ((event: FetchEvent) => void)[] = [];
  const globals = {
    registration: { scope },
    // Simulate browser caches that never answer, because this check only needs to know whether the service worker
    // handles a request.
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
