/*
 * Answers the requests in which customers rename themselves, manage their contacts, change their
 * sign-in name or delete their user. The handlers change the customer object in the world
 * directly, so later requests see the result without a separate save. A new contact is stored as
 * unverified, then a code sent with POST and returned with PUT verifies it, and only then can it
 * become the sign-in name.
 */
import type { IdentityResponse } from '@core/records/identity';
import { DiallingCode } from '../../src/app/core/names/countries';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import { refusal, requireTrace, requireWord, unsuccessful, success } from '../back-ends/identity-answers';
import { splitPhoneNumber } from '../countries';
import { refuse, type Call } from '../http/endpoints';
import type { Contact } from '../world/customers';

/** Word that the customer must type to delete their user. */
const DELETION_WORD = 'BORRAR';

/** Declares the endpoints that change the user's name, contacts and sign-in name, and delete the user. */
export function profileRoutes({ app, identity, world }: BackEnds): void {
  const { country, messages } = world;

  identity.patch('/users/me', (call): IdentityResponse => {
    requireTrace(call);
    requireWord(call, 'appCountry', country);
    // The field in the body decides which change is made, and `party` wins over `contactMedium`. A
    // body with neither counts as a change of sign-in name, so a further kind of change needs its
    // own test above the last line.
    if ('party' in call.body) return rename(call);
    if ('contactMedium' in call.body) return changeContacts(call);
    return changeSignInName(call);
  });

  function rename(call: CustomerCall): IdentityResponse {
    const { givenName, familyName } = call.within('party').requireFields('givenName', 'familyName');
    Object.assign(call.customer, { givenName, familyName });
    return success({});
  }

  /**
   * Adds or removes an e-mail address or phone number. The app sends a new phone number without the dialling prefix,
   * but a number to remove with it.
   */
  function changeContacts({ customer, body }: CustomerCall): IdentityResponse {
    const { phoneList, emailList } = body['contactMedium'] as Record<string, Record<string, unknown>[]>;
    // Only the first entry is handled, and phones win if both lists are sent. Without an entry,
    // `isActive` is undefined as well, which leads to the status 400 below.
    const [entry] = phoneList ?? emailList ?? [];
    const kind = phoneList ? 'phone' : 'email';
    const sent = String(entry?.[kind] ?? '');
    const { isActive } = (entry?.['lifecycle'] ?? {}) as { isActive?: boolean };
    if (isActive === undefined) throw refuse(400, 'The field "isActive" is missing');
    const value = isActive ? addressOf(kind, sent) : sent;
    const known = customer.contacts.find((contact) => contact.value === value);
    // Adding a known contact changes nothing: it isn't duplicated, and it stays verified if it
    // was.
    if (isActive && !known) customer.contacts.push({ kind, value, isVerified: false });
    if (!isActive) {
      if (!known) throw refusal(404, 'USER:ERR1', 'El contacto no existe');
      customer.contacts = customer.contacts.filter((contact) => contact !== known);
    }
    return success({});
  }

  /**
   * Changes the e-mail address or phone number to sign in with. The first call sends a one-time code to the old one,
   * and the second call contains this code.
   */
  function changeSignInName(call: CustomerCall): IdentityResponse {
    const { customer } = call;
    const request = call.within('alternateUsername');
    const { kind, value } = contactIn(request);
    const contact = customer.contacts.find((known) => known.value === value);
    if (!contact?.isVerified) throw refusal(400, 'USER:ERR2', 'El contacto no está verificado');
    // The new name may belong to nobody or already to this customer. Any other owner is a
    // conflict.
    if (![undefined, customer].includes(world.customer(value)))
      throw refusal(409, 'USER:ERR3', 'El contacto ya se usa');

    // The e-mail address takes precedence, even if the phone number is what changes. The customer
    // isn't altered before the code is accepted, so both calls work out the same address and the
    // code is checked against the one it was sent to.
    const to = customer.email ? { email: customer.email } : { phone: customer.phone };
    const address = Object.values(to)[0] ?? value;
    if (request.body['code'] === undefined) {
      messages.sendCode('sign-in name', address);
      return success(to);
    }
    if (!messages.useCode('sign-in name', address, request.body['code']))
      return unsuccessful('USER:ERR4', 'El código no es correcto');
    customer[kind] = value;
    // The contact leaves the list because it is now the sign-in name itself.
    customer.contacts = customer.contacts.filter((known) => known !== contact);
    return success({});
  }

  // Both paths share their handlers: the field `phone` in the body, not the path, decides the kind
  // of contact.
  for (const path of ['/users/:uuid/contact-mediums/phones', '/users/:uuid/contact-mediums/emails']) {
    identity.post(path, (call): IdentityResponse => {
      messages.sendCode('contact', contactOf(call).value);
      return success({});
    });

    identity.put(path, (call): IdentityResponse => {
      const contact = contactOf(call);
      if (!messages.useCode('contact', contact.value, call.requireFields('code').code))
        return unsuccessful('CONTACT-MEDIUM:ERR2', 'El código no es correcto');
      contact.isVerified = true;
      return success({});
    });
  }

  function contactOf(call: CustomerCall): Contact {
    call.requireOwnUuid();
    requireTrace(call);
    requireWord(call, 'country', country);
    const { value } = contactIn(call);
    const contact = call.customer.contacts.find((known) => known.value === value);
    if (!contact) throw refusal(404, 'CONTACT-MEDIUM:ERR1', 'El contacto no existe');
    return contact;
  }

  function contactIn(call: Call): Pick<Contact, 'kind' | 'value'> {
    const kind = 'phone' in call.body ? 'phone' : 'email';
    return { kind, value: addressOf(kind, call.requireFields(kind)[kind]) };
  }

  function addressOf(kind: Contact['kind'], text: string): string {
    if (kind === 'email') return text;
    // With the dialling code 502, the text "41234567" becomes "50241234567". A text that already
    // has the prefix would get it twice, which is why `changeContacts` doesn't call this for a
    // number to remove.
    const phone = DiallingCode[country] + text;
    if (splitPhoneNumber(phone)?.country !== country) throw refuse(400, `"${text}" is no number of ${country}`);
    return phone;
  }

  app.get('/api/v2.0/party/uuid/:uuid/accounts/deletedetails', (call) => {
    call.requireOwnUuid();
    return { config: deletion };
  });

  app.put('/api/v2.0/party/uuid/:uuid/accounts/delete', (call) => {
    call.requireOwnUuid();
    if (call.requireFields('confirmationKeyWord').confirmationKeyWord !== DELETION_WORD) {
      const message = { value: `Escribe ${DELETION_WORD} para confirmar.` };
      return { data: { result: false, keywordValid: false, message } };
    }
    // Shortens the shared list in place, so that lookups in it, such as the one that renews Auth0
    // tokens, no longer find the customer.
    world.customers.splice(world.customers.indexOf(call.customer), 1);
    return { data: { result: true, keywordValid: true } };
  });
}

/**
 * Must stand above `deletion`, which calls it while the module loads. `deletion` itself is read
 * only when a request arrives, so it can stand below the routes.
 */
const line = (value: string) => ({ show: true, value });

const deletion = {
  title: line('Borrar usuario'),
  subtitle: line('Antes de irte, ten en cuenta'),
  details: [
    line('Ya no podrás entrar a Kelda con este usuario.'),
    line('Tus servicios siguen activos, y sus facturas se siguen cobrando.'),
    line('Las tarjetas que guardaste se eliminan.'),
  ],
  disclaimer: { show: true, title: 'Importante', label: 'un usuario borrado no se puede recuperar.' },
  actions: { delete: { show: true, label: 'BORRAR MI USUARIO' }, finish: { show: true, label: 'BORRAR' } },
  forms: {
    confirmation: {
      show: true,
      type: 'text',
      label: `Para confirmar, escribe ${DELETION_WORD}`,
      placeholder: DELETION_WORD,
    },
  },
};
