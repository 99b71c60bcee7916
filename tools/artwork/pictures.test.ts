/*
 * Looks up the paths of the pictures on disk, without opening or redrawing the files.
 */
import { existsSync } from 'node:fs';
import { expect, test } from 'vitest';
import { paymentMethodCodes } from '../../src/app/core/names/payments';
import { pictures } from './pictures';

test('every picture has its file in `public/`, and each payment method has a picture', () => {
  const ofMethods = paymentMethodCodes.map((code) => `assets/bill-pay-icons/${code}.png`);
  const files = [...Object.keys(pictures), ...ofMethods];
  // Paths resolve from public/, so one that starts with `../` is looked up outside that folder.
  const missing = files.filter((file) => !existsSync(new URL(`../../public/${file}`, import.meta.url)));
  expect(missing, 'npx tsx tools/artwork/draw.ts draws them').toEqual([]);
});
