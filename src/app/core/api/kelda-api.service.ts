import { HttpClient, HttpContext, HttpErrorResponse, HttpEventType, HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, catchError, filter, identity, lastValueFrom, map, retry, tap, throwError, timeout } from 'rxjs';
import type { NativeHttpResponse } from '@platform/native-http';
import { reportableFailure } from '../analytics/secrets';
import { TrackingService } from '../analytics/tracking.service';
import { type SharedSubject, countryRules } from '../names/countries';
import { generateUUId } from '../state/uuid';
import { SETTINGS } from '../settings';
import { ORDER_TIME_LIMIT, type PayingRequest, Unpaid } from './paying-request';
import { unifyFieldTypes, withoutEmptyParts } from './field-types';

export interface CallOptions {
  /** Name of the call in a failure report. */
  errorEvent?: string;
  /** Name of the endpoint in a failure report: mostly its path, with placeholders for values. */
  endpointLabel?: string;
  /** `false` if failures aren't reported to analytics here: the caller reports them, or they are unimportant. */
  report?: boolean;
  /** `false` sends the request to the app back end without the session's token, and never waits for a new one. */
  withToken?: boolean;
  /**
   * Accepts an answer with an empty body, and returns an empty record for it. Other calls treat such an answer as a
   * failure.
   */
  mayBeEmpty?: boolean;
  /** Milliseconds after which the request counts as failed if no answer has arrived. */
  timeout?: number;
  /**
   * Milliseconds after which the request is aborted and rejects with `TimeoutError`. Unlike `timeout`, this includes the
   * time before the request is sent.
   */
  givesUpAfter?: number;
  /**
   * Marks a request that moves money; `paying` creates the value. Such a request has the time limit of orders, may get
   * an empty answer, and fails as `Unpaid` if it is certain that nothing was paid.
   */
  pays?: PayingRequest;
}

/** Milliseconds without progress after which an upload counts as failed. */
const SILENCE_LIMIT = 60_000;

interface RequestOptions {
  headers?: HttpHeaders;
  context: HttpContext;
  timeout?: number;
}

/**
 * The app's HTTP client. The interceptor adds tokens, keys and the client's version to each request. A failure is
 * reported to analytics once, and reaches the caller unchanged. The answer is undefined only if the request was dropped
 * because the session has ended.
 */
