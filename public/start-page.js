// Runs before the app's scripts have loaded. This code is a file of its own because hosts forbid inline scripts.

// Settings and texts load in parallel with the app's scripts. main.ts waits for this promise.
window.keldaStart = (async () => {
  const json = async (address, headers) => {
    const answer = await fetch(address, { headers });
    if (!answer.ok) throw new Error(address + ' answered ' + answer.status);
    return answer.json();
  };
  const settings = await json('settings.json');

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
      json(address + time, headers).catch(() => undefined),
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
document.documentElement.classList.add('starting');
const showStartFailure = () => document.documentElement.classList.remove('starting');
addEventListener('error', showStartFailure, true);
window.keldaStart.catch(showStartFailure);
addEventListener('submit', (event) => {
  if (event.target.id !== 'start-again') return;
  event.preventDefault();
  // Reload the page when the user presses the retry button, because submitting its form would drop the query of the
  // address.
  location.reload();
});
