// What the page does before the app's scripts are there. It is a file of its own since hosts refuse scripts within pages.

// Fetched side by side with the app's scripts; main.ts waits for it.
window.keldaStart = (async () => {
  const json = async (address, headers) => {
    const answer = await fetch(address, { headers });
    if (!answer.ok) throw new Error(address + ' answered ' + answer.status);
    return answer.json();
  };
  const settings = await json('settings.json');

  // What the app asks its back end first. It takes these answers in place of its own requests, which must be
  // the same; where one has failed it asks itself (see early-answers.ts).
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
      // The browser forbids its storage.
      return false;
    }
  };
  if (!isSignedIn()) ask('/api/login/configuration');

  const texts = await json('assets/i18n/' + countryCode.toLowerCase() + '.json');
  return { settings, texts, answers };
})();

// Whatever fails before the app stands (a fetch, a script, the start itself) ends in one line with a retry.
// The app's first drawing removes that line.
document.documentElement.classList.add('starting');
const showStartFailure = () => document.documentElement.classList.remove('starting');
addEventListener('error', showStartFailure, true);
window.keldaStart.catch(showStartFailure);
addEventListener('submit', (event) => {
  if (event.target.id !== 'start-again') return;
  event.preventDefault();
  // With all that its address holds.
  location.reload();
});
