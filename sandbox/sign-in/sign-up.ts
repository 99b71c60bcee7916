/*
 * Registers customers in the sandbox's shared world and clears the obstacle that keeps an
 * unconfirmed one from being signed in. A registration stores the customer first, then, if the
 * world asks for confirmation, marks them `unconfirmed` and sends a link or a code. The code comes
 * back through the confirmation endpoint, while the link opens a page. Both find the stored
 * customer and remove the mark, and a resend works only while it is there.
 */
import type { IdentityResponse } from '@core/records/identity';
import { DiallingCode } from '../../src/app/core/names/countries';
import type { BackEnds } from '../back-ends/back-ends';
import { refusal, requireTrace, requireWord, unsuccessful, success } from '../back-ends/identity-answers';
import { refuse, type Call } from '../http/endpoints';
import { htmlPage } from '../http/html-page';
import { newCustomer, type Customer } from '../world/customers';
import type { Messages } from '../world/messages';
import { requireStrong } from './passwords';

/** Declares the endpoints that register new customers and confirm their e-mail address or phone number. */
export function signUpRoutes({ openIdentity, outside, world }: BackEnds): void {
  const { country, messages } = world;

  openIdentity.post('/users', (call): IdentityResponse => {
    const { password } = call.requireFields('password');
    const { givenName, familyName } = call.within('party').requireFields('givenName', 'familyName');
    requireTrace(call);
    requireWord(call, 'appCountry', country.toLowerCase());
    const address = newAddress(call);
    // Runs before anything is stored, so a refused registration leaves the world as it was.
    if (world.customer(address.user) || world.mobileLine(address.phone))
      throw refusal(409, 'PUBLIC-SELF-SIGN-UP:ERR3', 'La cuenta ya existe');
    requireStrong(password, 'PUBLIC-SELF-SIGN-UP:ERR4');

    const customer = newCustomer({ ...address, password, givenName, familyName });
    world.customers.push(customer);
    const body = { uuid: customer.uuid };
    if (!world.signUpCode) return success(body);
    // The customer is already in `world.customers`, and this changes that same object. Without the
    // mark, `unconfirmed` would refuse both the code and a resend.
    customer.signInObstacle = 'unconfirmed';
    sendConfirmation(customer, messages, call.origin);
    // The answer counts as unsuccessful although the account now exists, so it still carries the
    // `uuid`. The error code tells which confirmation is due: ERR1 for e-mail, ERR2 for phone.
    return { ...unsuccessful(customer.email ? 'PUBLIC-SELF-SIGN-UP:ERR1' : 'PUBLIC-SELF-SIGN-UP:ERR2'), body };
  });

  /**
   * Reads the e-mail address or phone number with which a new customer signs up. With a phone number, they also get the
   * line that has it.
   */
  function newAddress(call: Call): Pick<Customer, 'user'> & Partial<Customer> {
    // The two tests are equal when both fields are present or both are absent, so exactly one gets
    // through.
    if ('email' in call.body === 'phone' in call.body) throw refuse(400, 'Either "email" or "phone" is needed');
    if ('email' in call.body) {
      const email = call.requireFields('email').email.toLowerCase();
      if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) throw refuse(400, `"${email}" is no e-mail address`);
      return { user: email, email };
    }
    const number = call.requireFields('phone').phone;
    const phone = DiallingCode[country] + number;
    const line = world.line(phone);
    if (!line) throw refusal(400, 'PUBLIC-SELF-SIGN-UP:ERR5', 'La línea no se reconoce');
    // `user` keeps the number as typed, while `phone` has the dialling prefix, under which codes
    // are sent and checked.
    return { user: number, phone, lines: [line] };
  }

  openIdentity.post('/auth/confirm-sign-up', (call): IdentityResponse => {
    const { username, confirmationCode } = call.requireFields('username', 'confirmationCode', 'country', 'deviceId');
    requireTrace(call);
    requireWord(call, 'country', country.toLowerCase());
    const customer = unconfirmed(username);
    // Purpose and phone must equal those that `sendConfirmation` passes to `sendCode`. After a
    // wrong code the mark stays.
    if (!messages.useCode('sign up', customer.phone ?? '', confirmationCode))
      return unsuccessful('CONFIRM-SIGN-UP:ERR2', 'El código no es correcto');
    customer.signInObstacle = undefined;
    return success({});
  });

  openIdentity.post('/auth/resend-confirmation-code', (call): IdentityResponse => {
    const name = 'email' in call.body ? 'email' : 'username';
    const username = call.requireFields(name, 'country')[name];
    requireTrace(call);
    // With `username`, the country may also be in lower case, as in "pa" beside "PA".
    requireWord(call, 'country', country, ...(name === 'username' ? [country.toLowerCase()] : []));
    sendConfirmation(unconfirmed(username), messages, call.origin);
    return success({});
  });

  function unconfirmed(username: string): Customer {
    const customer = world.customer(username);
    // An unknown customer and one who is already confirmed get the same refusal.
    if (customer?.signInObstacle === 'unconfirmed') return customer;
    throw refusal(400, 'CONFIRM-SIGN-UP:ERR1', 'No hay una cuenta por verificar con este usuario');
  }

  outside.get('/backend/pages/confirmar/:uuid', ({ path }) => {
    const customer = world.customers.find(({ uuid }) => uuid === path['uuid']);
    if (!customer) return htmlPage('El enlace ya no es válido', 'Regístrate de nuevo.');
    // Clears only this obstacle, so any other stays. Opening the link again changes nothing and
    // shows the same page.
    if (customer.signInObstacle === 'unconfirmed') customer.signInObstacle = undefined;
    return htmlPage('Tu correo está verificado', '<a href="/ingresar/correo">Ingresar a Kelda</a>');
  });
}

/** Sends a new customer a link by mail or a one-time code by SMS, to confirm the e-mail address or phone number. */
export function sendConfirmation({ uuid, email, phone }: Customer, messages: Messages, origin: string): void {
  // E-mail takes precedence if a customer has both, and with neither nothing is sent.
  if (email) {
    const link = `${origin}/backend/pages/confirmar/${uuid}`;
    messages.send({ to: email, text: 'Verifica tu correo para usar Kelda', link });
  } else if (phone) messages.sendCode('sign up', phone);
}
