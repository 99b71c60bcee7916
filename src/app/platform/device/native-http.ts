/*
 * Sends requests through Capacitor's native HTTP client and brings both kinds of answer into one
 * form.
 */
import { CapacitorHttp, HttpResponse } from '@capacitor/core';
import { NativeHttp, NativeHttpResponse } from '../native-http';

export const nativeHttp: NativeHttp = {
  get: (url, headers) => CapacitorHttp.get({ url, headers, responseType: 'text' }).then(asNativeResponse),
  post: (url, data, headers) => CapacitorHttp.post({ url, data, headers, responseType: 'text' }).then(asNativeResponse),
};

function asNativeResponse({ status, headers, url, data }: HttpResponse): NativeHttpResponse {
  // Data that arrives already parsed becomes text again: an object with a = 1 gives {"a":1}.
  const text = typeof data === 'string' ? data : JSON.stringify(data);
  // A status of 404 rejects with this plain object, which isn't an `Error`; 304 still counts as an
  // answer.
  if (status >= 400) throw { status, headers, url, error: text } satisfies NativeHttpResponse;
  return { status, headers, url, data: text };
}
