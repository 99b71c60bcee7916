/** As the device's client answers: the body is text. */
export interface NativeHttpResponse {
  status: number;
  data?: string;
  error?: string;
  headers?: Record<string, string>;
  url?: string;
}

/** The device's own HTTP client, which goes past the web view (and its interceptor). Rejects with a failure record. */
export abstract class NativeHttp {
  abstract get(url: string, headers?: Record<string, string>): Promise<NativeHttpResponse>;
  abstract post(url: string, body: object, headers: Record<string, string>): Promise<NativeHttpResponse>;
}
