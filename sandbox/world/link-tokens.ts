import { randomUUID } from 'node:crypto';
import type { SessionTokens } from '@core/records/identity';
import type { Customer } from './customers';
import type { Tokens } from './tokens';

interface Holder {
  customer: Customer;
  /** Id of the operator's agent who opens the customer's account with the link. */
  agentId?: string;
}

/** Issues and redeems the one-time tokens of sign-in links. */
export class LinkTokens {
  private readonly holders = new Map<unknown, Holder>();

  constructor(private readonly tokens: Tokens) {}

  /** Returns a link that signs the customer in and opens `path`. */
  createLink(path: string, username: string, holder: Holder): string {
    const ott = `${randomUUID()}+=`;
    this.holders.set(ott, holder);
    const query = { username, ott };
    // Leave the plus sign unencoded, as in the links that the operator sends.
    const text = Object.entries(query).map(([name, value]) => `${name}=${encodeURIComponent(value)}`);
    return `${path}${path.includes('?') ? '&' : '?'}${text.join('&').replaceAll('%2B', '+')}`;
  }

  redeem(ott: unknown): SessionTokens | undefined {
    const holder = this.holders.get(ott);
    this.holders.delete(ott);
    if (!holder) return undefined;
    const { customer, agentId } = holder;
    if (!agentId) return this.tokens.openSession(customer, 'magic-link-authentication');
    return this.tokens.openAgentSession(customer, agentId);
  }
}
