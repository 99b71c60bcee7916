// Draws the card processor's form. The app opens this page in a window of its own.
const libraries = [
  'bancard-checkout-1.0.0',
  'bancard-checkout-1.0.0-sandbox',
  'bancard-checkout-2.1.0',
  'bancard-checkout-2.1.0-sandbox',
];
const query = new URLSearchParams(location.search);

/** Parses an address. Browsers of older phones lack `URL.canParse`. */
function parsed(address) {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

// Load only the libraries that the app contains: the script's address comes from the query, so anybody could name
// another script in a link.
const action = query.get('action') ?? '';
const allowed = libraries.map((name) => `${location.origin}/assets/bancard/${name}.js`);
if (allowed.includes(parsed(action)?.href)) {
  const script = document.createElement('script');
  script.type = 'application/javascript';
  script.src = action;
  document.body.append(script);
}

function drawForm() {
  const { Bancard } = window;
  const form = query.get('bancardPayType') === 'bancard' ? Bancard?.Cards : Bancard?.Checkout;
  if (form) form.createForm('bancardIframeId', query.get('banCardProcessId') || '123', '');
  // The card processor's library hasn't loaded yet, as on a slow network. Try to show the form again a little later.
  else setTimeout(drawForm, 500);
}
// Wait two seconds for the card processor's library, because it doesn't report when it is ready.
setTimeout(drawForm, 2000);

// The app knows by this lock that the customer can still pay here, even after it has been reloaded.
navigator.locks?.request('kelda-card-window', () => new Promise(() => {}));

const opener = query.get('hostname') ?? '';
if (parsed(opener)?.origin === opener) window.top.postMessage('paymentStatus', opener);
