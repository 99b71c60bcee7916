import type { NativeHttp, NativeHttpResponse } from '../native-http';

export const nativeHttp: NativeHttp = {
  get: request('GET'),
  post: (url, body, headers) => request('POST')(url, headers, body),
};

/** Makes a request with `fetch`, and answers like the device's client: the body as text, a refusal as a rejection. */
function request(method: 'GET' | 'POST') {
  return async (url: string, headers: Record<string, string> = {}, body?: object): Promise<NativeHttpResponse> => {
    const answer = await fetch(url, { method, headers, body: body && JSON.stringify(body) }).catch(() => {
      throw { status: 0, url } satisfies NativeHttpResponse;
    });
    const text = await answer.text();
    const common = { status: answer.status, url, headers: Object.fromEntries(answer.headers) };
    if (!answer.ok) throw { ...common, error: text } satisfies NativeHttpResponse;
    return { ...common, data: text };
  };
}
