import type { CountryCode } from '@core/names/countries';
import type { IdentityResponse, SessionTokens } from '@core/records/identity';
import { countryRules } from '../../src/app/core/names/countries';
import { encryptCardData } from '../../src/app/core/payment/card-encryption';
import { createSandbox, type Sandbox } from '../server';
import { PASSWORD, type Customer } from '../world/customers';

/** Client that sends requests to the back ends as the app does, for a signed-in customer. */
export interface Client {
  sandbox: Sandbox;
  customer: Customer;
  /**
   * Sends a request to a back end and returns the answer's body. A refusal throws "status: message". By default `host`
   * is the app back end.
   */
  send: <Answer = unknown>(method: string, path: string, body?: object, host?: string) => Promise<Answer>;
  /** Posts to a service that isn't a back end of the operator, such as the card processor. */
  outside: (path: string, body: object) => Promise<unknown>;
  /** Encrypts the secret fields of a card. */
  encryptCard: <Card extends object>(card: Card) => Card;
}

export async function startClient(user: string, country: CountryCode = 'PA'): Promise<Client> {
  const sandbox = createSandbox({ country, dist: '/nowhere' });
  const address = await sandbox.start();
  const customer = sandbox.state.customer(user);
  if (!customer) throw new Error(`No customer "${user}"`);
  const appHost = countryRules[country].unified ? 'unara' : 'legacy';

  const signIn = await fetch(`${address}/backend/identity/auth/login`, {
    method: 'POST',
    headers: { 'x-api-key': 'sandbox-key', 'content-type': 'application/json' },
    body: JSON.stringify({
      username: customer.email,
      password: PASSWORD,
      country: country.toLowerCase(),
      trace: { creationChannel: 'viredove', creationChannelType: 'email' },
    }),
  });
  const { body: tokens } = (await signIn.json()) as IdentityResponse<SessionTokens>;
  const headers = {
    authorization: `Bearer ${tokens?.IdToken}`,
    'client-version': '1.0.0',
    'content-type': 'application/json',
  };

  return {
    sandbox,
    customer,
    async send<Answer>(method: string, path: string, body?: object, host = appHost) {
      const url = `${address}/backend/${host}/api/v2.0${path}`;
      const response = await fetch(url, { method, headers, ...(body && { body: JSON.stringify(body) }) });
      const answer = (await response.json()) as Answer & { message?: string };
      if (!response.ok) throw new Error(`${response.status}: ${answer.message}`);
      return answer;
    },
    async outside(path, body) {
      const { 'content-type': type } = headers;
      const sent = { method: 'POST', headers: { 'content-type': type }, body: JSON.stringify(body) };
      return (await fetch(address + path, sent)).json();
    },
    encryptCard: (card) => encryptCardData(card, sandbox.state.cardKeys.publicKey),
  };
}
