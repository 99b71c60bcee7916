/*
 * Turns the entries that a page passes in into rows that the template can draw directly, with an
 * id ending, a text and a list of images worked out for each. The rows are computed again when the
 * entries, `titleId` or `rowValueCheck` change. Presses go back to the page through `buttonClick`.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CreditCardMaskPipe } from '../cards/credit-card-mask.pipe';
import { ClampedTextComponent } from './clamped-text.component';
import { type LabelValueRow, isValueRow } from './label-value-row';

export type LabelValueClick = Event & { clickEventName: string };

/** Detail block: a list of labels with their values, images and buttons. */
@Component({
  selector: 'kelda-common-label-value',
  imports: [TranslatePipe, CreditCardMaskPipe, ClampedTextComponent],
  templateUrl: './common-label-value.component.html',
  styleUrl: './common-label-value.component.scss',
})
export class CommonLabelValueComponent {
  readonly data = input.required<readonly LabelValueRow[]>();
  /** Part of the HTML ids of the block's entries, which distinguishes them from those of other blocks. */
  readonly titleId = input('');
  /**
   * If true, an entry with an empty text doesn't count as having a value.
   */
  readonly rowValueCheck = input(false);
  readonly oneClickPay = input(false);
  readonly buttonClick = output<LabelValueClick>();

  protected readonly rows = computed(() =>
    this.data().map((row, index) => ({
      ...row,
      idEnd: `${this.titleId()}${index}`,
      isValue: isValueRow(row, this.rowValueCheck()),
      text: Array.isArray(row.value) ? '' : String(row.value ?? ''),
      images: Array.isArray(row.value)
        ? row.value.map((address: string) => ({ address, file: address.slice(address.lastIndexOf('/') + 1) }))
        : [],
    })),
  );

  /**
   * Adds the name to the browser's event object itself, so the page can still use it as a normal
   * event. The name is empty if none is given.
   */
  protected handleClick(clickEvent: Event, clickEventName = ''): void {
    this.buttonClick.emit(Object.assign(clickEvent, { clickEventName }));
  }
}
