/*
 * Lets a user add an identity document through a web component that the app loads as a script. The
 * script checks the data it was given, shows a form and posts the document to the route here,
 * which stores it on the customer and may link a home account as well. The script reports back to
 * the app through events: for its loading state, for a refusal with the message from the answer,
 * and for success. The app has to set `wcData` before it attaches the element, because the script
 * reads it only then.
 */
import type { CountryCode } from '@core/names/countries';
import type { BackEnds } from '../back-ends/back-ends';
import { factsOf } from '../countries';
import { refuse } from '../http/endpoints';

/**
 * Used by the route and, inserted into the text of the script, by its `fetch`, so the two can't
 * drift apart.
 */
const associationPath = '/backend/components/association';
/** Number of an identity document. Users who add this document also get a home account (`World.unlinkedHome`). */
const HOLDER = '8123456';

/** Declares the endpoint that receives identity documents from the remote component. The app itself doesn't call it. */
export function documentAssociationRoutes({ outside, world }: BackEnds): void {
  outside.post(`${associationPath}/:uuid`, (call) => {
    // Both fields are needed for the comparisons below.
    const { documentType, documentNumber } = call.requireFields('documentType', 'documentNumber');
    const customer = world.customers.find(({ uuid }) => uuid === call.path['uuid']);
    const { refreshToken } = call.body;
    const isStranger = refreshToken && world.tokens.sessionOf(String(refreshToken))?.uuid !== customer?.uuid;
    if (!customer || isStranger) throw refuse(403, 'No sabemos quién eres');
    // Looks through the documents of all customers, including the one who asks, so adding the same
    // document twice is refused too. Only the number counts, not the type: a passport with the
    // number of someone's identity card is taken as well.
    const isTaken = world.customers.some(({ documents }) =>
      documents.some((document) => document.documentNumber === documentNumber),
    );
    // The last of the checks. Nothing has been stored up to here, so a refused request leaves the
    // customer as before.
    if (isTaken) throw refuse(409, 'Este documento ya está asociado');

    // The country code is stored in lower case, for example `co` for `CO`.
    const documentAppCountry = world.country.toLowerCase();
    customer.documents.push({ documentType, documentNumber, documentVerified: false, documentAppCountry });
    const { unlinkedHome } = world;
    // The home account can belong to one customer only. The check above compares numbers as typed,
    // so `8.123.456` and `8123456` pass as two documents, and without this test the second one
    // would link the account again.
    const isFree = !world.customers.some(({ lines }) => lines.includes(unlinkedHome));
    // Dots, dashes and spaces are dropped before the comparison, so `8.123.456` matches as well.
    // Any other number is still stored as a document, but brings no new line.
    if (documentNumber.replace(/\W/g, '') === HOLDER && isFree) customer.lines.push(unlinkedHome);
    // The script looks only at whether the request succeeded, so the body can stay empty. The new
    // line shows up when the app next asks for the customer's accounts.
    return {};
  });
}

/**
 * Returns the script of the remote component that adds an identity document. It shows an error if the app doesn't pass
 * all required data.
 */
export const documentAssociation = (country: CountryCode): string => `(() => {
const needs = { uuid: 'string', platform: 'string', channel: 'string', channelType: 'string', showSkip: 'boolean', isAutoLink: 'boolean', isEmptyState: 'boolean' };
const button = (id, text) => '<button type="button" id="' + id + '" class="link-button">' + text + '</button>';
customElements.define('identity-document-association', class extends HTMLElement {
  raise(name, detail = {}) { this.dispatchEvent(new CustomEvent(name, { detail })); }
  busy(status) { this.raise('wcLoading', { eventId: 'association', data: { status } }); }
  connectedCallback() {
    const given = this.wcData ?? {};
    const lacks = Object.keys(needs).filter((name) => typeof given[name] !== needs[name]);
    if (lacks.length) return void (this.textContent = 'Falta: ' + lacks.join(', '));
    this.innerHTML = '<form><h2 style="margin-top:0">Agrega tu documento</h2>' +
      '<p class="muted">Vincularemos los servicios que están a tu nombre.</p>' +
      '<label class="field"><span>Tipo de documento</span><select id="documentTypeDropdown"><option>${factsOf(country).document[0]}</option><option>PASAPORTE</option></select></label>' +
      '<label class="field"><span>Número de documento</span><input id="wcDocument" autocomplete="off" /></label>' +
      '<div class="card-actions"><button id="wcAssociate" class="link-button">ASOCIAR</button>' +
      (given.showSkip ? button('wcSkip', 'EN OTRO MOMENTO') : '') + '</div></form>';
    this.querySelector('#wcSkip')?.addEventListener('click', () => this.raise('wcAddDocumentClose'));
    this.firstChild.onsubmit = (event) => {
      event.preventDefault();
      void this.associate(given);
    };
  }
  async associate({ uuid, refreshToken }) {
    const [documentType, documentNumber] = ['select', 'input'].map((name) => this.querySelector(name).value);
    const request = { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify({ documentType, documentNumber, refreshToken }) };
    this.busy(true);
    const answer = await fetch('${associationPath}/' + uuid, request).catch(() => undefined);
    const { message = 'Inténtalo de nuevo' } = (await answer?.json().catch(() => undefined)) ?? {};
    this.busy(false);
    if (!answer?.ok) return this.raise('wcMessage', { data: { type: 'error', message } });
    this.raise('wcSegment', { data: { name: 'Document Association Succeeded', properties: { journey: 'document association' } } });
    this.raise('wcAddDocumentFinish', { data: { status: 'success' } });
    this.innerHTML = '<h2 style="margin-top:0">Tu documento está asociado</h2>' + button('wcFinish', 'CONTINUAR');
    this.querySelector('#wcFinish').onclick = () => this.raise('wcAddDocumentClose');
  }
});
})();`;
