import { HttpClient, HttpContext, HttpErrorResponse, HttpEventType, HttpHeaders } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Observable, catchError, filter, lastValueFrom, map, retry, tap, throwError, timeout } from 'rxjs';
import type { NativeHttpResponse } from '@platform/native-http';
import { reportableFailure } from '../analytics/secrets';
import { TrackingService } from '../analytics/tracking.service';
import { type SharedSubject, countryRules } from '../names/countries';
import { generateUUId } from '../state/uuid';
import type { StartedPayment } from '../payment/pending-payments';
import { SETTINGS } from '../settings';
import { ORDER_TIME_LIMIT, Unpaid, payingRequest } from './paying-request';
import { inOneKind, withoutEmptyParts } from './one-kind';

export interface CallOptions {
  /** What the report of a failure calls it. */
  errorEvent?: string;
  /** How the report names the endpoint: mostly its path, with placeholders for what differs. */
  endpointLabel?: string;
  /** false: for calls whose failure the caller reports itself, or nobody does. */
  report?: boolean;
  /** false: goes to the app back end without the session's token, and never waits for a new one. */
  withToken?: boolean;
  /** An empty body is an answer, too: an empty record. Else it is a failure, as nothing came of what was asked for. */
  mayBeEmpty?: boolean;
  /** Milliseconds after which an answer counts as lost. */
  timeout?: number;
  /**
   * It moves money. It has the time limit of orders and needs no words for an answer, and it fails as `Unpaid` when it
   * is certain that nothing was paid. Of an order it says which: the next start can ask for its end.
   */
  pays?: boolean | StartedPayment;
}

/** An upload of which nothing was heard for this many milliseconds is lost. */
const SILENCE_LIMIT = 60_000;

interface Sending {
  headers?: HttpHeaders;
  context: HttpContext;
  timeout?: number;
}

/**
 * The one HTTP client of the app. The interceptor adds tokens, keys and the client's version to what it sends.
 * A failure is reported once and reaches the caller unchanged. A request that is dropped, because the session
 * has ended, completes without a value.
 */
@Injectable({ providedIn: 'root' })
export class KeldaApiService {
  private readonly http = inject(HttpClient);
  private readonly settings = inject(SETTINGS);
  private readonly tracking = inject(TrackingService);

  /** Outside the unified platform there are two: the versioned one of the app, and the older content back end. */
  getServerURL(useAppBackend = false): string {
    if (countryRules[this.settings.countryCode].unified) return this.settings.unaraServerUrl;
    return useAppBackend ? this.settings.legacyServerUrl : this.settings.cmsServerUrl;
  }

  /** Where the two back ends share the work, each has some subjects. */
  serverOf(subject: SharedSubject): string {
    const rules = countryRules[this.settings.countryCode];
    return this.getServerURL(rules.unified || rules.contentServes !== subject);
  }

  getCognitoServerURL(): string {
    return this.settings.identityServerUrl;
  }

  /** `retries`: how often a failed read is sent again, at once. */
  getData<T>(url: string, { retries = 0, ...options }: CallOptions & { retries?: number } = {}): Observable<T> {
    const send = (sending: Sending) => this.http.get<T | null>(url, sending).pipe(retry(retries));
    return this.answered(send, options, Boolean(options.pays));
  }

  postData<T>(url: string, body: unknown, options: CallOptions = {}): Observable<T> {
    return this.answered((sending) => this.http.post<T | null>(url, body, sending), options);
  }

  putData<T>(url: string, body: unknown, options: CallOptions = {}): Observable<T> {
    return this.answered((sending) => this.http.put<T | null>(url, body, sending), options);
  }

  patchData<T>(url: string, body: unknown, options: CallOptions = {}): Observable<T> {
    return this.answered((sending) => this.http.patch<T | null>(url, body, sending), options);
  }

  deleteData<T>(url: string, { body, ...options }: CallOptions & { body?: unknown } = {}): Observable<T> {
    return this.answered((sending) => this.http.delete<T | null>(url, { ...sending, body }), options);
  }

  /** An upload that tells how far it is, from 0 to 1. */
  postFacetecData<T>(
    url: string,
    body: unknown,
    {
      headers,
      progress,
      ...options
    }: CallOptions & { headers: Record<string, string>; progress: (part: number) => void },
  ): Observable<T> {
    const upload = this.http.post<T | null>(url, body, { headers, reportProgress: true, observe: 'events' }).pipe(
      timeout({ each: SILENCE_LIMIT }),
      tap((event) => {
        if (event.type === HttpEventType.UploadProgress && event.total) progress(event.loaded / event.total);
      }),
      filter((event) => event.type === HttpEventType.Response),
      map((event) => event.body),
    );
    return this.answered(() => upload, options);
  }

  downloadFile(url: string): Observable<Blob> {
    return this.http.get(url, { responseType: 'blob' });
  }

  /** Reports a failed call. Screens use it for calls whose failure only they can name. */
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

  private answered<T>(
    send: (sending: Sending) => Observable<T | null>,
    options: CallOptions,
    isChange = true,
  ): Observable<T> {
    const { pays, timeout = pays ? ORDER_TIME_LIMIT : undefined } = options;
    const context = new HttpContext();
    // Nothing else that changes something has that limit.
    const paysOrOrders = isChange && timeout === ORDER_TIME_LIMIT;
    const answer = send({ headers: this.headersOf(options, paysOrOrders), context, timeout }).pipe(
      // Every answer is a record: a bare text tells as little as an empty body.
      map((body) => (typeof body === 'object' && inOneKind(withoutEmptyParts(body))) || emptyAnswer<T>(options)),
    );
    return this.reported(pays ? payingRequest(answer, context, typeof pays === 'object' ? pays : {}) : answer, options);
  }

  private headersOf({ withToken }: CallOptions, paysOrOrders: boolean): HttpHeaders {
    const headers: Record<string, string> = {};
    // Tells the interceptor whether to attach the token; it takes the header off again.
    if (withToken !== undefined) headers['noToken'] = String(!withToken);
    // The browser itself may send the request twice.
    if (paysOrOrders && this.settings.sendIdempotencyKeys === 'true') headers['Idempotency-Key'] = generateUUId();
    return new HttpHeaders(headers);
  }

  private reported<T>(request: Observable<T>, options: CallOptions): Observable<T> {
    if (options.report === false) return request;
    return request.pipe(
      catchError((failure: unknown) => {
        const told = failure instanceof Unpaid ? failure.reason : failure;
        this.getSegmentObject(told, options.errorEvent, options.endpointLabel);
        return throwError(() => failure);
      }),
    );
  }
}

function emptyAnswer<T>({ pays, mayBeEmpty = Boolean(pays) }: CallOptions): T {
  if (mayBeEmpty) return {} as T;
  throw new HttpErrorResponse({ status: 200, statusText: 'Empty answer' });
}

/** The answer as a promise; nothing when the request was dropped, and only then. */
export function answerOf<T>(request: Observable<T>): Promise<T | undefined> {
  return lastValueFrom(request, { defaultValue: undefined });
}

/** A failure of the web view's client, or of the device's. */
type FailureRecord = Partial<Omit<HttpErrorResponse, 'error'> & Omit<NativeHttpResponse, 'error'>> & {
  statusCode?: number;
  error?: { message?: unknown } | null;
};
