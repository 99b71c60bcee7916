// Opens the page of an app store that the parameter `open` in the address names, if the settings allow this link.
const query = new URLSearchParams(location.search);
const isAndroid = query.get('store')?.toLowerCase() === 'a';
document.getElementById('btn').src = isAndroid ? 'imgs/playstore-badge.png' : 'imgs/appstore-badge.svg';

const settings = fetch('settings.json').then((answer) => answer.json());

/** Parses an address. Browsers of older phones lack `URL.canParse`. */
function parsed(address) {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

async function openStore() {
  const { allowedStoreLinks } = await settings;
  const link = query.get('open') ?? '';
  if (allowedStoreLinks.includes(parsed(link)?.href)) location.assign(link);
}

document.querySelector('button').addEventListener('click', openStore);
openStore();
