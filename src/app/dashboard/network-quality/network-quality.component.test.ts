/*
 * Renders the network quality widget on a simulated platform and checks when it asks for consent
 * and what it shows if the device can't measure.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { simulatedPlatform } from '@platform/simulated/simulated-platform';
import { testWidget } from '../testing/test-widget';
import { NetworkQualityComponent } from './network-quality.component';

const speedTest = { show: true, label: 'Medir' };
/**
 * Terms that the user has already accepted. A case overrides the value to withdraw the consent.
 */
const given = { value: true, description: 'Acepto', link: null };

// Only an explicit acceptance removes the checkbox: a value of false and a missing form both give
// 1, while accepted terms give 0.
test.each([
  [{ actions: { speedTest }, form: { terms: { ...given, value: false } } }, 1],
  // If the answer doesn't say whether the user has consented to the network measurement, the checkbox is shown.
  [{ actions: { speedTest }, form: null }, 1],
  [{ actions: { speedTest }, form: { terms: given } }, 0],
])('the configuration %o shows %s consent checkboxes', async (config, boxes) => {
  TestBed.configureTestingModule({ providers: simulatedPlatform() });
  const { answer, card } = await testWidget(NetworkQualityComponent, { country: 'CO' });
  await answer({ config });
  // Labels without text are left out of the count, so only checkboxes with a written label are
  // counted.
  expect([...card.querySelectorAll('label')].filter((label) => label.textContent?.trim())).toHaveLength(boxes);
});

test("explains why there is no speed test if the device can't measure", async () => {
  TestBed.configureTestingModule({ providers: simulatedPlatform() });
  const { answer, card, text } = await testWidget(NetworkQualityComponent, { country: 'CO' });
  // The button is configured as shown and the terms are accepted, so neither of them can be the
  // reason for its absence.
  await answer({ config: { actions: { speedTest }, form: { terms: given } } });
  expect(text()).toContain('no se puede medir');
  expect(card.querySelector('#speedTestBtn')).toBeNull();
});
