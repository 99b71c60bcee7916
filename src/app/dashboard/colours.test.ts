/*
 * Pins the percentages at which the bar and the arc change colour.
 */
import { expect, test } from 'vitest';
import { gaugeColour } from './gauge/gauge.component';
import { getColor } from './progress-bar/progress-bar.component';

test.each([
  [0, '#ef4364'],
  [30, '#ef4364'],
  [31, '#ffaa33'],
  [70, '#ffaa33'],
  [71, '#70c05d'],
])('a bar of %d %% is %s', (width, colour) => expect(getColor(width)).toBe(colour));

// The value 39.9 shows that the arc's percentage isn't rounded before it is compared with 40.
test.each([
  [0, '#f01e46'],
  [39.9, '#f01e46'],
  [40, '#ffaa33'],
  [75, '#38c845'],
])('an arc of %d %% is %s', (value, colour) => expect(gaugeColour(value)).toBe(colour));
