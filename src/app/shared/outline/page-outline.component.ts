import { Component, booleanAttribute, computed, input } from '@angular/core';
import { splitIntoColumns } from '../widget-host/template-page';
import { OutlineComponent } from './outline.component';

const usualCards = [160, 380, 240];
/** Tells whether a card with this height is a menu entry. Menu entries are lower than all other cards. */
export const isRowHeight = (pixels: number): boolean => pixels > 0 && pixels < 64;

/**
 * Loading placeholders ("outlines") for the cards of a page. If the cards are unknown, it shows as many as fit on a
 * phone.
 */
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
  /** Heights in pixels of the cards that are loading. Each gets a placeholder of its height. */
  readonly cards = input<readonly number[]>();
  /** Name of the page that is loading. It determines the number of columns. */
  readonly pageName = input('');
  /** True if the placeholders are within a single column of the page. */
  readonly inColumn = input(false, { transform: booleanAttribute });
  protected readonly isRowHeight = isRowHeight;
  protected readonly columns = computed(() => {
    const cards = this.cards() ?? [];
    // Cards that had nothing to show at the last visit have the height 0, and get no placeholder.
    const shown = cards.length ? cards : usualCards;
    const columns = this.inColumn() ? [shown] : splitIntoColumns(shown, this.pageName());
    return columns.map((column) => column.filter((height) => height > 0));
  });
}
