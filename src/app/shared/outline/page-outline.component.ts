import { Component, booleanAttribute, computed, input } from '@angular/core';
import { inColumns } from '../widget-host/template-page';
import { OutlineComponent } from './outline.component';

const usualCards = [160, 380, 240];
/** What is lower than any card is the row of a menu. */
export const isRowHeight = (pixels: number): boolean => pixels > 0 && pixels < 64;

/** The cards that are to come, or, when nobody knows them yet, as many as fit a phone. */
@Component({
  selector: 'kelda-page-outline',
  imports: [OutlineComponent],
  template: `
    @for (column of columns(); track $index) {
      <div class="column">
        @for (height of column; track $index) {
          @if (isRowHeight(height)) {
            <kelda-outline class="row" [style.height.px]="height" />
          } @else {
            <div class="card" [style.height.px]="height"><kelda-outline /></div>
          }
        }
      </div>
    }
  `,
  styleUrls: ['../widget-host/columns.scss', './page-outline.component.scss'],
})
export class PageOutlineComponent {
  /** Their heights in pixels. */
  readonly cards = input<readonly number[]>();
  /** Decides on the columns. */
  readonly pageName = input('');
  /** Within a column of the page. */
  readonly inColumn = input(false, { transform: booleanAttribute });
  protected readonly isRowHeight = isRowHeight;
  protected readonly columns = computed(() => {
    const cards = this.cards() ?? [];
    // Some have nothing to show, and take no room.
    const shown = cards.length ? cards : usualCards;
    const columns = this.inColumn() ? [shown] : inColumns(shown, this.pageName());
    return columns.map((column) => column.filter((height) => height > 0));
  });
}
