import { Component, type OnDestroy, inject } from '@angular/core';
import { Outlines } from './outlines.service';

/** Stands for the lines of a card whose content is on its way. A quick answer comes before it can be seen. */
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
