/*
 * Serves the profile of the signed-in user and decides how their session goes on or ends. The
 * renewal is declared on openIdentity and finds the customer through the refresh token, whereas
 * the endpoints on identity receive the customer with the call. They share world.tokens, where
 * sessions are looked up, renewed and forgotten.
 */
import type { IdentityResponse, SessionTokens, UserBody } from '@core/records/identity';
import type { CountryCode } from '@core/names/countries';
import type { BackEnds } from '../back-ends/back-ends';
import { refusal, requireAccessToken, requireTrace, success } from '../back-ends/identity-answers';
import { refuse } from '../http/endpoints';
import type { Contact, Customer } from '../world/customers';

/** Declares the endpoints for the data of the signed-in user, and for the renewal and end of their session. */
export function identityRoutes({ identity, openIdentity, world }: BackEnds): void {
  const { tokens } = world;

  openIdentity.get('/auth/refresh-token', (call): IdentityResponse<SessionTokens> => {
    const session = tokens.sessionOf(call.header('x-refresh-token'));
    const claims = tokens.read(call.header('x-id-token') ?? '');
    const customer = world.customers.find(({ uuid }) => uuid === session?.uuid);
    // Both tokens must belong to the same customer. If the id token is missing or unreadable,
    // claims has no UUID to compare, so the renewal is refused as well.
    if (!session || !customer || claims?.['custom:UUID'] !== session.uuid) {
      throw refusal(401, 'REFRESH-TOKEN:ERR1', 'La sesión no se puede renovar');
    }
    return success(tokens.renew(customer, session.signIn));
  });

  identity.get('/users/me', ({ customer }) => success(userBody(customer, world.country)));

  // A sign-out only prevents renewals: tokens that were already issued stay valid until they expire.
  identity.delete('/users/me/auth/logout', (call): IdentityResponse | Response => {
    const { uuid } = call.customer;
    // Only the literal false ends a single session. If the field is missing, true or the text
    // "false", the sign-out ends all sessions of the customer and needs the access token.
    if (call.body['globalLogout'] === false) {
      const { auth0RefreshToken: token } = call.requireFields('auth0RefreshToken');
      // An unknown token has no session, so its uuid is undefined and it is refused like a token
      // of another customer.
      if (tokens.sessionOf(token)?.uuid !== uuid) throw refuse(400, 'The field "auth0RefreshToken" is none of theirs');
      tokens.forgetSession(token);
      return new Response();
    }
    requireAccessToken(call, tokens);
    tokens.forgetSessions(uuid);
    return success({});
  });

  // Reads the linked accounts again and answers with a token that contains them.
  identity.patch('/users/me/accounts', (call): IdentityResponse<SessionTokens> => {
    // The country only has to be present; its value is not compared with the sandbox's.
    call.requireFields('country');
    requireTrace(call);
    return success(tokens.renew(call.customer, call.signIn));
  });
}

function userBody(customer: Customer, appCountry: CountryCode): UserBody {
  // The default null keeps email and phone in the JSON, which would drop undefined fields.
  const { uuid, email = null, phone = null, givenName, familyName, gender, documents, contacts, lines } = customer;
  // One flag serves both the address and the phone number. Other obstacles, such as a temporary
  // password, still count as confirmed.
  const isConfirmed = customer.signInObstacle !== 'unconfirmed';
  const contactsOf = (wanted: Contact['kind']) =>
    contacts
      .filter(({ kind }) => kind === wanted)
      .map(({ value, isVerified }) => ({ value, verified: isVerified, lifecycle: { isActive: true } }));
  return {
    digitalIdentity: {
      uuid,
      appCountry,
      email,
      emailVerified: !!email && isConfirmed,
      phone,
      phoneVerified: !!phone && isConfirmed,
      party: { givenName, familyName, formattedName: `${givenName} ${familyName}`.trim(), gender },
      contactMedium: {
        phoneList: contactsOf('phone').map(({ value, ...state }) => ({ phone: value, ...state })),
        emailList: contactsOf('email').map(({ value, ...state }) => ({ email: value, ...state })),
      },
      identificationList: documents,
      trace: { creationChannel: 'viredove', creationChannelType: 'web' },
    },
    customerAccountList: lines.map(({ account }) => ({ customerAccountId: account.customerAccountId })),
  };
}
