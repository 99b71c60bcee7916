import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import type { IdTokenClaims, SessionTokens } from '@core/records/identity';
import type { Customer } from './customers';

/** How a session was opened. */
export interface SignIn {
  /** The claim "ct". */
  connection: string;
  /** False for a session without a password: header enrichment or a one-time code. */
  secure: boolean;
  at: number;
  /** What the tokens of Auth0 say besides. */
  auth0?: Auth0Claims;
  /** The agent of the operator who uses it, in the customer's place. */
  agentId?: string;
}

export interface Auth0Claims {
  iss: string;
  aud: string;
  sub: string;
  nonce: string;
}

interface Claims extends IdTokenClaims, Partial<Auth0Claims> {
  /** Counts the tokens given out, so that all up to one can be expired. */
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

/** Signs and checks the identity back end's tokens with a key that lives as long as the sandbox. */
export class Tokens {
  /** Seconds. The app renews a token five minutes before its end. */
  lifetime = 3600;
  private readonly key = randomBytes(32);
  private readonly sessions = new Map<string, { uuid: string; signIn: SignIn }>();
  private serial = 0;
  private expired = 0;

  open(customer: Customer, connection: string, secure = true, auth0?: Auth0Claims): SessionTokens {
    return this.begin(customer, { connection, secure, at: seconds(), auth0 });
  }

  /** Ends with its tokens: there is nothing to renew it with. */
  openForAgent(customer: Customer, agentId: string): SessionTokens {
    return this.renewed(customer, { connection: 'magic-link-authentication', secure: true, at: seconds(), agentId });
  }

  /** As `renewed`, for a refresh token that counts once: the answer brings the next. */
  rotated(customer: Customer, refreshToken: string): SessionTokens {
    const session = this.sessions.get(refreshToken);
    if (!session) throw new Error('There is no such session');
    this.sessions.delete(refreshToken);
    return this.begin(customer, session.signIn);
  }

  private begin(customer: Customer, signIn: SignIn): SessionTokens {
    // The shape of an encrypted token: five parts.
    const refreshToken = Array.from({ length: 5 }, () => encode(randomBytes(24))).join('.');
    this.sessions.set(refreshToken, { uuid: customer.uuid, signIn });
    return { ...this.renewed(customer, signIn), RefreshToken: refreshToken };
  }

  /** New tokens for a session that goes on; it keeps its refresh token. */
  renewed(customer: Customer, signIn: SignIn): SessionTokens {
    this.serial += 1;
    return { IdToken: this.sign(customer, signIn, 'id'), AccessToken: this.sign(customer, signIn, 'access') };
  }

  sessionOf(refreshToken: string | null): { uuid: string; signIn: SignIn } | undefined {
    return refreshToken ? this.sessions.get(refreshToken) : undefined;
  }

  /** The claims of an id token that was signed here, also when it has expired. */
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

  /** Every token given out so far is refused as expired, though its own date still holds. */
  expireAll(): void {
    this.expired = this.serial;
  }

  /** From now on no open session can be renewed, or none of one customer. */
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
    // Auth0's client takes no other algorithm; the signature itself is checked here alone.
    const content = `${encode(JSON.stringify({ alg: 'RS256', typ: 'JWT' }))}.${encode(JSON.stringify(claims))}`;
    return `${content}.${encode(this.signature(content))}`;
  }

  private signature(content: string): Buffer {
    return createHmac('sha256', this.key).update(content).digest();
  }
}
