import { Component, computed, input } from '@angular/core';

/** From which share an arc has which colour, the highest first. */
const thresholdConfig = [
  [75, '#38c845'],
  [40, '#ffaa33'],
  [0, '#f01e46'],
] as const;

/** An arc that fills up to the share that is left, each time that it comes into view. What stands in it is its content. */
@Component({
  selector: 'kelda-gauge',
  templateUrl: './gauge.component.html',
  styleUrl: './gauge.component.scss',
})
export class GaugeComponent {
  /** In percent; the arc stays empty without it. */
  readonly value = input<number>();

  /** Nothing left is a dot, not an empty arc. */
  protected readonly arc = computed(() => Math.max(this.value() ?? 0, 0.1));
  protected readonly rounded = computed(() => Math.round(this.value() ?? 0));
  protected readonly colour = computed(() => gaugeColour(this.value() ?? 0));
}

export function gaugeColour(value: number): string {
  return (thresholdConfig.find(([from]) => value >= from) ?? thresholdConfig[2])[1];
}
