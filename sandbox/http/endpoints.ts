import { Hono, type Context } from 'hono';
import { HTTPException } from 'hono/http-exception';
import type { ContentfulStatusCode } from 'hono/utils/http-status';

/** Error that refuses a request. The back end answers with its status and `body`. */
export class Refusal extends HTTPException {
  constructor(
    status: ContentfulStatusCode,
    readonly body: object,
  ) {
    super(status, { message: JSON.stringify(body) });
  }
}

export const refuse = (status: ContentfulStatusCode, message: string): Refusal => new Refusal(status, { message });

/** Request whose address matches a declared endpoint, with its parameters and its body. */
export class Call {
  constructor(
    readonly request: Request,
    /** Values of the path's parameters. */
    readonly path: Record<string, string>,
    readonly query: Record<string, string>,
    readonly body: Record<string, unknown>,
  ) {}

  /** Origin of the request, for links that must be absolute. */
  get origin(): string {
    return new URL(this.request.url).origin;
  }

  header(name: string): string | null {
    return this.request.headers.get(name);
  }

  /** Returns the named fields of the body as texts. Refuses the request if a field is missing. */
  requireFields<Name extends string>(...names: Name[]): Record<Name, string> {
    const found = names.map((name) => {
      const value = this.body[name];
      if ((typeof value === 'string' && value !== '') || typeof value === 'number') return [name, String(value)];
      throw refuse(400, `The field "${name}" is missing`);
    });
    return Object.fromEntries(found) as Record<Name, string>;
  }

  /** Returns this request with only the part `name` of its body, so that `requireFields` can check this part. */
  within(name: string): Call {
    const record = this.body[name];
    if (typeof record !== 'object' || record === null) throw refuse(400, `The field "${name}" is missing`);
    return new Call(this.request, this.path, this.query, record as Record<string, unknown>);
  }

  requirePathWord(part: string, words: readonly string[]): string {
    const word = this.path[part];
    if (!words.includes(word)) throw refuse(400, `"${part}" can't be "${word}"`);
    return word;
  }
}

type Verb = 'get' | 'post' | 'put' | 'patch' | 'delete';

/** Functions that declare endpoints. An answer that isn't a `Response` is sent as JSON. */
export type Endpoints<C> = Record<Verb, (address: string, answer: (call: C) => unknown) => void>;

/**
 * Returns functions that declare endpoints by their address, including the query:
 *
 *     endpoints.get('/api/orders/:id?_format=json&attempt&[force=true]', (call) => …)
 *
 * `attempt` accepts any value, and `force` is optional. Other parameters are refused.
 * If `forms` is set, the body can also be a submitted HTML form.
 */
export function endpoints<C>(routes: Hono, admit: (call: Call) => C, { forms = false } = {}): Endpoints<C> {
  const declare = (verb: Verb) => (address: string, answer: (call: C) => unknown) => {
    const [path, query = ''] = address.split('?');
    const rules = query.split('&').filter(Boolean).map(queryRule);
    routes.on(verb.toUpperCase(), path, async (context) => {
      const call = new Call(
        context.req.raw,
        context.req.param(),
        checkedQuery(context, rules),
        await bodyOf(context, forms),
      );
      const answered = await answer(admit(call));
      return answered instanceof Response ? answered : context.json(answered as object);
    });
  };
  return {
    get: declare('get'),
    post: declare('post'),
    put: declare('put'),
    patch: declare('patch'),
    delete: declare('delete'),
  };
}

interface QueryRule {
  name: string;
  value?: string;
  optional: boolean;
}

function queryRule(text: string): QueryRule {
  const optional = text.startsWith('[');
  const [name, value] = text.replace(/[[\]]/g, '').split('=');
  return { name, value, optional };
}

function checkedQuery(context: Context, rules: QueryRule[]): Record<string, string> {
  const query = context.req.query();
  for (const { name, value, optional } of rules) {
    if (!(name in query)) {
      if (optional) continue;
      throw refuse(400, `"${name}" is missing in the address`);
    }
    if ((query[name] === '' && !optional) || (value !== undefined && query[name] !== value)) {
      throw refuse(400, `"${name}" can't be "${query[name]}"`);
    }
  }
  const unknown = Object.keys(query).find((name) => !rules.some((rule) => rule.name === name));
  if (unknown !== undefined) throw refuse(400, `"${unknown}" is unknown in the address`);
  return query;
}

async function bodyOf(context: Context, forms: boolean): Promise<Record<string, unknown>> {
  const text = await context.req.text();
  if (text === '') return {};
  const type = context.req.header('content-type') ?? '';
  if (forms && type.includes('application/x-www-form-urlencoded')) return Object.fromEntries(new URLSearchParams(text));
  if (!type.includes('application/json')) throw refuse(415, 'The body must be JSON');
  try {
    const body: unknown = JSON.parse(text);
    if (typeof body === 'object' && body !== null && !Array.isArray(body)) return body as Record<string, unknown>;
  } catch {
    // Invalid JSON is refused below, like any other body that isn't a record.
  }
  throw refuse(400, 'The body is no JSON record');
}
