import type { IdentityResponse, SessionTokens, UserBody } from '@core/records/identity';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import type { BackEnds } from './back-ends';
import { PASSWORD } from './customers';
import { refuse, Refusal, type Call } from './endpoints';

/** The one-time code that is right. */
export const CODE = '123456';

/** User names that meet a certain answer, whatever the password. Those that get in do so as "ana". */
const outcomes = new Map<string, (call: Call) => IdentityResponse | undefined>(
  Object.entries({
    sinverificar: () => {
      throw refusal(401, 'LOGIN:ERR1', 'La cuenta no está verificada');
    },
    sinclave: () => ({ ...step('LOGIN:ERR4'), body: { challengeName: 'NEW_PASSWORD_REQUIRED', session: 'sandbox' } }),
    codigo: ({ body }: Call) => {
      if (body['code'] === undefined) return step('LOGIN:ERR6');
      if (body['code'] !== CODE) throw refusal(401, 'LOGIN:ERR3', 'El código no es correcto');
      return undefined;
    },
    sintoken: () => ({ success: true, status: [], body: {} }),
  }),
);

export function identityRoutes({ identity, openIdentity, world }: BackEnds): void {
  openIdentity.post('/auth/login', (call): IdentityResponse => {
    const { username, password, country } = call.fields('username', 'password', 'country');
    requireTrace(call);
    if (country !== world.country.toLowerCase()) throw refuse(400, `"country" can't be "${country}"`);

    const name = username.split('@')[0];
    const answer = outcomes.get(name)?.(call);
    if (answer) return answer;

    const customer = world.customer(outcomes.has(name) ? 'ana' : username);
    if (!customer || password !== PASSWORD)
      throw refusal(401, 'LOGIN:ERR2', 'El usuario o la contraseña no son correctos');
    return success(world.tokens.open(customer, 'username-password'));
  });

  openIdentity.post('/auth/login/phone/he', (call): IdentityResponse<SessionTokens> => {
    requireTrace(call);
    const customer = world.recognised(call.body['code'] ?? call.body['msisdnHash']);
    if (!customer) throw refusal(401, 'HE-OTP-LOGIN:ERR2', 'La línea no se reconoce');
    return success(world.tokens.open(customer, 'header-enrichment', false));
  });

  openIdentity.get('/auth/refresh-token', (call): IdentityResponse<SessionTokens> => {
    const session = world.tokens.sessionOf(call.header('x-refresh-token'));
    const claims = world.tokens.read(call.header('x-id-token') ?? '');
    const customer = world.customers.find(({ uuid }) => uuid === session?.uuid);
    if (!session || !customer || claims?.['custom:UUID'] !== session.uuid) {
      throw refusal(401, 'REFRESH-TOKEN:ERR1', 'La sesión no se puede renovar');
    }
    return success(world.tokens.renewed(customer, session.signIn));
  });

  openIdentity.post('/auth/forgot-password', (call): IdentityResponse => {
    const { username } = call.fields('username', 'country');
    requireTrace(call);
    if (!world.customer(username))
      throw refusal(404, 'FORGOT-PASSWORD:ERR1', 'No encontramos una cuenta con este usuario');
    return success({});
  });

  identity.get('/users/me', ({ customer }): IdentityResponse<UserBody> => {
    const { uuid, email, phone, givenName, familyName, gender, documents, lines } = customer;
    return success({
      digitalIdentity: { uuid, email, phone, party: { givenName, familyName, gender }, identificationList: documents },
      customerAccountList: lines.map(({ account }) => ({ customerAccountId: account.customerAccountId })),
    });
  });

  // Reads the linked accounts anew; the token that comes back knows them.
  identity.patch('/users/me/accounts', (call): IdentityResponse<SessionTokens> => {
    call.fields('country');
    requireTrace(call);
    return success(world.tokens.renewed(call.customer, call.signIn));
  });
}

const success = <Body>(body: Body): IdentityResponse<Body> => ({ success: true, status: [], body });

/** A step of a flow, which is no failure. */
const step = (code: string): IdentityResponse => ({ success: false, status: [{ code }] });

const refusal = (status: ContentfulStatusCode, code: string, errorDetails: string): Refusal =>
  new Refusal(status, { success: false, status: [{ code, errorDetails }] });

/** Every write tells where its user came from. */
function requireTrace({ body }: Call): void {
  const trace = body['trace'] as Record<string, unknown> | undefined;
  if (!['viredove', 'unara'].includes(String(trace?.['creationChannel'])) || !trace?.['creationChannelType']) {
    throw refuse(400, 'The field "trace" is missing');
  }
}
