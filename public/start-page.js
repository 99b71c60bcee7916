// Runs before the app's scripts have loaded. This code is a file of its own because hosts forbid inline scripts.

// Functions that the app uses, but that browsers from before 2022 lack.
const isOldBrowser = !Array.prototype.findLast;
if (isOldBrowser) {
  const add = (name, value, type = Array.prototype) =>
    type[name] || Object.defineProperty(type, name, { value, writable: true, configurable: true });
  const at = function (index) {
    return this[index < 0 ? this.length + index : index];
  };
  add('at', at);
  add('at', at, String.prototype);
  add('findLastIndex', function (isWanted) {
    return this.map((item) => Boolean(isWanted(item))).lastIndexOf(true);
  });
  add('findLast', function (isWanted) {
    return this[this.findLastIndex(isWanted)];
  });
  add('hasOwn', (owner, name) => Object.prototype.hasOwnProperty.call(owner, name), Object);
}

// The build replaces each `import()` with this function (see tools/pack.ts). Many browsers never load a script again
// whose `import()` failed once. This function therefore first fetches the script and all scripts that it imports, and
// imports it only once they are in the browser's cache.
const importsOf = {};
const fetchImports = async (name) => {
  let status = 0;
  try {
    // Try twice: Firefox cancels running requests when the customer opens another page, even if that page never opens.
    const answer = await fetch(name).catch(() => fetch(name));
    // The service worker answers with status 504 if the host can't be reached.
    status = answer.status === 504 ? 0 : answer.status;
    if (answer.ok)
      return Array.from((await answer.text()).matchAll(/(?:from|import)'(\.[^']+)'/g), ([, other]) => other);
  } catch {
    // The connection was lost.
  }
  delete importsOf[name];
  throw Object.assign(new TypeError('Failed to fetch dynamically imported module: ' + name), { status });
};
const fetchScript = async (name, fetched) => {
  if (fetched.has(name)) return;
  fetched.add(name);
  importsOf[name] = importsOf[name] || fetchImports(name);
  await Promise.all((await importsOf[name]).map((other) => fetchScript(other, fetched)));
};
// Fetches a script and its imports, each of them only once. Pages that are likely to open next are fetched early.
window.keldaFetch = (name) => {
  // The scripts of the first load have run already.
  const first = Array.from(document.querySelectorAll('[rel=modulepreload]'), (link) => link.getAttribute('href'));
  return fetchScript(name, new Set(first.map((file) => './' + file)));
};
window.keldaImport = async (name) => {
  await window.keldaFetch(name);
  return import(name);
};

// Settings and texts load in parallel with the app's scripts. main.ts waits for this promise.
window.keldaStart = (async () => {
  const json = async (address, options) => {
    const answer = await fetch(address, options);
    if (!answer.ok) throw new Error(address + ' answered ' + answer.status);
    return answer.json();
  };
  // Only with these options does Safari use the file that index.html preloads. Otherwise it loads the file twice.
  const settings = await json('settings.json', { mode: 'no-cors', credentials: 'include' });

  // First requests to the back end. The app uses these answers instead of sending the same requests itself, so
  // addresses and headers must match its own. If a request fails here, the app repeats it (see early-answers.ts).
  const answers = new Map();
  const { countryCode, appVersion, legacyServerUrl, unaraServerUrl } = settings;
  const backEnd = ['CO', 'GT'].includes(countryCode) ? legacyServerUrl : unaraServerUrl;
  const ask = (path, time = '') => {
    const address = new URL(backEnd, document.baseURI).href.replace(/\/$/, '') + path;
    const headers = {
      accept: 'application/json, text/plain, */*',
      'content-type': 'application/json',
      'client-version': appVersion,
    };
    answers.set(
      address,
      json(address + time, { headers }).catch(() => undefined),
    );
  };
  ask('/api/app/configuration?_format=json', '&timestamp=' + Date.now());
  const isSignedIn = () => {
    try {
      return localStorage.getItem('IdToken');
    } catch {
      // Some browsers forbid access to the storage.
      return false;
    }
  };
  if (!isSignedIn()) ask('/api/login/configuration');

  const texts = await json('assets/i18n/' + countryCode.toLowerCase() + '.json');
  return { settings, texts, answers };
})();

// The page contains an error message with a retry button, which the class `starting` hides. Show the message if
// anything fails before the app has started: a request, a script or the start itself. The message disappears when the
// app starts.
const page = document.documentElement.classList;
page.add('starting');
const showStartFailure = ({ error }) => {
  // Old browsers can't run the app's scripts. An event without an error means that a file couldn't be loaded.
  if (isOldBrowser && error && page.contains('starting')) page.add('too-old');
  page.remove('starting');
};
addEventListener('error', showStartFailure, true);
window.keldaStart.catch(showStartFailure);
addEventListener('submit', (event) => {
  if (event.target.id !== 'start-again') return;
  event.preventDefault();
  // Reload the page when the user presses the retry button, because submitting its form would drop the query of the
  // address.
  location.reload();
});
