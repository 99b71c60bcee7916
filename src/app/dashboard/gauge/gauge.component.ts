import { Component, computed, input } from '@angular/core';

/** Colours of the arc, each with the lowest percentage to which it applies. The highest comes first. */
const thresholdConfig = [
  [75, '#38c845'],
  [40, '#ffaa33'],
  [0, '#f01e46'],
] as const;

/**
 * Arc that is filled up to the remaining percentage, with an animation each time it appears. The element's content is
 * shown inside the arc.
 */
@Component({
  selector: 'kelda-gauge',
  templateUrl: './gauge.component.html',
  styleUrl: './gauge.component.scss',
})
export class GaugeComponent {
  /** Filled part, in percent. If undefined, the arc is empty. */
  readonly value = input<number>();

  /** A value of zero is drawn as a dot, not as an empty arc. */
  protected readonly arc = computed(() => Math.max(this.value() ?? 0, 0.1));
  protected readonly rounded = computed(() => Math.round(this.value() ?? 0));
  protected readonly colour = computed(() => gaugeColour(this.value() ?? 0));
}

export function gaugeColour(value: number): string {
  return (thresholdConfig.find(([from]) => value >= from) ?? thresholdConfig[2])[1];
}
