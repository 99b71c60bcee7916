import type { IdentityResponse } from '@core/records/identity';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { Refusal, refuse, type Call } from '../http/endpoints';
import type { Tokens } from '../world/tokens';
import type { CustomerCall } from './back-ends';

export const success = <Body>(body: Body): IdentityResponse<Body> => ({ success: true, status: [], body });

/**
 * Returns an answer that has the status 200, but refuses something such as a wrong code, or asks for the next step of a
 * flow.
 */
export const unsuccessful = (code: string, errorDetails?: string): IdentityResponse<never> => ({
  success: false,
  status: [{ code, ...(errorDetails && { errorDetails }) }],
});

export const refusal = (status: ContentfulStatusCode, code: string, errorDetails: string): Refusal =>
  new Refusal(status, { success: false, status: [{ code, errorDetails }] });

/**
 * Refuses a request without the field "trace". Every request that changes data must contain it, to name the channel
 * through which the user came.
 */
export function requireTrace({ body }: Call): void {
  const trace = body['trace'] as Record<string, unknown> | undefined;
  if (!['viredove', 'unara'].includes(String(trace?.['creationChannel'])) || !trace?.['creationChannelType']) {
    throw refuse(400, 'The field "trace" is missing');
  }
}

/**
 * Refuses a request unless the value of the given field is one of the given words. Letter case matters: some requests
 * need the country in small letters, others in capitals.
 */
export function requireWord({ body }: Call, name: string, ...words: string[]): void {
  const word = String(body[name]);
  if (!words.includes(word)) throw refuse(400, `"${name}" can't be "${word}"`);
}

/**
 * Refuses a request without the session's access token. A change of the password and a global sign-out must contain it
 * unencrypted.
 */
export function requireAccessToken({ body, customer }: CustomerCall, tokens: Tokens): void {
  const claims = tokens.read(String(body['cognitoAccessToken']), 'access');
  if (claims?.['custom:UUID'] !== customer.uuid) throw refuse(400, 'The field "cognitoAccessToken" is none of theirs');
}
