import type { CountryCode } from '@core/names/countries';
import type { TemplateItem } from '@core/records/account';
import type { IdentificationDocument } from '@core/records/identity';
import type { BackEnds } from '../back-ends/back-ends';
import { CODE } from '../world/messages';
import { documentAssociation } from './document-association';

const scripts = '/backend/components';

/**
 * Declares the endpoints that serve simulated remote components. A simulated component shows an error if the app
 * doesn't pass it all data that the operator's real one requires.
 */
export function remoteComponentRoutes({ outside, world }: BackEnds): void {
  /** The first request for "shaky.js" fails, so that a test can watch the app repeat it. */
  let isShaky = true;
  const documents = world.customers.flatMap((customer) => customer.documents);
  const tips = tipsAbout(documents.find(({ documentVerified }) => !documentVerified));
  const served: Record<string, () => string | undefined> = {
    'tips.js': () => tips,
    'code.js': () => code,
    'premium.js': () => premium,
    'documents.js': () => documentAssociation(world.country),
    'notifications.js': () => notifications,
    'shaky.js': () => {
      const answers = !isShaky;
      isShaky = false;
      return answers ? tips.replaceAll('wc-tips', 'wc-shaky') : undefined;
    },
  };
  outside.get(`${scripts}/:name`, ({ path }) => {
    const text = served[path['name']]?.();
    const headers = { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-store' };
    return new Response(text ?? '', { status: text ? 200 : 503, headers });
  });
}

/** Returns the settings with the addresses of the remote components. */
export const remoteComponentSettings = (origin: string) => ({
  webComponentScriptOrigins: [origin],
  premiumWebComponentScriptUrl: `${origin}${scripts}/premium.js`,
  documentWebComponentScriptUrl: `${origin}${scripts}/documents.js`,
  notificationsWebComponentScriptUrl: `${origin}${scripts}/notifications.js`,
});

const item = (data: Record<string, string>): TemplateItem => ({
  componentType: 'WebComponent',
  data,
  supportedVersions: { min: '', max: '' },
});

/** Returns the entries with which account templates embed remote components. */
export const remoteItems = (origin: string) => ({
  tips: item({
    title: 'Consejos',
    tagHtml: 'wc-tips',
    slug: 'tips',
    scriptUrl: `${origin}${scripts}/tips.js`,
    icon: `${origin}/assets/imgs/tooltip@2x.png`,
  }),
  shaky: item({ title: 'A veces', tagHtml: 'wc-shaky', slug: 'shaky', scriptUrl: `${origin}${scripts}/shaky.js` }),
  foreign: item({ title: 'Ajeno', tagHtml: 'wc-foreign', slug: 'foreign', scriptUrl: 'https://foreign.test/wc.js' }),
});

/**
 * Returns the settings of the remote component that asks for a one-time code before a purchase from the balance. Only
 * Panama uses the component of the identity back end.
 */
export const codeComponent = (origin: string, country: CountryCode) => ({
  script: `${origin}${scripts}/code.js`,
  tagHtml: country === 'PA' ? 'identity-validation-otp' : 'wc-purchase-code',
  slug: 'identity-validation-otp',
  feature: 'compra',
});

/**
 * Base class of the simulated remote components. Each consists of a few buttons, and each button raises an event on the
 * component's element.
 */
const base = `
const raise = (element, name, detail) => element.dispatchEvent(new CustomEvent(name, { detail }));
const missing = (given, names) => names.filter((name) => given?.[name] === undefined);
class Buttons extends HTMLElement {
  frame = 'card';
  connectedCallback() {
    const lacks = missing(this.given(), this.needs);
    if (lacks.length) return void (this.textContent = 'Falta: ' + lacks.join(', '));
    this.innerHTML = '<section class="' + this.frame + '"><h2 style="margin-top:0"></h2><p class="muted"></p></section>';
    this.querySelector('h2').textContent = this.heading;
    this.querySelector('p').textContent = this.text(this.given());
    for (const [label, act] of Object.entries(this.actions())) {
      const button = document.createElement('button');
      Object.assign(button, { textContent: label, className: 'link-button', style: 'margin-inline-end:16px', onclick: () => act() });
      this.firstChild.append(button);
    }
  }
}
`;

const tipsAbout = (document?: IdentificationDocument) => `(() => {${base}
const names = ['id', 'idType', 'businessUnit', 'countryCode', 'platform', 'billingType', 'urlBase'];
const unverified = ${JSON.stringify(document ?? {})};
customElements.define('wc-tips', class extends Buttons {
  static observedAttributes = ['refresh-wc'];
  attributeChangedCallback() { this.querySelector('h2').textContent = 'Consejos nuevos para ti'; }
  needs = names;
  heading = 'Consejos para ti';
  given() { return this.wcData; }
  text({ id }) { return 'Para la cuenta ' + id; }
  actions() {
    const redirect = (redirectType, url, data = {}) => () => raise(this, 'wcRedirect', { data: { redirectType, url, data } });
    return {
      Avisar: () => raise(this, 'wcMessage', { data: { type: 'success', message: 'Un aviso del componente' } }),
      'Ver más': redirect('webcomponent', '', { tagHtml: 'wc-tips', params: { vista: 'todas' } }),
      'Ir a compras': redirect('self', '/movil/compras'),
      Actualizar: () => raise(this, 'wcRedirect', { data: { redirectType: 'self', data: { tagHtml: 'wc-tips', force_update: true } } }),
      'Otra página': redirect('blank', '/backend/pages/consejos'),
      Comprar: () => raise(this, 'wcPacketPurchase', { data: { productId: '1001', targetMsisdn: this.wcData.id, journey: 'tips' } }),
      Renovar: () => raise(this, 'wcRefreshToken', {}),
      'Verificar documento': () => raise(this, 'wcVerifyDocument', { data: { ...unverified, journey: 'tips', redirectBack: true,
        slug: 'tips', script: location.origin + '${scripts}/tips.js', successHtmlTag: 'wc-tips-verified', failHtmlTag: 'wc-tips-unverified' } }),
    };
  }
});
const ends = { 'wc-tips-verified': 'Ya sabemos que eres tú', 'wc-tips-unverified': 'Aún no sabemos quién eres' };
for (const [tag, text] of Object.entries(ends)) {
  customElements.define(tag, class extends HTMLElement { connectedCallback() { this.textContent = text; } });
}
})();`;

const code = `(() => {
class Code extends HTMLElement {
  connectedCallback() {
    const { uuid, contactMediumValue, showContactList } = this.wcData ?? {};
    if (!uuid || !contactMediumValue || showContactList !== false) return void (this.textContent = 'Falta algo');
    const raise = (name, detail) => this.dispatchEvent(new CustomEvent(name, { detail }));
    this.innerHTML = '<form class="card"><label class="field"><span>Código enviado</span><input id="wcCode" /></label>' +
      '<button class="link-button">VALIDAR</button></form>';
    raise('wcLoading', { eventId: 'code', data: { status: false } });
    this.firstChild.onsubmit = (event) => {
      event.preventDefault();
      const token = this.querySelector('input').value;
      if (token !== '${CODE}') return raise('wcMessage', { data: { type: 'error', message: 'El código no es correcto' } });
      raise('wcOTPFinished', { eventId: 'code', data: { status: 'success', token } });
    };
  }
}
for (const tag of ['identity-validation-otp', 'wc-purchase-code']) customElements.define(tag, class extends Code {});
})();`;

const premium = `(() => {${base}
const names = ['baseUrl', 'id', 'idType', 'businessUnit', 'routeBase', 'route', 'refresh'];
class Premium extends Buttons {
  needs = names;
  frame = '';
  given() { return JSON.parse(this.data ?? '{}'); }
  text({ id }) { return 'De la cuenta ' + id; }
  connectedCallback() {
    const loading = (stateLoading) => this.custom('loading', { stateLoading }, 'card_porfolio')();
    loading(true);
    super.connectedCallback();
    setTimeout(() => loading(false), 300);
  }
  custom(eventType, data, eventId = '') { return () => raise(this, 'eventCustom', { eventType, eventId, data }); }
  notice = this.custom('message', { message: 'Un aviso premium' }, 'success');
}
customElements.define('wc-premium-portfolio', class extends Premium {
  heading = 'Servicios premium';
  actions() {
    return {
      Avisar: this.notice,
      'Ver todos': this.custom('route_redirect', {}),
      'Cine en casa': this.custom('route_redirect_details2', { productId: 7001 }),
    };
  }
});
customElements.define('wc-premium-list', class extends Premium {
  heading = 'Elige un servicio';
  actions() {
    const open = (productId) => this.custom('route_redirect_details', { productId });
    return { Avisar: this.notice, 'Cine en casa': open(7001), 'Música sin límite': open(7002) };
  }
});
customElements.define('wc-premium-detail', class extends Premium {
  needs = [...names, 'offerId'];
  heading = 'Servicio activo';
  text({ offerId, id }) { return 'El servicio ' + offerId + ' de la cuenta ' + id; }
  connectedCallback() {
    super.connectedCallback();
    this.custom('title_page', { title: this.given().offerId === '7001' ? 'Cine en casa' : 'Música sin límite' })();
  }
  actions() {
    const outside = this.custom('click_redirect_self', { url: '/backend/pages/servicio', title: 'Servicio' });
    return { Avisar: this.notice, 'Ir al servicio': outside };
  }
});
})();`;

const notifications = `(() => {${base}
customElements.define('wc-kelda-notifications', class extends Buttons {
  static observedAttributes = ['refresh-wc'];
  attributeChangedCallback() { this.querySelector('h2').textContent = 'Tienes mensajes nuevos'; }
  needs = ['urlBase', 'apiKey', 'userUUID', 'countryCode'];
  frame = '';
  heading = 'Tus mensajes';
  given() { return this.wcData; }
  text({ userUUID }) { return 'Para el usuario ' + userUUID; }
  connectedCallback() {
    const loading = (stateLoading) => raise(this, 'wcLoading', { eventId: 'loading_element', data: { stateLoading } });
    loading(true);
    super.connectedCallback();
    setTimeout(() => loading(false), 300);
  }
  actions() {
    return {
      'Ver promoción': () => raise(this, 'wcRedirect', { data: { redirectType: 'blank', url: '/backend/pages/promocion' } }),
      Guardar: () => raise(this, 'wcSegment', { data: { name: 'Card Saved', properties: { card: 1 } } }),
    };
  }
});
})();`;
