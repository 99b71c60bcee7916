import { Component, input } from '@angular/core';

/** Badge with a number at the corner of a button's picture. It is hidden if the number is 0. */
@Component({
  selector: 'kelda-count-badge',
  template: `
    @if (count()) {
      <span aria-hidden="true">{{ count() }}</span>
      <span class="visually-hidden">, {{ count() }} sin ver</span>
    }
  `,
  styles: `
    span:first-child {
      position: absolute;
      top: 2px;
      right: 0;
      min-width: 18px;
      padding-inline: 5px;
      border-radius: var(--radius-pill);
      background: var(--color-error);
      color: var(--color-on-primary);
      font-size: 0.6875rem;
      font-weight: 600;
      line-height: 18px;
      text-align: center;
    }
  `,
})
export class CountBadgeComponent {
  readonly count = input<number>();
}
