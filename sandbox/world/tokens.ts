import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { IdTokenClaims, SessionTokens } from '@core/records/identity';
import type { Customer } from './customers';

/** Sign-in that opened a session, for example with a password or a one-time code. */
export interface SignIn {
  /** Claim "ct" of the session's tokens, which names the way of signing in. */
  connection: string;
  /** True for a full session, false if header enrichment or only a one-time code opened it. */
  secure: boolean;
  at: number;
  /** Additional claims of a session that was opened through Auth0. */
  auth0?: Auth0Claims;
  /** Id of the operator's agent who uses the session on behalf of the customer. */
  agentId?: string;
}

export interface Auth0Claims {
  iss: string;
  aud: string;
  sub: string;
  nonce: string;
}

interface Claims extends IdTokenClaims, Partial<Auth0Claims> {
  /** Serial number of the token. `expireAll` uses it to expire all tokens that were issued so far. */
  serial: number;
  use: 'id' | 'access';
}

export const signInOf = ({
  ct = '',
  secLogin,
  auth_time = 0,
  iss,
  aud = '',
  sub = '',
  nonce = '',
}: Claims): SignIn => ({
  connection: ct,
  secure: secLogin === 'true',
  at: auth_time,
  ...(iss && { auth0: { iss, aud, sub, nonce } }),
});

const encode = (content: Buffer | string): string => Buffer.from(content).toString('base64url');
const seconds = (): number => Math.floor(Date.now() / 1000);

/** Issues and checks the tokens of the identity back end. The key that signs them lasts as long as the sandbox. */
export class Tokens {
  /** Lifetime of a token in seconds. The app renews a token five minutes before it expires. */
  lifetime = 3600;
  private readonly key = randomBytes(32);
  private readonly sessions = new Map<string, { uuid: string; signIn: SignIn }>();
  private serial = 0;
  private expired = 0;

  openSession(customer: Customer, connection: string, secure = true, auth0?: Auth0Claims): SessionTokens {
    return this.begin(customer, { connection, secure, at: seconds(), auth0 });
  }

  /** Opens a session for an agent of the operator. The session can't be renewed, because it has no refresh token. */
  openAgentSession(customer: Customer, agentId: string): SessionTokens {
    return this.renew(customer, { connection: 'magic-link-authentication', secure: true, at: seconds(), agentId });
  }

  /** Renews a session in which each refresh token is valid only once. The answer contains the next refresh token. */
  rotate(customer: Customer, refreshToken: string): SessionTokens {
    const session = this.sessions.get(refreshToken);
    if (!session) throw new Error('There is no such session');
    this.sessions.delete(refreshToken);
    return this.begin(customer, session.signIn);
  }

  private begin(customer: Customer, signIn: SignIn): SessionTokens {
    // Give the refresh token five parts, because those of the real back end are encrypted and have five parts, too.
    const refreshToken = Array.from({ length: 5 }, () => encode(randomBytes(24))).join('.');
    this.sessions.set(refreshToken, { uuid: customer.uuid, signIn });
    return { ...this.renew(customer, signIn), RefreshToken: refreshToken };
  }

  /** Issues new tokens for an open session, which keeps its refresh token. */
  renew(customer: Customer, signIn: SignIn): SessionTokens {
    this.serial += 1;
    return { IdToken: this.sign(customer, signIn, 'id'), AccessToken: this.sign(customer, signIn, 'access') };
  }

  sessionOf(refreshToken: string | null): { uuid: string; signIn: SignIn } | undefined {
    return refreshToken ? this.sessions.get(refreshToken) : undefined;
  }

  /** Returns the claims of a token that the sandbox has signed, even if the token has expired. */
  read(token: string, use: Claims['use'] = 'id'): Claims | undefined {
    const [header, payload, signature, ...rest] = token.split('.');
    if (!header || !payload || !signature || rest.length) return undefined;
    const given = Buffer.from(signature, 'base64url');
    const right = this.signature(`${header}.${payload}`);
    if (given.length !== right.length || !timingSafeEqual(given, right)) return undefined;
    const claims = JSON.parse(Buffer.from(payload, 'base64url').toString()) as Claims;
    return claims.use === use ? claims : undefined;
  }

  isExpired(claims: Claims): boolean {
    return claims.exp <= seconds() || claims.serial <= this.expired;
  }

  /** Expires all tokens that were issued so far, whatever their own expiry date. */
  expireAll(): void {
    this.expired = this.serial;
  }

  /** Deletes an open session, so that its tokens cannot be renewed. */
  forgetSession(refreshToken: string): void {
    this.sessions.delete(refreshToken);
  }

  /** Deletes all open sessions, or those of one customer, so that their tokens cannot be renewed. */
  forgetSessions(uuid?: string): void {
    for (const [token, session] of this.sessions) {
      if (!uuid || session.uuid === uuid) this.sessions.delete(token);
    }
  }

  private sign(customer: Customer, signIn: SignIn, use: Claims['use']): string {
    const now = seconds();
    const claims: Claims = {
      iat: now,
      exp: now + this.lifetime,
      auth_time: signIn.at,
      email: customer.email,
      phone: customer.phone,
      'custom:UUID': customer.uuid,
      secLogin: String(signIn.secure),
      hasPwd: String(customer.password !== undefined),
      ucc: 'viredove',
      ucct: 'email',
      aud: 'kelda-sandbox',
      ct: signIn.connection,
      serial: this.serial,
      use,
      ...(signIn.agentId && { agentId: signIn.agentId, intRec: customer.email }),
      ...signIn.auth0,
    };
    // Name the algorithm RS256, because Auth0's client accepts no other. The signature uses another algorithm, which is
    // no problem, because only the sandbox checks it.
    const content = `${encode(JSON.stringify({ alg: 'RS256', typ: 'JWT' }))}.${encode(JSON.stringify(claims))}`;
    return `${content}.${encode(this.signature(content))}`;
  }

  private signature(content: string): Buffer {
    return createHmac('sha256', this.key).update(content).digest();
  }
}
