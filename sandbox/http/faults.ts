import type { HttpBindings } from '@hono/node-server';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';

/** Something that goes wrong on purpose. The first that fits a request is taken. */
export interface Fault {
  /** A part of the address. */
  path: string;
  method?: string;
  /** Answers with this status instead of asking the back end. */
  status?: number;
  /** What such an answer says; without a status it is sent as a success. */
  body?: unknown;
  /** Milliseconds that the answer waits. */
  delay?: number;
  /**
   * Loses the answer: before the request is handled, or after ("answer"). Then a `body` comes in its place. "connection"
   * closes that after the request was handled and before anything is answered: a browser that has used it before sends
   * the request again by itself. "request" closes it before anything is handled, as if there were no connection.
   */
  drop?: boolean | 'answer' | 'connection' | 'request';
  /** How many requests it meets; all of them by default. */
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

  /** Lets the request through to `handle`, or spoils it. */
  async meet(request: Request, { outgoing }: HttpBindings, handle: () => Promise<Response>): Promise<Response> {
    const fault = this.take(request);
    if (!fault) return handle();

    const drop = (): Response => {
      if (fault.drop === 'connection' || fault.drop === 'request') outgoing.destroy();
      else {
        // No browser repeats what it has half an answer to.
        outgoing.writeHead(200, { 'content-length': '2' });
        outgoing.write('{', () => outgoing.destroy());
      }
      return RESPONSE_ALREADY_SENT;
    };
    if (fault.delay) await new Promise((done) => setTimeout(done, fault.delay));
    if (fault.drop === true || fault.drop === 'request') return drop();
    const told =
      fault.status === undefined && fault.body === undefined
        ? undefined
        : Response.json(fault.body ?? { message: '' }, { status: fault.status ?? 200 });
    if (told && !fault.drop) return told;
    const answer = await handle();
    return fault.drop ? (told ?? drop()) : answer;
  }

  private take(request: Request): Fault | undefined {
    const fault = this.list.find(
      ({ path, method }) => request.url.includes(path) && (!method || method.toUpperCase() === request.method),
    );
    if (fault?.times !== undefined && --fault.times <= 0) this.list = this.list.filter((other) => other !== fault);
    return fault;
  }
}
