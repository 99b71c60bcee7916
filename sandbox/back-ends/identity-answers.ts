import type { IdentityResponse } from '@core/records/identity';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { Refusal, refuse, type Call } from '../http/endpoints';
import type { Tokens } from '../world/tokens';
import type { CustomerCall } from './back-ends';

export const success = <Body>(body: Body): IdentityResponse<Body> => ({ success: true, status: [], body });

/** A step of a flow, or a refusal inside a 200, as the one for a wrong code. */
export const step = (code: string, errorDetails?: string): IdentityResponse<never> => ({
  success: false,
  status: [{ code, ...(errorDetails && { errorDetails }) }],
});

export const refusal = (status: ContentfulStatusCode, code: string, errorDetails: string): Refusal =>
  new Refusal(status, { success: false, status: [{ code, errorDetails }] });

/** Every write tells where its user came from. */
export function requireTrace({ body }: Call): void {
  const trace = body['trace'] as Record<string, unknown> | undefined;
  if (!['viredove', 'unara'].includes(String(trace?.['creationChannel'])) || !trace?.['creationChannelType']) {
    throw refuse(400, 'The field "trace" is missing');
  }
}

/** Some calls name the country in small letters, others in capitals. */
export function requireWord({ body }: Call, name: string, ...words: string[]): void {
  const word = String(body[name]);
  if (!words.includes(word)) throw refuse(400, `"${name}" can't be "${word}"`);
}

/** Changes of what opens a session also want the session's access token, in the clear. */
export function requireAccessToken({ body, customer }: CustomerCall, tokens: Tokens): void {
  const claims = tokens.read(String(body['cognitoAccessToken']), 'access');
  if (claims?.['custom:UUID'] !== customer.uuid) throw refuse(400, 'The field "cognitoAccessToken" is none of theirs');
}
