import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { BehaviorSubject, Observable, filter } from 'rxjs';
import { pageNameOf } from '../names/page-name';
import { SessionState } from '../state/session-state';

export type AlertKind = 'success' | 'error' | 'warning' | 'info';

/** Event for the open page, sent by a remote component or by another page of the app. */
export type EmittedEvent =
  | {
      eventId: string;
      eventType: 'alert';
      data: { message?: string; type?: AlertKind; show: boolean; pageName?: string };
    }
  | { eventId: string; eventType: 'loading' | 'otpFinished'; data: { stateLoading: unknown; tagHtml?: string } }
  | { eventId: string; eventType: 'title'; data: { title: string } }
  | { eventId: string; eventType: 'addDocumentFinished'; data: object }
  | {
      eventId: 'document_verification_success';
      eventType: 'document_verification_success';
      data: { type?: AlertKind; message?: string };
    };

@Injectable({ providedIn: 'root' })
export class EventEmitService {
  private readonly router = inject(Router);
  private readonly last = new BehaviorSubject<EmittedEvent | null>(null);

  /**
   * Stream of the events that remote components and other pages of the app send to the open page. A new listener also
   * receives the last event.
   */
  readonly eventEmit$: Observable<EmittedEvent> = this.last.pipe(filter((event) => event !== null));

  constructor() {
    inject(SessionState).onEnd(() => this.last.next(null));
  }

  eventEmit(event: EmittedEvent): void {
    this.last.next(event);
  }

  /** Shows a message in the banner of the open page, or of the page named `pageName`. */
  showAlert(message: string, type: AlertKind, pageName = pageNameOf(this.router.url)): void {
    this.eventEmit({ eventId: 'show_alert', eventType: 'alert', data: { message, type, show: true, pageName } });
  }

  hideAlert(): void {
    this.eventEmit({ eventId: 'hide_alert', eventType: 'alert', data: { show: false } });
  }

  loading(stateLoading: boolean, eventId: string, tagHtml?: string): void {
    this.eventEmit({ eventId, eventType: 'loading', data: { stateLoading, tagHtml } });
  }

  titlePage(title: string): void {
    this.eventEmit({ eventId: 'title_page', eventType: 'title', data: { title } });
  }

  otpFinished(status: unknown, eventId: string, tagHtml?: string): void {
    this.eventEmit({ eventId, eventType: 'otpFinished', data: { stateLoading: status, tagHtml } });
  }

  addDocumentFinished(eventId: string): void {
    this.eventEmit({ eventId, eventType: 'addDocumentFinished', data: {} });
  }
}
