/** Request that a back end received, with the status of the answer. */
export interface ReceivedRequest {
  method: string;
  url: string;
  headers: Record<string, string>;
  body: string;
  /** Status of the answer. Undefined until the request is answered. */
  status?: number;
}

const limit = 500;

/** The last requests to the back ends, oldest first. */
export class RequestLog {
  private list: ReceivedRequest[] = [];

  all(): readonly ReceivedRequest[] {
    return this.list;
  }

  /** Returns the requests whose address contains the text. */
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
