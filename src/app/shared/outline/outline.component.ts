import { Component, type OnDestroy, inject } from '@angular/core';
import { Outlines } from './outlines.service';

/**
 * Loading placeholder ("outline") for the text of a card. It appears after a delay, so that quick answers show none.
 */
@Component({
  selector: 'kelda-outline',
  template: '',
  styleUrl: './outline.component.scss',
  host: { 'aria-hidden': 'true', '[style.--since.ms]': '-since' },
})
export class OutlineComponent implements OnDestroy {
  private readonly outlines = inject(Outlines);
  protected readonly since = this.outlines.begin();

  ngOnDestroy(): void {
    this.outlines.end();
  }
}
