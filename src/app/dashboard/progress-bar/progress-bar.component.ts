import { Component, computed, input } from '@angular/core';

/** A bar that says how much is left; its colour warns when that is little. */
@Component({
  selector: 'kelda-progress-bar',
  template: `<div [style.width.%]="width()" [style.background]="colour()"></div>`,
  styles: `
    :host {
      display: block;
      height: 6px;
      border-radius: 4px;
      overflow: hidden;
      background: #e7e7e7;
    }

    div {
      height: 100%;
      border-radius: inherit;
    }
  `,
  host: {
    role: 'meter',
    'aria-label': 'Disponible',
    '[attr.aria-valuenow]': 'rounded()',
    '[attr.aria-valuetext]': 'rounded() + " %"',
  },
})
export class ProgressBarComponent {
  /** The filled share, from 0 to 100. */
  readonly width = input.required<number>();

  protected readonly rounded = computed(() => Math.round(this.width()));
  protected readonly colour = computed(() => getColor(this.width()));
}

export function getColor(width: number): string {
  if (width <= 30) return '#ef4364';
  return width <= 70 ? '#ffaa33' : '#70c05d';
}