@Injectable({ providedIn: 'root' })
export class KeldaApiService {
  private readonly http = inject(HttpClient);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);
  private readonly rules = countryRules[this.settings.countryCode];

  readonly appServer = this.rules.unified ? this.settings.unaraServerUrl : this.settings.legacyServerUrl;
  /** Address of the content back end. In countries without one, the app back end takes its place. */
  readonly contentServer = this.rules.unified ? this.settings.unaraServerUrl : this.settings.cmsServerUrl;
  readonly identityServer = this.settings.identityServerUrl;

  /** Returns the address of the back end that serves a subject, such as payments, in this country. */
  serverOf(subject: SharedSubject): string {
    return !this.rules.unified && this.rules.contentServes === subject ? this.contentServer : this.appServer;
  }

  /** Sends a GET request. `retries` is how often a failed request is sent again, each time at once. */
  getData<T>(url: string, options?: CallOptions & { retries?: number }): Promise<T | undefined> {
    return answerOf(this.watchData<T>(url, options));
  }

  /**
   * Sends a GET request like `getData`, but only at the subscription. Unsubscribing aborts it. Completes without a value
   * if the session has ended.
   */
  watchData<T>(url: string, { retries = 0, ...options }: CallOptions & { retries?: number } = {}): Observable<T> {
    const send = (sending: RequestOptions) => this.http.get<T | null>(url, sending).pipe(retry(retries));
    return this.request(send, options, Boolean(options.pays));
  }

  postData<T>(url: string, body: unknown, options: CallOptions = {}): Promise<T | undefined> {
    return answerOf(this.request((sending) => this.http.post<T | null>(url, body, sending), options));
  }

  putData<T>(url: string, body: unknown, options: CallOptions = {}): Promise<T | undefined> {
    return answerOf(this.request((sending) => this.http.put<T | null>(url, body, sending), options));
  }

  patchData<T>(url: string, body: unknown, options: CallOptions = {}): Promise<T | undefined> {
    return answerOf(this.request((sending) => this.http.patch<T | null>(url, body, sending), options));
  }

  deleteData<T>(url: string, { body, ...options }: CallOptions & { body?: unknown } = {}): Promise<T | undefined> {
    return answerOf(this.request((sending) => this.http.delete<T | null>(url, { ...sending, body }), options));
  }

  /** Uploads a scan of the user's face or identity document. `progress` receives the uploaded part, from 0 to 1. */
  postFacetecData<T>(
    url: string,
    body: unknown,
    {
      headers,
      progress,
      ...options
    }: CallOptions & { headers: Record<string, string>; progress: (part: number) => void },
  ): Promise<T | undefined> {
    const upload = this.http.post<T | null>(url, body, { headers, reportProgress: true, observe: 'events' }).pipe(
      timeout({ each: SILENCE_LIMIT }),
      tap((event) => {
        if (event.type === HttpEventType.UploadProgress && event.total) progress(event.loaded / event.total);
      }),
      filter((event) => event.type === HttpEventType.Response),
      map((event) => event.body),
    );
    return answerOf(this.request(() => upload, options));
  }

  downloadFile(url: string): Promise<Blob | undefined> {
    return answerOf(this.http.get(url, { responseType: 'blob' }));
  }

  /**
   * Sends an analytics event about a failed request. Call it only for requests with `report: false`, because the
   * failures of all others are reported automatically.
   */
  getSegmentObject(failure: unknown, errorEvent = '', endpointLabel = ''): void {
    if (!failure) return;
    const { url, status, statusCode, statusText, message, error } = failure as FailureRecord;
    const details = {
      error_id: status ?? statusCode,
      error_message: error?.message ?? message,
      error_type: statusText,
    };
    const properties = {
      error_event: errorEvent,
      ...(url ? details : {}),
      endpoint: endpointLabel,
      raw_response: reportableFailure(failure),
    };
    this.tracking.segmentTrack('Server Response Failed', properties);
  }

  private request<T>(
    send: (sending: RequestOptions) => Observable<T | null>,
    options: CallOptions,
    isChange = true,
  ): Observable<T> {
    const { pays, givesUpAfter, timeout: limit = pays ? ORDER_TIME_LIMIT : undefined } = options;
    const context = new HttpContext();
    // Among the requests that change data, only those that pay or prepare a payment have this time limit.
    const paysOrOrders = isChange && limit === ORDER_TIME_LIMIT;
    const answer = send({ headers: this.headersOf(options, paysOrOrders), context, timeout: limit }).pipe(
      // Treat an answer that is a bare text as an empty body, because answers must be records or lists.
      map((body) => (typeof body === 'object' && unifyFieldTypes(withoutEmptyParts(body))) || emptyAnswer<T>(options)),
      givesUpAfter ? timeout(givesUpAfter) : identity,
    );
    return this.reportFailures(pays ? pays(answer, context) : answer, options);
  }

  private headersOf({ withToken }: CallOptions, paysOrOrders: boolean): HttpHeaders {
    const headers: Record<string, string> = {};
    // Tells the interceptor whether to attach the token. The interceptor removes this header again.
    if (withToken !== undefined) headers['noToken'] = String(!withToken);
    // Add a key by which the back end can recognise a repeated request, because browsers may send a request twice by
    // themselves.
    if (paysOrOrders && this.settings.sendIdempotencyKeys === 'true') headers['Idempotency-Key'] = generateUUId();
    return new HttpHeaders(headers);
  }

  private reportFailures<T>(request: Observable<T>, options: CallOptions): Observable<T> {
    if (options.report === false) return request;
    return request.pipe(
      catchError((failure: unknown) => {
        const reason = failure instanceof Unpaid ? failure.reason : failure;
        this.getSegmentObject(reason, options.errorEvent, options.endpointLabel);
        return throwError(() => failure);
      }),
    );
  }
}

function emptyAnswer<T>({ pays, mayBeEmpty = Boolean(pays) }: CallOptions): T {
  if (mayBeEmpty) return {} as T;
  throw new HttpErrorResponse({ status: 200, statusText: 'Empty answer' });
}

function answerOf<T>(request: Observable<T>): Promise<T | undefined> {
  return lastValueFrom(request, { defaultValue: undefined });
}

/** Failure of the browser's HTTP client or of the device's native one. */
type FailureRecord = Partial<Omit<HttpErrorResponse, 'error'> & Omit<NativeHttpResponse, 'error'>> & {
  statusCode?: number;
  error?: { message?: unknown } | null;
};
