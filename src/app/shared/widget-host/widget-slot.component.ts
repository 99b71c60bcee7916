import { NgComponentOutlet } from '@angular/common';
import { Component, ErrorHandler, type OnInit, type Type, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NetworkInfo } from '@platform/device-info';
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
    } @else if (missing()) {
      <div class="card">
        <p role="alert">{{ missing() | translate }}</p>
        <button type="button" class="link-button" (click)="again.emit()">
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
  host: { '[style.--widget-height.px]': 'widget().height', '[class.missing]': 'missing()' },
})
export class WidgetSlotComponent implements OnInit {
  private readonly errors = inject(ErrorHandler);
  private readonly network = inject(NetworkInfo);

  readonly widget = input.required<CreatedWidget>();
  /** The customer wants what is missing. */
  readonly again = output<void>();
  protected readonly type = signal<Type<unknown> | undefined>(undefined);
  /** Why the code didn't come. */
  protected readonly missing = signal('');

  ngOnInit(): void {
    void this.load(true);
  }

  loadMissing(isAsked: boolean): void {
    if (this.missing()) void this.load(isAsked);
  }

  private async load(isAsked: boolean): Promise<void> {
    this.missing.set('');
    try {
      this.type.set(await this.widget().load());
    } catch (failure) {
      const isOnline = this.network.isOnline();
      this.missing.set(isOnline ? 'ERROR_MESSAGES.DEFAULT_ERROR_MSG' : 'OFFLINE_SCREEN.TITLE');
      // It may reload the page, which nobody expects who is doing something else by now.
      if (isAsked && isOnline) this.errors.handleError(failure);
    }
  }
}
