/*
 * Loads the consumption page with one answer and checks what the user sees and what is reported.
 * The answer combines a hidden option, a missing package and a package with more than ten apps, so
 * that a mistake in counting positions would show the wrong package.
 */
import { TestBed } from '@angular/core/testing';
import { SegmentService } from '@core/analytics/segment.service';
import { SessionEndService } from '@core/session/session-end.service';
import { expect, test, vi } from 'vitest';
import { testWidget } from '../testing/test-widget';
import { ConsumptionDetailsComponent } from './consumption-details.component';

/**
 * The percentage of 300 is out of range on purpose: the bar's width must stop at 100 %.
 */
const packageOf = (used: string, apps: number) => ({
  summaryConsumption: { usedData: { formattedValue: used, show: true } },
  appConsumption: Array.from({ length: apps }, (_, index) => ({
    appName: { formattedValue: `${used} ${index + 1}`, show: true },
    usedDataPercentage: { value: 300 },
  })),
});

test('an option shows the package with the same index, even if an earlier package is missing, and reports the first ten apps', async () => {
  const track = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: SegmentService, useValue: { setTracking: track } },
      { provide: SessionEndService, useValue: {} },
    ],
  });
  const { answer, card } = await testWidget(ConsumptionDetailsComponent, { country: 'GT' });
  // Option values are positions in `packageHistory`. Option 0 belongs to the missing package and
  // is hidden, so the page must start with option 1, package A.
  const options = ['hidden', 'A', 'B'].map((formattedValue, place) => ({
    value: String(place),
    formattedValue,
    show: place > 0,
  }));
  await answer({
    data: { packageHistory: [null, packageOf('A', 1), packageOf('B', 12)] },
    config: { form: { filters: { show: true, options } } },
  });
  expect(card.querySelector('.summary')?.textContent?.trim()).toBe('A');

  const select = card.querySelector('select');
  if (select) select.value = '2';
  // Setting `value` from a script fires no event, so the test sends the change event itself.
  select?.dispatchEvent(new Event('change'));
  await vi.waitFor(() => expect(card.querySelectorAll('li')).toHaveLength(12));
  expect(card.querySelector<HTMLElement>('.bar > div')?.style.width).toBe('100%');
  // The last call is the report for package B, sent after the selection.
  const { properties } = track.mock.lastCall?.[0] ?? {};
  expect(properties).toMatchObject({ app_1: 'B 1', app_10: 'B 10', used_apps: 12, mb_consumed: 'B' });
  expect(properties).not.toHaveProperty('app_11');
});
