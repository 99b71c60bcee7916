import { Hono } from 'hono';
import { answerForms, type AnswerFormName } from './answer-forms';
import type { Customer } from './customers';
import type { Fault } from './faults';
import { sessionPage } from './kept-session';
import type { Sandbox } from './server';
import { walletDemands } from './wallet';

/** The sandbox's own door, through which a person or a test makes things happen. */
export function controlDoor(sandbox: Sandbox): Hono {
  const door = new Hono().basePath('/sandbox');
  door.onError((error, context) => context.text(`${error.message}\n`, 400));
  door.notFound((context) => context.text('No such switch: see sandbox/README.md\n', 404));

  const act = (method: 'POST' | 'DELETE', path: string, action: (order: Record<string, unknown>) => void) =>
    door.on(method, path, async (context) => {
      const text = await context.req.text();
      action(text ? (JSON.parse(text) as Record<string, unknown>) : {});
      return context.body(null, 204);
    });

  act('POST', '/faults', (fault) => sandbox.faults.add(fault as unknown as Fault));
  act('DELETE', '/faults', () => sandbox.faults.clear());
  act('POST', '/maintenance', ({ enable = true, message = 'Estamos mejorando Kelda. Vuelve en unos minutos.' }) => {
    sandbox.state.maintenance = enable ? String(message) : undefined;
  });
  act('POST', '/expire-tokens', ({ sessions }) => sandbox.expireTokens({ sessions: sessions === true }));
  act('POST', '/switches', ({ tokenLifetime, mobileNetworkUser, wallet, ...switches }) => {
    const { state } = sandbox;
    if (typeof tokenLifetime === 'number') state.tokens.lifetime = tokenLifetime;
    for (const name of [
      'otherKinds',
      'strangeWidgets',
      'prepaidElsewhere',
      'balanceCode',
      'passwordCode',
      'signUpCode',
    ] as const) {
      if (typeof switches[name] === 'boolean') state[name] = switches[name];
    }
    if (['card', 'card with code', 'account', ''].includes(String(switches['oneClick'])))
      state.oneClick = (switches['oneClick'] as typeof state.oneClick) || undefined;
    const form = switches['answerForm'];
    if (form !== undefined) state.answerForm = answerFormCalled(String(form));
    state.wallet = walletDemands.find((demand) => demand === wallet) ?? state.wallet;
    if (mobileNetworkUser !== undefined)
      state.mobileNetworkUser = mobileNetworkUser ? String(mobileNetworkUser) : undefined;
  });
  act('POST', '/reset', () => sandbox.reset());
  const customerCalled = (user: string): Customer => {
    const customer = sandbox.state.customer(user);
    if (!customer) throw new Error(`Nobody is called "${user}"`);
    return customer;
  };
  door.get('/enter', (context) => {
    const { user = 'ana', remembered } = context.req.query();
    return sessionPage(customerCalled(user), sandbox.state.tokens, remembered === 'true');
  });
  door.get('/agent-link', (context) => {
    const { user = 'bruno', path = '/dashboard' } = context.req.query();
    const customer = customerCalled(user);
    const link = sandbox.state.linkTokens.link(path, customer.email ?? customer.user, {
      customer,
      agentId: 'agente-7',
    });
    return context.text(`${new URL(context.req.url).origin}${link}\n`);
  });
  door.get('/charges', (context) => context.json(sandbox.state.charges));
  door.get('/messages', (context) => context.json(sandbox.state.messages.sent));
  door.get('/requests', (context) => context.json(sandbox.requests.all()));
  return door;
}

/** None for an empty name. */
function answerFormCalled(name: string): AnswerFormName | undefined {
  const known = Object.keys(answerForms) as AnswerFormName[];
  if (name && !known.includes(name as AnswerFormName)) throw new Error(`The forms are: ${known.join(', ')}`);
  return name ? (name as AnswerFormName) : undefined;
}
