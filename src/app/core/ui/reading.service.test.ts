/*
 * Checks how `during` counts overlapping loads, and that placeholders take the place of the bar.
 */
import { TestBed } from '@angular/core/testing';
import { expect, test } from 'vitest';
import { ReadingService } from './reading.service';

test('the progress bar stays until the last of several loads has ended, even if one of them fails', async () => {
  const reading = TestBed.inject(ReadingService);
  let end = () => undefined as void;
  // `during` calls its function synchronously, so `end` is already the real resolver when the next
  // line runs.
  const slow = reading.during(() => new Promise<void>((done) => (end = done)));
  await expect(reading.during(() => Promise.reject(new Error('lost')))).rejects.toThrow('lost');
  // The failed load lowered both counters from 2 to 1, so the slow one still holds them.
  expect([reading.isReading(), reading.hasBar()]).toEqual([true, true]);
  end();
  await slow;
  expect([reading.isReading(), reading.hasBar()]).toEqual([false, false]);
});

test('a page with loading placeholders shows no progress bar', async () => {
  const reading = TestBed.inject(ReadingService);
  const read = reading.during(async () => [reading.isReading(), reading.hasBar()], { hasOutlines: true });
  expect(await read).toEqual([true, false]);
});
