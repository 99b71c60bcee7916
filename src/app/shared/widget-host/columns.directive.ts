import { Directive, ElementRef, inject } from '@angular/core';

/**
 * Draws the children of an element in two columns: those with the attribute `slot="second"` in the second column, all
 * others in the first. A child that changes its column isn't moved in the document, so it keeps its state and the focus.
 * Styles reach the columns as `::part(first)` and `::part(second)`.
 */
@Directive({ selector: '[keldaColumns]' })
export class ColumnsDirective {
  constructor() {
    const { nativeElement } = inject<ElementRef<HTMLElement>>(ElementRef);
    nativeElement.attachShadow({ mode: 'open' }).append(column('first', ''), column('second', 'second'));
  }
}

function column(part: string, slotName: string): HTMLElement {
  const column = document.createElement('div');
  column.setAttribute('part', part);
  column.append(Object.assign(document.createElement('slot'), { name: slotName }));
  return column;
}
