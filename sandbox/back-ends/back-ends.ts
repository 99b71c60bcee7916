import { Hono, type MiddlewareHandler } from 'hono';
import { countryRules } from '../../src/app/core/names/countries';
import { Call, endpoints, Refusal, refuse, type Endpoints } from '../http/endpoints';
import { answerOnce } from '../http/repetitions';
import type { Customer } from '../world/customers';
import { isMobile, type Line } from '../world/lines';
import { signInOf, type SignIn } from '../world/tokens';
import type { World } from '../world/world';
import { rewriteAnswers } from './answer-rewriting';
import { mixTypes } from './mixed-types';

/**
 * Declares the endpoints of the simulated back ends, which require the same headers as the real ones. Requests to the
 * endpoints of a member named "open…" need no bearer token.
 */
export interface BackEnds {
  world: World;
  /** Endpoints of the app back end. Their addresses contain a version. */
  app: Endpoints<CustomerCall>;
  openApp: Endpoints<Call>;
  /** Endpoints that belong to the content back end in Colombia and Guatemala, and to the app back end elsewhere. */
  content: Endpoints<CustomerCall>;
  openContent: Endpoints<Call>;
  /** Endpoints that belong to the content back end in every country. */
  cms: Endpoints<CustomerCall>;
  /** Endpoints of the server for files, such as invoices. In most countries, this server is also the app back end. */
  files: Endpoints<CustomerCall>;
  identity: Endpoints<CustomerCall>;
  openIdentity: Endpoints<Call>;
  /**
   * Services that get none of the app's headers: card processors, header enrichment, the operator's pages. Their
   * endpoints are declared with the full path.
   */
  outside: Endpoints<Call>;
}

/** Function that declares the endpoints of one subsystem. */
export type Routes = (backEnds: BackEnds) => void;

/** Request of a signed-in customer. */
export class CustomerCall extends Call {
  constructor(
    { request, path, query, body }: Call,
    readonly customer: Customer,
    /** Sign-in that opened the customer's session, for example with a password or a one-time code. */
    readonly signIn: SignIn,
  ) {
    super(request, path, query, body);
  }

  /** Refuses the request if the user id in its path isn't the customer's. */
  requireOwnUuid(): void {
    if (this.path['uuid'] !== this.customer.uuid) throw refuse(403, 'The user is another one');
  }

  /** Returns the line or home account in the path. Refuses one that isn't the customer's. */
  ownLine(part = 'number'): Line {
    const id = this.path[part];
    const line = this.customer.lines.find(({ account }) => {
      if (account.businessUnit === 'mobile') return account.msisdn === id;
      // Accept the user's id in place of the account's number if the account is still being set up.
      if (account.billingType === 'temp' && id === this.customer.uuid) return true;
      return account.billingAccountId === id || account.primarySubscriberId === id;
    });
    if (!line) throw refuse(403, `The account "${id}" is not the customer's`);
    return line;
  }

  /** Returns the line or home account in the path. Refuses a path whose `accountType` or `holder` doesn't match it. */
  ownLineCheckingType(): Line {
    const line = this.ownLine();
    this.requirePathWord('accountType', [isMobile(line) ? 'mobile' : 'home']);
    if (this.path['holder'] !== undefined) this.requirePathWord('holder', [holderOf(line)]);
    return line;
  }

  ownMobileLine(): Line {
    const line = this.ownLine();
    if (!isMobile(line)) throw refuse(400, 'A home account is no line');
    return line;
  }
}

function holderOf(line: Line): string {
  if (line.account.billingType === 'temp') return 'uuid';
  return isMobile(line) || line.country === 'GT' ? 'subscribers' : 'billingaccounts';
}

