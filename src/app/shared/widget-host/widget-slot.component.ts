import { NgComponentOutlet } from '@angular/common';
import { Component, ErrorHandler, type OnInit, type Type, inject, input, signal } from '@angular/core';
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
  imports: [NgComponentOutlet, WidgetCardComponent],
  template: `
    @if (type(); as type) {
      <ng-container *ngComponentOutlet="type; inputs: widget().inputs" />
    } @else if (!isMissing()) {
      <kelda-widget-card />
    }
  `,
  styles: `
    :host {
      display: block;
    }

    /* Rows of a menu bring no room of their own to the card below them. */
    :host(:has(kelda-menu-row)) + :host(:not(:has(kelda-menu-row))) {
      margin-top: var(--space-4);
    }
  `,
  host: { '[style.--widget-height.px]': 'widget().height' },
})
export class WidgetSlotComponent implements OnInit {
  private readonly errors = inject(ErrorHandler);

  readonly widget = input.required<CreatedWidget>();
  protected readonly type = signal<Type<unknown> | undefined>(undefined);
  protected readonly isMissing = signal(false);

  async ngOnInit(): Promise<void> {
    try {
      this.type.set(await this.widget().load());
    } catch (failure) {
      this.isMissing.set(true);
      this.errors.handleError(failure);
    }
  }
}
