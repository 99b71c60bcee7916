import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';

/** Simulated failure of requests. The first fault that matches a request is used. */
export interface Fault {
  /** The fault applies to requests whose address contains this text. */
  path: string;
  method?: string;
  /**
   * Status of the simulated answer, which is sent instead of handling the request. To handle the request before this
   * answer is sent, set `drop` to "answer".
   */
  status?: number;
  /** Content of the answer, which has the status 200 if no other is given. */
  body?: unknown;
  /** Delay of the answer in milliseconds. */
  delay?: number;
  /**
   * Holds the answer back until the returned promise resolves. It is called once the request was handled, or was lost.
   * Only tests that run in the same process can use it.
   */
  beforeAnswer?: () => Promise<unknown>;
  /**
   * How the connection breaks:
   * - true: half of an answer arrives, and the request isn't handled.
   * - "answer": half of an answer arrives after the request was handled. A `status` or `body` replaces this answer.
   * - "connection": no answer arrives after the request was handled. A browser that has used the connection before
   *   repeats the request by itself.
   * - "request": no answer arrives, and the request isn't handled, as if the device were offline.
   */
  drop?: boolean | 'answer' | 'connection' | 'request';
  /** Number of requests that fail. By default all do. */
  times?: number;
}

export class Faults {
  private list: Fault[] = [];

  add(fault: Fault): void {
    if (!fault.path) throw new TypeError('A fault needs the path that it meets');
    this.list.push({ ...fault });
  }

  clear(): void {
    this.list = [];
  }

  /** Handles a request, or applies the fault that matches it. */
  async applyTo(request: Request, { outgoing }: HttpBindings, handle: () => Promise<Response>): Promise<Response> {
    const fault = this.take(request);
    if (!fault) return handle();

    const drop = (): Response => {
      if (fault.drop === 'connection' || fault.drop === 'request') outgoing.destroy();
      else {
        // Send half of an answer before closing the connection: if browsers received nothing, they might repeat the
        // request.
        outgoing.writeHead(200, { 'content-length': '2' });
        outgoing.write('{', () => outgoing.destroy());
      }
      return RESPONSE_ALREADY_SENT;
    };
    if (fault.delay) await new Promise((done) => setTimeout(done, fault.delay));
    const isLost = fault.drop === true || fault.drop === 'request';
    const replacement =
      fault.status === undefined && fault.body === undefined
        ? undefined
        : Response.json(fault.body ?? { message: '' }, { status: fault.status ?? 200 });
    const isHandled = !isLost && (!replacement || fault.drop);
    const answer = isHandled ? await handle() : undefined;
    await fault.beforeAnswer?.();
    if (isLost) return drop();
    return replacement ?? (fault.drop || !answer ? drop() : answer);
  }

  private take(request: Request): Fault | undefined {
    const fault = this.list.find(
      ({ path, method }) => request.url.includes(path) && (!method || method.toUpperCase() === request.method),
    );
    if (fault?.times !== undefined && --fault.times <= 0) this.list = this.list.filter((other) => other !== fault);
    return fault;
  }
}