export function createBackEnds(world: World, subsystems: readonly Routes[]): Hono {
  const hosts = {
    unara: new Hono(),
    legacy: new Hono(),
    cms: new Hono(),
    identity: new Hono(),
  };
  const root = new Hono();
  root.use(async (context, next) => {
    if (context.req.header('notoken')) throw refuse(400, 'The marker "noToken" is no header for a back end');
    await next();
  });
  root.use('/backend/:host{unara|legacy|cms|identity}/*', allowCaching, mixTypes(world));
  root.use('/backend/:host{unara|legacy|cms}/*', rewriteAnswers(world));
  root.use(answerOnce());
  const { unified } = countryRules[world.country];
  const appHost = unified ? hosts.unara : hosts.legacy;
  const contentHost = unified ? hosts.unara : hosts.cms;

  const resends = new Resends();
  const signedIn = (call: Call): CustomerCall => {
    const token = /^Bearer (.+)$/.exec(call.header('authorization') ?? '')?.[1];
    if (!token) throw refuse(401, 'The bearer token is missing');
    const claims = world.tokens.read(token);
    const customer = world.customers.find(({ uuid }) => uuid === claims?.['custom:UUID']);
    if (!claims || !customer) throw refuse(401, 'Invalid token');
    if (world.tokens.isExpired(claims)) {
      resends.expect(call);
      throw refuse(401, 'Expired token');
    }
    return new CustomerCall(call, customer, signInOf(claims));
  };
  const withVersion = <C extends Call>(call: C): C => {
    if (!call.header('client-version') && !resends.take(call))
      throw refuse(400, 'The header "client-version" is missing');
    return call;
  };
  const withKey = <C extends Call>(call: C): C => {
    if (call.header('x-api-key') !== world.identityApiKey && !resends.take(call)) throw refuse(403, 'Forbidden');
    return call;
  };
  const signedInWithVersion = (call: Call) => withVersion(signedIn(call));

  const endpointGroups: BackEnds = {
    world,
    app: endpoints(appHost, signedInWithVersion),
    openApp: endpoints(appHost, withVersion<Call>),
    content: endpoints(contentHost, signedInWithVersion),
    openContent: endpoints(contentHost, withVersion<Call>),
    cms: endpoints(hosts.cms, signedInWithVersion),
    files: endpoints(hosts.unara, signedIn),
    identity: endpoints(hosts.identity, (call) => withKey(signedIn(call))),
    openIdentity: endpoints(hosts.identity, withKey<Call>),
    outside: endpoints(root, (call) => call, { forms: true }),
  };
  for (const routes of subsystems) routes(endpointGroups);

  for (const [name, host] of Object.entries(hosts)) root.route(`/backend/${name}`, host);
  root.notFound((context) => context.json({ message: `Unknown in ${world.country}: ${context.req.path}` }, 404));
  root.onError((error, context) => {
    if (error instanceof Refusal) return context.json(error.body, error.status);
    console.error(error);
    return context.json({ message: 'The sandbox failed' }, 500);
  });
  return root;
}

/**
 * Lets browsers cache answers to signed-in users, as some back ends do. The cache only compares addresses, and
 * "/users/me" is the same for every user: the app has to make sure that nobody sees another user's data.
 */
const allowCaching: MiddlewareHandler = async (context, next) => {
  await next();
  const { req } = context;
  if (req.method === 'GET' && req.header('authorization')) context.header('cache-control', 'private, max-age=3600');
};

/**
 * Accepts repeated requests that lack the app's headers. If a token has expired, the app repeats the request with a new
 * token, but without its other headers. Each refusal of an expired token allows one such request.
 */
class Resends {
  private readonly expected = new Map<string, number>();

  expect(call: Call): void {
    const key = this.key(call);
    this.expected.set(key, (this.expected.get(key) ?? 0) + 1);
  }

  take(call: Call): boolean {
    const key = this.key(call);
    const count = this.expected.get(key) ?? 0;
    if (count > 0) this.expected.set(key, count - 1);
    return count > 0;
  }

  private key({ request }: Call): string {
    return `${request.method} ${request.url}`;
  }
}
