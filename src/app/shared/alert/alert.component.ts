import {
  Component,
  ElementRef,
  booleanAttribute,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { TrackingService } from '@core/analytics/tracking.service';
import type { AlertExtras } from '@core/events/bus-messages';
import type { AlertKind } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { LayoutService } from '@core/ui/layout.service';
import type { PageAlert } from '@core/ui/alerts.service';

interface Message extends AlertExtras {
  type: AlertKind;
  text: string;
}

type Control = 'primary' | 'secondery' | 'close';

/** Kinds of messages that have an icon. Remote components may name other kinds, which have none. */
const kinds: ReadonlySet<string> = new Set<AlertKind>(['success', 'warning', 'error', 'info']);

/** Returns how many milliseconds a slow reader needs for a text. */
const readingTime = (text: string): number => Math.max(5000, text.length * 80);

/**
 * Banner that shows the outcome of an action on the page. It comes first in the page's content, stays visible while the
 * page scrolls, and is announced by screen readers. A success message closes at the first tap outside the banner after
 * the customer has had time to read it. Any other message stays until it is closed.
 *
 *     private readonly keldaAlertComponent = viewChild.required(AlertComponent);
 *     this.keldaAlertComponent().show('error', failureText(failure, 'PROFILE.NAME_ERROR'));
 */
@Component({
  selector: 'kelda-alert',
  templateUrl: './alert.component.html',
  styleUrl: './alert.component.scss',
})
export class AlertComponent implements PageAlert {
  private readonly router = inject(Router);
  private readonly tracking = inject(TrackingService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /** CSS width of the banner on the desktop layout. */
  readonly width = input<string>();
  /** Shows successes at the foot of the page, where they don't move what the customer is about to tap. */
  readonly successAtFoot = input(false, { transform: booleanAttribute });

  readonly closeClicked = output<Event | 'cancel'>();
  readonly primaryClicked = output<Event>();
  readonly reciveSeconderyClick = output<Event>();

  private readonly temporaryMessage = signal<Message | undefined>(undefined);
  private readonly lastingMessage = signal<Message | undefined>(undefined);
  protected readonly message = computed(() => this.temporaryMessage() ?? this.lastingMessage());
  readonly isShown = computed(() => this.message() !== undefined);

  protected readonly icon = computed(() => {
    const kind = this.message()?.type ?? '';
    return kinds.has(kind) ? `assets/imgs/alert/${this.isDesktop() ? 'web-' : ''}${kind}.svg` : undefined;
  });

  constructor() {
    inject(EventsService)
      .on('event')
      .pipe(takeUntilDestroyed())
      .subscribe((payload) => this.close(payload));

    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    effect((onCleanup) => {
      const message = this.temporaryMessage();
      if (message?.type !== 'success' || message.link || message.primaryButton || message.seconderyButton) return;
      const readAt = performance.now() + readingTime(message.text);
      const goOn = ({ target }: MouseEvent) => {
        if (performance.now() >= readAt && !nativeElement.contains(target as Node)) this.hideAlert();
      };
      document.addEventListener('click', goOn);
      onCleanup(() => document.removeEventListener('click', goOn));
    });
  }

  /**
   * Shows a message. `text` may contain HTML, which is sanitised. If the message has a link, `text` is shown as plain
   * text.
   */
  show(type: AlertKind, text: string, extras: AlertExtras = {}): void {
    this.temporaryMessage.set({ closeButton: true, ...extras, type, text });
    this.report(type, text);
  }

  hideAlert(): void {
    this.temporaryMessage.set(undefined);
  }

  keepShowing(text: string | undefined): void {
    this.lastingMessage.set(text ? { type: 'warning', text } : undefined);
    if (text) this.report('warning', text);
  }

  protected handleClick(event: Event, control: Control): void {
    if (control === 'close') return this.close(event);
    this.hideAlert();
    (control === 'primary' ? this.primaryClicked : this.reciveSeconderyClick).emit(event);
  }

  /** Tells whether the banner touches the status bar: most sign-in pages have no toolbar above it. */
  protected touchesStatusBar(): boolean {
    return this.router.url.includes('ingresar') && !this.router.url.includes('telefono');
  }

  private report(type: AlertKind, text: string): void {
    this.tracking.segmentTrack('Message Displayed', { message: text, message_type: type });
  }

  private close(cause: Event | 'cancel'): void {
    this.hideAlert();
    this.closeClicked.emit(cause);
  }
}
