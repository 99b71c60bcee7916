import type { IdentityResponse, SessionTokens, UserBody } from '@core/records/identity';
import { DiallingCode } from '../src/app/core/names/countries';
import type { BackEnds } from './back-ends';
import { Refusal } from './endpoints';
import { refusal, requireTrace, requireWord, step, success } from './identity-answers';

/** The signed-in user, their session, and the lines that they link. */
export function identityRoutes({ identity, openIdentity, world }: BackEnds): void {
  const { messages, tokens } = world;

  openIdentity.get('/auth/refresh-token', (call): IdentityResponse<SessionTokens> => {
    const session = tokens.sessionOf(call.header('x-refresh-token'));
    const claims = tokens.read(call.header('x-id-token') ?? '');
    const customer = world.customers.find(({ uuid }) => uuid === session?.uuid);
    if (!session || !customer || claims?.['custom:UUID'] !== session.uuid) {
      throw refusal(401, 'REFRESH-TOKEN:ERR1', 'La sesión no se puede renovar');
    }
    return success(tokens.renewed(customer, session.signIn));
  });

  identity.get('/users/me', ({ customer }): IdentityResponse<UserBody> => {
    const { uuid, email = null, phone = null, givenName, familyName, gender, documents, lines } = customer;
    return success({
      digitalIdentity: { uuid, email, phone, party: { givenName, familyName, gender }, identificationList: documents },
      customerAccountList: lines.map(({ account }) => ({ customerAccountId: account.customerAccountId })),
    });
  });

  // Reads the linked accounts anew; the token that comes back knows them.
  identity.patch('/users/me/accounts', (call): IdentityResponse<SessionTokens> => {
    call.fields('country');
    requireTrace(call);
    return success(tokens.renewed(call.customer, call.signIn));
  });

  identity.post('/users/me/accounts/mobile', (call): IdentityResponse => {
    const { phone } = call.fields('phone', 'country');
    requireTrace(call);
    requireWord(call, 'country', ...Object.keys(DiallingCode).map((code) => code.toLowerCase()));
    if (!world.line(phone)) throw refusal(404, 'ACCOUNTS:ERR1', 'La línea no se reconoce');
    messages.sendCode('link a line', phone);
    return success({});
  });

  identity.put('/users/me/accounts/mobile', (call): IdentityResponse<SessionTokens> => {
    const { phone, code } = call.fields('phone', 'country', 'code');
    requireTrace(call);
    requireWord(call, 'country', world.country.toLowerCase());
    if (!messages.useCode('link a line', phone, code)) return step('ACCOUNTS:ERR2', 'El código no es correcto');
    const { customer, signIn } = call;
    const line = world.line(phone);
    if (!line || customer.lines.includes(line)) throw new Refusal(409, { errors: [{ errorCode: 'ERR415' }] });
    customer.lines.push(line);
    return success(tokens.renewed(customer, signIn));
  });
}
