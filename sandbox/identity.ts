/*
 * Serves the signed-in user's profile and renews the tokens of their session. Both token routes
 * end in `tokens.renewed`, which gets the customer and the sign-in that the session already has.
 * Renewal is declared on `openIdentity` and finds the customer through the refresh token, while
 * the handlers on `identity` receive the customer with the call.
 */
import type { IdentityResponse, SessionTokens, UserBody } from '@core/records/identity';
import type { BackEnds } from './back-ends';
import { refusal, requireTrace, success } from './identity-answers';

/** The signed-in user and their session. */
export function identityRoutes({ identity, openIdentity, world }: BackEnds): void {
  const { tokens } = world;

  openIdentity.get('/auth/refresh-token', (call): IdentityResponse<SessionTokens> => {
    const session = tokens.sessionOf(call.header('x-refresh-token'));
    const claims = tokens.read(call.header('x-id-token') ?? '');
    const customer = world.customers.find(({ uuid }) => uuid === session?.uuid);
    // Both tokens have to belong to one user: a refresh token sent with another user's ID token
    // gets the 401, as does an unknown session.
    if (!session || !customer || claims?.['custom:UUID'] !== session.uuid) {
      throw refusal(401, 'REFRESH-TOKEN:ERR1', 'La sesión no se puede renovar');
    }
    return success(tokens.renewed(customer, session.signIn));
  });

  identity.get('/users/me', ({ customer }): IdentityResponse<UserBody> => {
    // Null instead of undefined keeps both keys in the answer, because JSON leaves out undefined
    // values.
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
}
