/** A request as a back end received it, and how it was answered. */
export interface ReceivedRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body: string;
  /** Missing while the answer is on its way. */
  status?: number;
}

const limit = 500;

/** The last requests to the back ends, the latest at the end. */
export class RequestLog {
  private list: ReceivedRequest[] = [];

  all(): readonly ReceivedRequest[] {
    return this.list;
  }

  /** Those whose address holds the text. */
  to(path: string): ReceivedRequest[] {
    return this.list.filter(({ url }) => url.includes(path));
  }

  clear(): void {
    this.list = [];
  }

  async record(request: Request, answer: (request: Request) => Response | Promise<Response>): Promise<Response> {
    const { pathname, search } = new URL(request.url);
    const entry: ReceivedRequest = {
      method: request.method,
      url: pathname + search,
      headers: Object.fromEntries(request.headers),
      body: await request.clone().text(),
    };
    this.list = [...this.list.slice(1 - limit), entry];
    const response = await answer(request);
    entry.status = response.status;
    return response;
  }
}
