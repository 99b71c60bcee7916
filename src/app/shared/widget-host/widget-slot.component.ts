import { NgComponentOutlet } from '@angular/common';
import {
  Component,
  DestroyRef,
  ElementRef,
  ErrorHandler,
  type OnInit,
  type Type,
  afterNextRender,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { loadCode } from '@core/ui/lazy-code';
import { pagePart } from '@core/ui/page-parts';
import { NetworkInfo } from '@platform/device-info';
import { OutlineComponent } from '@shared/outline/outline.component';
import { isRowHeight } from '@shared/outline/page-outline.component';
import type { WidgetRow } from './widgets';

/**
 * Milliseconds after which a placeholder appears while the code of a widget loads. Code from the browser's cache loads
 * sooner, so no placeholder flashes up.
 */
const AT_HAND = 50;

export interface CreatedWidget extends Pick<WidgetRow, 'load' | 'cards'> {
  height: number;
  /** Unique key of the widget. It changes whenever the page creates its widgets again. */
  key: string;
  /** Index of the widget on its page, in the order of the template. */
  position: number;
  inputs?: Record<string, unknown>;
}

/** Reserves the space of one widget on a page until its code has loaded, and then shows the widget. */
@Component({
  selector: 'kelda-widget-slot',
  imports: [NgComponentOutlet, OutlineComponent, TranslatePipe],
  template: `
    @if (type(); as type) {
      <ng-container *ngComponentOutlet="type; inputs: widget().inputs" />
    } @else if (isMissing()) {
      <div class="card">
        <p role="alert">{{ 'ERROR_MESSAGES.DEFAULT_ERROR_MSG' | translate }}</p>
        <button type="button" class="link-button" (click)="part.loadMissing()">
          {{ 'OFFLINE_SCREEN.BUTTON' | translate }}
        </button>
      </div>
    } @else {
      @for (height of widget().cards ?? [widget().height]; track $index) {
        @if (height > 0) {
          <div class="room" [class.card]="!isRow()" [style.height.px]="height">
            @if (isAwaited()) {
              <kelda-outline [class.row]="isRow()" />
            }
          </div>
        }
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .card {
      margin-block: 0 var(--space-4);
      text-align: center;
    }

    .room {
      display: flex;
      flex-direction: column;
    }
  `,
  host: {
    '[style.--widget-height.px]': 'widget().height',
    // If the widget had nothing to show at the last visit, it gets no placeholder.
    '[style.--widget-outline]': "widget().height ? null : 'none'",
    '[class.missing]': 'isMissing()',
    '[class.row]': 'isRow()',
  },
})
export class WidgetSlotComponent implements OnInit {
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  private readonly errors = inject(ErrorHandler);
  private readonly network = inject(NetworkInfo);

  readonly widget = input.required<CreatedWidget>();
  protected readonly type = signal<Type<unknown> | undefined>(undefined);
  protected readonly isAwaited = signal(false);
  protected readonly part = pagePart((isAsked) => this.load(isAsked));
  /** Whether the widget's code could not be loaded, although there is a connection. */
  protected readonly isMissing = computed(() => this.part.missingReason() === 'answer');
  /**
   * Whether the placeholder looks like a menu entry. Successive menu entries look like one card, even while they load.
   */
  protected readonly isRow = computed(() => !this.type() && !this.isMissing() && isRowHeight(this.widget().height));

  constructor() {
    let wait: ReturnType<typeof setTimeout>;
    afterNextRender(() => (wait = setTimeout(() => this.isAwaited.set(true), AT_HAND)));
    inject(DestroyRef).onDestroy(() => clearTimeout(wait));
  }

  heights(): readonly number[] {
    const { offsetHeight } = this.element;
    return (offsetHeight > 0 && this.widget().cards) || [offsetHeight];
  }

  ngOnInit(): void {
    void this.load(true);
  }

  private async load(isAsked: boolean): Promise<void> {
    try {
      this.type.set(await loadCode(this.widget().load, this.network));
      this.part.loaded();
    } catch (failure) {
      // If the widget's code can't be loaded in an automatic retry, don't tell the error handler: it may reload the
      // page, which would interrupt the user.
      if (this.part.failed(failure) === 'answer' && isAsked) this.errors.handleError(failure);
    }
  }
}
