/*
 * Turns different proofs of identity into a session: a password, a code sent to a phone, a proof
 * of the line, or a Google or Facebook profile. A password sign-in may first meet the customer's
 * signInObstacle, whose entry in obstacleAnswers refuses it, asks for more, or answers without
 * tokens. Sign-ins by line end in byLine, and the others open their session through world.tokens
 * directly. Sent codes are kept by world.messages, and challenges for temporary passwords in a map
 * here.
 */
import { randomUUID } from 'node:crypto';
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import { DiallingCode } from '../../src/app/core/names/countries';
import type { BackEnds } from '../back-ends/back-ends';
import { refusal, requireTrace, requireWord, unsuccessful, success } from '../back-ends/identity-answers';
import type { Call } from '../http/endpoints';
import type { Customer, SignInObstacle } from '../world/customers';
import { requireStrong } from './passwords';
import { sendConfirmation } from './sign-up';

/** Declares the endpoints for the sign-in by password, one-time code, the mobile network, Google and Facebook. */
export function signInRoutes({ openIdentity, world }: BackEnds): void {
  const { country, messages, tokens } = world;
  const byPassword = (customer: Customer) => success(tokens.openSession(customer, 'username-password'));
  /** Sign-ins with a temporary password that has to be replaced, by their session id. */
  const challenges = new Map<unknown, Customer>();

  // Works in two rounds. The first request has no code, so one is sent and the obstacle's own
  // name, such as "LOGIN:ERR5", is returned as the status. The app then repeats username and
  // password together with the code, comes through the same obstacle again and gets a session. The
  // obstacle itself stays, so the next sign-in needs a new code.
  const askForCode = (customer: Customer, code: SignInObstacle, to = '', { body }: Call): IdentityResponse => {
    if (body['code'] === undefined) {
      messages.sendCode('second factor', to);
      return unsuccessful(code);
    }
    if (!messages.useCode('second factor', to, body['code']))
      throw refusal(401, 'LOGIN:ERR3', 'El código no es correcto');
    return byPassword(customer);
  };

  // The Record type requires an entry for each obstacle, so a new SignInObstacle doesn't compile
  // until it has an answer here.
  const obstacleAnswers: Record<SignInObstacle, (customer: Customer, call: Call) => IdentityResponse> = {
    unconfirmed(customer, { origin }) {
      sendConfirmation(customer, messages, origin);
      throw refusal(401, 'LOGIN:ERR1', 'La cuenta no está verificada');
    },
    'temporary password'(customer) {
      const session = randomUUID();
      // The entry is not removed after use. A second replacement is stopped by the check of
      // signInObstacle in replaceTemporaryPassword.
      challenges.set(session, customer);
      return { ...unsuccessful('LOGIN:ERR4'), body: { challengeName: 'NEW_PASSWORD_REQUIRED', session } };
    },
    'no tokens': () => success({}),
    'LOGIN:ERR5': (customer, call) => askForCode(customer, 'LOGIN:ERR5', customer.email, call),
    'LOGIN:ERR6': (customer, call) => askForCode(customer, 'LOGIN:ERR6', customer.phone, call),
    'LOGIN:ERR7': (customer, call) => askForCode(customer, 'LOGIN:ERR7', customer.phone, call),
  };

  openIdentity.post('/auth/login', (call): IdentityResponse => {
    const { username, password } = call.requireFields('username', 'password', 'country');
    requireTrace(call);
    // This has to come before the check of the country: the answer to a challenge gives it in
    // capitals, "PA", but a first sign-in in small letters, "pa". In an answer, the field password
    // also holds the new password, which would fail the comparison below.
    if ('challengeName' in call.body) return replaceTemporaryPassword(call);
    requireWord(call, 'country', country.toLowerCase());
    const customer = world.customer(username);
    // An unknown user and a wrong password get the same answer, so it doesn't tell which usernames
    // exist.
    if (!customer || customer.password !== password)
      throw refusal(401, 'LOGIN:ERR2', 'El usuario o la contraseña no son correctos');
    return customer.signInObstacle ? obstacleAnswers[customer.signInObstacle](customer, call) : byPassword(customer);
  });

  function replaceTemporaryPassword(call: Call): IdentityResponse {
    const { username, password, session } = call.requireFields('username', 'password', 'session');
    requireWord(call, 'challengeName', 'NEW_PASSWORD_REQUIRED');
    requireWord(call, 'country', country);
    const customer = challenges.get(session);
    // The session id alone isn't enough: the username must lead to the very customer object for
    // whom the challenge was made.
    if (!customer || customer !== world.customer(username))
      throw refusal(401, 'LOGIN:ERR3', 'La contraseña temporal ha vencido');
    // Refuse the request if the temporary password has already been replaced, in another browser tab or by a reset.
    if (customer.signInObstacle !== 'temporary password')
      throw refusal(401, 'LOGIN:ERR2', 'El usuario o la contraseña no son correctos');
    // A weak password is refused before anything changes, so the user can try again with the same
    // session id.
    requireStrong(password, 'LOGIN:ERR8');
    customer.password = password;
    // Without this, later sign-ins with the new password would be asked to replace it again.
    customer.signInObstacle = undefined;
    return byPassword(customer);
  }

  openIdentity.post('/auth/login/phone', (call): IdentityResponse => {
    const { phone } = call.requireFields('phone', 'country');
    requireTrace(call);
    // A code can be requested with the name of any country in DiallingCode, whereas the request
    // that returns the code must name the sandbox's own.
    requireWord(call, 'country', ...Object.keys(DiallingCode));
    if (!world.line(phone)) throw refusal(404, 'HE-OTP-LOGIN:ERR2', 'La línea no se reconoce');
    messages.sendCode('sign in', phone);
    return success({});
  });

  openIdentity.put('/auth/login/phone', (call): IdentityResponse<SessionTokens> => {
    const { phone, code } = call.requireFields('phone', 'country', 'code');
    requireTrace(call);
    requireWord(call, 'country', country);
    // A wrong code is returned as an unsuccessful answer, not thrown as a 401 as with the second
    // factor.
    if (!messages.useCode('sign in', phone, code)) return unsuccessful('HE-OTP-LOGIN:ERR3', 'El código no es correcto');
    return byLine(world.ownerOf(phone), 'sms');
  });

  openIdentity.post('/auth/login/phone/he', (call): IdentityResponse<SessionTokens> => {
    requireTrace(call);
    // The proof arrives as "code" or as "msisdnHash", matching the redirect and the direct answer
    // in header-enrichment.ts. If both are present, "code" wins.
    const customer = world.redeemLineProof(call.body['code'] ?? call.body['msisdnHash']);
    if (!customer) throw refusal(401, 'HE-OTP-LOGIN:ERR2', 'La línea no se reconoce');
    return byLine(customer, 'header-enrichment');
  });

  function byLine(customer: Customer, connection: string): IdentityResponse<SessionTokens> {
    // Both sign-ins by line pass through here, so neither opens a session for a customer who is
    // known by e-mail. By then the code or proof has already been redeemed.
    if (customer.isKnownByEmail) return unsuccessful('HE-OTP-LOGIN:ERR1', 'La línea es de un usuario con correo');
    return success(tokens.openSession(customer, connection, false));
  }

  openIdentity.post('/auth/login/social', (call): IdentityResponse<SessionTokens> => {
    requireTrace(call);
    // If Google or Facebook gives no token, the app sends an empty request.
    if (!call.body['hyperProfile']) throw refusal(401, 'SOCIAL_LOGIN:ERR1', 'Falta el ingreso del proveedor');
    const { email } = call.requireFields('email');
    requireWord(call, 'appCountry', country);
    const profile = call.within('hyperProfile');
    profile.requireFields('token');
    requireWord(profile, 'provider', 'google', 'facebook');
    const customer = world.customer(email);
    if (!customer) throw refusal(401, 'SOCIAL_LOGIN:ERR3', 'Nadie usa este correo');
    // Only an unconfirmed account stops this sign-in. The other obstacles, such as a temporary
    // password or a second factor, belong to the sign-in by password and are not consulted.
    if (customer.signInObstacle === 'unconfirmed')
      throw refusal(401, 'SOCIAL_LOGIN:ERR2', 'El correo no está verificado');
    return success(tokens.openSession(customer, 'social'));
  });
}
