import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import type { BackEnds, CustomerCall } from '../back-ends/back-ends';
import {
  refusal,
  requireAccessToken,
  requireTrace,
  requireWord,
  unsuccessful,
  success,
} from '../back-ends/identity-answers';
import { refuse } from '../http/endpoints';
import type { Customer } from '../world/customers';

/**
 * Declares the endpoints that reset and change passwords, and set the first password of customers who signed in with
 * their line.
 */
export function passwordRoutes({ identity, openIdentity, world }: BackEnds): void {
  const { country, messages, tokens } = world;

  openIdentity.post('/auth/forgot-password', (call): IdentityResponse => {
    const { username } = call.requireFields('username', 'country');
    requireTrace(call);
    requireWord(call, 'country', country);
    messages.sendCode('forgotten password', addressOf(username));
    return success({});
  });

  openIdentity.put('/auth/forgot-password', (call): IdentityResponse => {
    const { username, confirmationCode, newPassword } = call.requireFields(
      'username',
      'country',
      'confirmationCode',
      'newPassword',
    );
    requireTrace(call);
    requireWord(call, 'country', country);
    const address = addressOf(username);
    requireStrong(newPassword, 'FORGOT-PASSWORD:ERR3');
    if (!messages.useCode('forgotten password', address, confirmationCode))
      return unsuccessful('FORGOT-PASSWORD:ERR2', 'El código no es correcto');
    const customer = world.customer(username) as Customer;
    customer.password = newPassword;
    if (customer.signInObstacle === 'temporary password') customer.signInObstacle = undefined;
    return success({});
  });

  /** Returns the e-mail address or phone number that the user signs in with, to which codes are sent. */
  function addressOf(username: string): string {
    const customer = world.customer(username);
    const address = username.includes('@') ? customer?.email : customer?.phone;
    if (!address) throw refusal(404, 'FORGOT-PASSWORD:ERR1', 'No encontramos una cuenta con este usuario');
    return address;
  }

  identity.post('/users/me/change-password', (call): IdentityResponse => {
    const { customer } = call;
    const { username, oldPassword, newPassword } = call.requireFields(
      'username',
      'oldPassword',
      'newPassword',
      'country',
    );
    requireTrace(call);
    requireWord(call, 'country', country);
    requireAccessToken(call, tokens);
    if (world.customer(username) !== customer) throw refuse(403, 'The user is another one');
    if (!customer.password || oldPassword !== customer.password)
      throw refusal(400, 'CHANGE-PASSWORD:ERR1', 'La contraseña anterior no es correcta');
    requireStrong(newPassword, 'CHANGE-PASSWORD:ERR2');
    customer.password = newPassword;
    return success({});
  });

  identity.post('/users/me/auth/set-password-flow', (call): IdentityResponse => {
    call.within('mfa').requireFields('deviceId');
    requireWord(call, 'appCountry', country);
    const to = checkPassword(call);
    if (!world.passwordCode) return unsuccessful('SET-PASSWORD-OTP:SKIP-OTP-VALIDATION');
    messages.sendCode('new password', to);
    return unsuccessful('SET-PASSWORD-OTP:OTP-SENT');
  });

  identity.post('/users/me/auth/set-password', (call): IdentityResponse<SessionTokens> => {
    requireWord(call, 'appCountry', country, country.toLowerCase());
    const to = checkPassword(call);
    if (world.passwordCode && !messages.useCode('new password', to, call.body['otp']))
      return unsuccessful('SET-PASSWORD:ERR3', 'El código no es correcto');

    const { customer, body } = call;
    if (!customer.password) {
      customer.password = String(body['password']);
      if (body['email']) customer.email = to;
      // A name with only one word has no family name.
      const { givenName, familyName = '' } = (body['party'] ?? {}) as Partial<Customer>;
      if (givenName) Object.assign(customer, { givenName, familyName });
    }
    return success(tokens.openSession(customer, 'username-password'));
  });

  /**
   * Checks the password in the request: customers who have one must enter it, all others choose their first one.
   * Returns where to send the one-time code: to the e-mail address in the request, otherwise to the customer's phone
   * number or e-mail address.
   */
  function checkPassword(call: CustomerCall): string {
    const { customer, body } = call;
    const { password } = call.requireFields('password');
    requireTrace(call);
    if (customer.password && password !== customer.password)
      throw refusal(401, 'SET-PASSWORD:ERR1', 'La contraseña no es correcta');
    requireStrong(password, 'SET-PASSWORD:ERR2');
    if (!body['email']) return customer.phone ?? customer.email ?? '';
    const email = call.requireFields('email').email.toLowerCase();
    if (![undefined, customer].includes(world.customer(email)))
      throw refusal(409, 'SET-PASSWORD-OTP:EMAIL-ALREADY-EXIST', 'El correo ya está registrado');
    return email;
  }
}

/**
 * Refuses a password that is shorter than eight characters, contains blanks, or lacks a small letter, capital letter,
 * digit or symbol.
 */
export function requireStrong(password: string, code: string): void {
  const kinds = [/^[!-~]{8,}$/, /[a-z]/, /[A-Z]/, /\d/, /[^a-zA-Z\d]/];
  if (!kinds.every((kind) => kind.test(password))) throw refusal(400, code, 'La contraseña no es segura');
}
