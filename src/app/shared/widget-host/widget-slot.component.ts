import { NgComponentOutlet } from '@angular/common';
import { Component, ErrorHandler, type OnInit, type Type, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { pagePart } from '@core/ui/page-parts';
import { WidgetCardComponent } from './widget-card.component';
import type { WidgetRow } from './widgets';

export interface CreatedWidget extends Pick<WidgetRow, 'load' | 'height'> {
  /** Never the same in two renderings. */
  key: string;
  inputs?: Record<string, unknown>;
}

/** The place of one widget, which keeps its room free until its code has come. */
@Component({
  selector: 'kelda-widget-slot',
  imports: [NgComponentOutlet, TranslatePipe, WidgetCardComponent],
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
      <kelda-widget-card />
    }
  `,
  styles: `
    :host {
      display: block;
    }

    .card {
      margin-bottom: var(--space-4);
      text-align: center;
    }
  `,
  host: { '[style.--widget-height.px]': 'widget().height', '[class.missing]': 'isMissing()' },
})
export class WidgetSlotComponent implements OnInit {
  private readonly errors = inject(ErrorHandler);

  readonly widget = input.required<CreatedWidget>();
  protected readonly type = signal<Type<unknown> | undefined>(undefined);
  protected readonly part = pagePart((isAsked) => this.load(isAsked));
  /** Its code didn't come, though there is a connection. */
  protected readonly isMissing = computed(() => this.part.lacks() === 'answer');

  ngOnInit(): void {
    void this.load(true);
  }

  private async load(isAsked: boolean): Promise<void> {
    try {
      this.type.set(await this.widget().load());
      this.part.loaded();
    } catch (failure) {
      // It may reload the page, which nobody expects who is doing something else by now.
      if (this.part.failed() === 'answer' && isAsked) this.errors.handleError(failure);
    }
  }
}
