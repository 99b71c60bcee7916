// Draws the card processor's form. The app opens this page in a window of its own.
const libraries = [
  'bancard-checkout-1.0.0',
  'bancard-checkout-1.0.0-sandbox',
  'bancard-checkout-2.1.0',
  'bancard-checkout-2.1.0-sandbox',
];
const query = new URLSearchParams(location.search);

/** Older phones have no `URL.canParse`. */
function parsed(address) {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

// The address comes from outside: only the libraries that the app carries may run here.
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
  // On a slow network the library is still on its way.
  else setTimeout(drawForm, 500);
}
// Nothing tells when the library is ready.
setTimeout(drawForm, 2000);

const opener = query.get('hostname') ?? '';
if (parsed(opener)?.origin === opener) window.top.postMessage('paymentStatus', opener);
