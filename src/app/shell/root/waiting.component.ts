import { Component, computed, inject } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReadingService } from '@core/ui/reading.service';
import { Outlines } from '@shared/outline/outlines.service';
import { debounceTime } from 'rxjs';

/**
 * Shows a progress bar while a page loads, and lets screen readers announce it. If several parts of the page load at
 * the same time, they are announced only once.
 */
@Component({
  selector: 'kelda-waiting',
  template: `
    @if (reading.hasBar()) {
      <div class="bar"></div>
    }
    <div role="status" class="visually-hidden">{{ isAnnounced() ? 'Cargando' : '' }}</div>
  `,
  styleUrl: './waiting.component.scss',
})
export class WaitingComponent {
  private readonly outlines = inject(Outlines);
  protected readonly reading = inject(ReadingService);
  private readonly isWaiting = computed(() => this.reading.isReading() || this.outlines.areShown());
  /** True after half a second of loading. Screen readers announce the loading only then. */
  protected readonly isAnnounced = toSignal(toObservable(this.isWaiting).pipe(debounceTime(500)));
}
