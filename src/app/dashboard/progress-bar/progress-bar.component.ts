import { Component, computed, input } from '@angular/core';

/** Bar that shows how much of the data, minutes or messages is left. Its colour warns when little is left. */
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
  /** Filled part of the bar, in percent. */
  readonly width = input.required<number>();

  protected readonly rounded = computed(() => Math.round(this.width()));
  protected readonly colour = computed(() => getColor(this.width()));
}

export function getColor(width: number): string {
  if (width <= 30) return '#ef4364';
  return width <= 70 ? '#ffaa33' : '#70c05d';
}
