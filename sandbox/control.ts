import { Hono } from 'hono';
import type { Fault, Faults } from './http/faults';
import type { RequestLog } from './request-log';
import { sessionPage } from './sign-in/session-page';
import { answerForms, type AnswerFormName } from './world/answer-forms';
import type { Customer } from './world/customers';
import { walletDemands, type World } from './world/world';

/** Parts of the sandbox that its control endpoints, under /sandbox/, read or change. */
interface ControlledSandbox {
  readonly state: World;
  readonly faults: Faults;
  readonly requests: RequestLog;
  reset: () => void;
  expireTokens: (options: { sessions: boolean }) => void;
}

/** Creates the endpoints below /sandbox/, with which a person or a test controls the sandbox. */
export function controlRoutes(sandbox: ControlledSandbox): Hono {
  const routes = new Hono().basePath('/sandbox');
  routes.onError((error, context) => context.text(`${error.message}\n`, 400));
  routes.notFound((context) => context.text('No such switch: see sandbox/README.md\n', 404));

  const command = (method: 'POST' | 'DELETE', path: string, action: (order: Record<string, unknown>) => void) =>
    routes.on(method, path, async (context) => {
      const text = await context.req.text();
      action(text ? (JSON.parse(text) as Record<string, unknown>) : {});
      return context.body(null, 204);
    });

  command('POST', '/faults', (fault) => sandbox.faults.add(fault as unknown as Fault));
  command('DELETE', '/faults', () => sandbox.faults.clear());
  command('POST', '/maintenance', ({ enable = true, message = 'Estamos mejorando Kelda. Vuelve en unos minutos.' }) => {
    sandbox.state.maintenance = enable ? String(message) : undefined;
  });
  command('POST', '/expire-tokens', ({ sessions }) => sandbox.expireTokens({ sessions: sessions === true }));
  command('POST', '/switches', (wanted) => {
    for (const [name, value] of Object.entries(wanted)) {
      if (!Object.hasOwn(switches, name)) throw new Error(`The switches are: ${Object.keys(switches).join(', ')}`);
      switches[name](sandbox.state, value);
    }
  });
  command('POST', '/reset', () => sandbox.reset());
  const customerCalled = (user: string): Customer => {
    const customer = sandbox.state.customer(user);
    if (!customer) throw new Error(`Nobody is called "${user}"`);
    return customer;
  };
  routes.get('/enter', (context) => {
    const { user = 'ana', remembered } = context.req.query();
    return sessionPage(customerCalled(user), sandbox.state.tokens, remembered === 'true');
  });
  routes.get('/agent-link', (context) => {
    const { user = 'bruno', path = '/dashboard' } = context.req.query();
    const customer = customerCalled(user);
    const link = sandbox.state.linkTokens.createLink(path, customer.email ?? customer.user, {
      customer,
      agentId: 'agente-7',
    });
    return context.text(`${new URL(context.req.url).origin}${link}\n`);
  });
  routes.get('/charges', (context) => context.json(sandbox.state.charges));
  routes.get('/messages', (context) => context.json(sandbox.state.messages.sent));
  routes.get('/requests', (context) => context.json(sandbox.requests.all()));
  return routes;
}

const oneOf = <Word extends string>(words: readonly Word[], value: unknown): Word => {
  const found = words.find((word) => word === value);
  if (found === undefined) throw new Error(`"${String(value)}" is none of: ${words.join(', ')}`);
  return found;
};
/** Checks the new value of a switch of the sandbox: one of `words`, or an empty text, which turns the switch off. */
const oneOrNone = <Word extends string>(words: readonly Word[], value: unknown): Word | undefined =>
  value === '' ? undefined : oneOf(words, value);

const booleanSwitches = [
  'mixedTypes',
  'strangeWidgets',
  'prepaidInShop',
  'balanceCode',
  'passwordCode',
  'signUpCode',
] as const;
const forms = Object.keys(answerForms) as AnswerFormName[];

const switches: Readonly<Record<string, (world: World, value: unknown) => void>> = {
  tokenLifetime: ({ tokens }, value) => (tokens.lifetime = Number(value)),
  mobileNetworkUser: (world, value) => (world.mobileNetworkUser = value ? String(value) : undefined),
  oneClick: (world, value) => (world.oneClick = oneOrNone(['card', 'card with code', 'account'], value)),
  answerForm: (world, value) => (world.answerForm = oneOrNone(forms, value)),
  wallet: (world, value) => (world.wallet = oneOf(walletDemands, value)),
  ...Object.fromEntries(
    booleanSwitches.map((name) => [
      name,
      (world: World, value: unknown) => (world[name] = oneOf(['true', 'false'], String(value)) === 'true'),
    ]),
  ),
};
