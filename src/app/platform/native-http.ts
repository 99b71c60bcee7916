/** Answer of the device's HTTP client. The body is text: `data` after a success, `error` after a failure. */
export interface NativeHttpResponse {
  status: number;
  data?: string;
  error?: string;
  headers?: Record<string, string>;
  url?: string;
}

/**
 * HTTP client of the device, which bypasses the web view and the app's interceptor. Rejects with a
 * `NativeHttpResponse`.
 */
export abstract class NativeHttp {
  abstract get(url: string, headers?: Record<string, string>): Promise<NativeHttpResponse>;
  abstract post(url: string, body: object, headers: Record<string, string>): Promise<NativeHttpResponse>;
}
