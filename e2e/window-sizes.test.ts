/*
 * Checks the layout at unusual window sizes and letter sizes: words and amounts stay on one line,
 * fields keep letters that are large enough, and bars and cards line up. Sizes are set first,
 * since the letter size takes effect only on pages loaded later. A test then signs in, waits until
 * the element in question is visible, and measures it in the page. The measuring itself mostly
 * doesn't wait, so the check before it is needed.
 */
import type { Page } from '@playwright/test';
import { expect, startAs, test } from './app';
import { choosePackage, choosePaymentMethod, inView, openTab, openTopUps, startBillPaymentWith } from './purchases';

/** Finds words and amounts that are broken over two lines, within the elements that the selector `area` matches. */
const brokenWords = (page: Page, area: string) =>
  inView(page, area).evaluateAll((areas) => {
    const broken: string[] = [];
    for (const area of areas) {
      // Goes through single text nodes, because a range needs a node and offsets within it. A word
      // that is split over two elements is measured as two words.
      const texts = document.createTreeWalker(area, NodeFilter.SHOW_TEXT);
      for (let text = texts.nextNode(); text; text = texts.nextNode()) {
        // The first alternative keeps sign, space and number together, so "Bs. 14.00" is one match
        // and a break after "Bs." counts as broken. The second takes runs of letters and digits in
        // any script.
        for (const { 0: word, index } of (text.textContent ?? '').matchAll(/(?:Bs\.|\$)\s\d[\d.]*|[\p{L}\d]+/gu)) {
          const range = document.createRange();
          range.setStart(text, index);
          range.setEnd(text, index + word.length);
          // A range has a rectangle for each line that it touches. Two different tops mean two
          // lines; rounding hides differences of a fraction of a pixel.
          if (new Set([...range.getClientRects()].map(({ top }) => Math.round(top))).size > 1) broken.push(word);
        }
      }
    }
    return broken;
  });

const setLetterSize = (page: Page, size: string) =>
  page.addInitScript(
    (size) => addEventListener('DOMContentLoaded', () => (document.documentElement.style.fontSize = size)),
    size,
  );

test.describe('in Colombia', { tag: '@phone' }, () => {
  test.use({ country: 'CO' });

  test('keeps the phone number in the header whole on the narrowest phones', async ({ page }) => {
    await page.setViewportSize({ width: 320, height: 640 });
    await startAs(page, 'bruno@kelda.test');
    // Must come before the measurement: if no element matched, the list of broken words would be
    // empty as well, and the test would pass without having looked at anything.
    await expect(inView(page, '#openAccountsNoHeaderTitle strong')).toHaveText('3005512201');
    expect(await brokenWords(page, '#openAccountsNoHeaderTitle strong')).toEqual([]);
  });

  test('keeps the names of banks whole with large letters', async ({ page }) => {
    await setLetterSize(page, '200%');
    await startAs(page, 'bruno@kelda.test');
    await openTab(page, 'Facturación');
    await expect(inView(page, 'kelda-manage-payment-subscription')).toContainText('BANCOLOMBIA');
    expect(await brokenWords(page, 'kelda-manage-payment-subscription')).toEqual([]);
  });
});

test('iPhones don’t zoom in on fields, even with small letters', { tag: '@phone' }, async ({ page }) => {
  await setLetterSize(page, '14px');
  await page.goto('/ingresar');
  const fields = inView(page, 'input, select');
  // Safari on iPhones zooms in on a focused field with letters below 16 pixels. The page's base
  // size is 14 here, so a result of 16 shows that fields have a lower limit of their own.
  const smallest = () =>
    fields.evaluateAll((all) => Math.min(...all.map((field) => parseFloat(getComputedStyle(field).fontSize))));
  await page.locator('#goToLogin').click();
  await expect.poll(smallest).toBe(16);
  await startAs(page, 'ana@kelda.test');
  await choosePackage(page, 'Internet 1 GB');
  await choosePaymentMethod(page, 'Tarjeta');
  await inView(page, '#addNewCard').check();
  await expect(inView(page, '#cardNumber')).toBeVisible();
  expect(await smallest()).toBe(16);
});

test.describe('in Bolivia, on a window zoomed to 200 %', { tag: '@phone' }, () => {
  // A window of 1280 by 800 pixels has this much room left at 200 %.
  test.use({ country: 'BO', viewport: { width: 640, height: 400 } });

  test('keeps each amount of a top-up on one line', async ({ page }) => {
    await startAs(page, 'ana@kelda.test');
    await openTopUps(page);
    await expect(inView(page, '.amounts')).toContainText('14.00');
    expect(await brokenWords(page, '.amounts')).toEqual([]);
  });

  test('draws the bar behind the main button over the whole width', async ({ page }) => {
    await startAs(page, 'bruno@kelda.test');
    await startBillPaymentWith(page, 'Tarjeta');
    await expect(inView(page, '#continueToPayBill')).toBeVisible();
    expect(await inView(page, '.foot').boundingBox()).toMatchObject({ x: 0, width: 640 });
  });
});

test('aligns tabs and cards with the header on a wide window', { tag: '@desktop' }, async ({ page }) => {
  await page.setViewportSize({ width: 1920, height: 800 });
  await startAs(page, 'bruno@kelda.test');
  // Returns the outermost left and right edge of the visible matches together. An element without
  // a box counts as 0, which would pull the left edge to the window's border.
  const edges = async (selector: string) => {
    const boxes = await Promise.all((await inView(page, selector).all()).map((element) => element.boundingBox()));
    return [
      Math.min(...boxes.map((box) => box?.x ?? 0)),
      Math.max(...boxes.map((box) => (box ? box.x + box.width : 0))),
    ];
  };
  await expect(inView(page, 'kelda-auto-payment .card')).toBeVisible();
  const [left, right] = await edges('kelda-tabheader header');
  // Zero digits of precision allow a difference of less than half a pixel.
  expect((await edges('kelda-tab-bar button'))[0]).toBeCloseTo(left + 12, 0);
  expect((await edges('.page .card'))[1]).toBeCloseTo(right - 16, 0);
});

test('shows a success without moving the page, until the customer taps again later', async ({ page }) => {
  // Replaces the page's clock before the app loads, so that five seconds can pass at once further
  // down.
  await page.clock.install();
  await startAs(page, 'ana@kelda.test');
  await openTab(page, 'Más');
  const cards = page.getByRole('heading', { name: 'Mis tarjetas' }).locator('visible=true');
  const before = await cards.boundingBox();
  await page.getByRole('button', { name: 'Eliminar **** 1111' }).click();
  await page.getByRole('button', { name: 'BORRAR' }).click();
  const notice = inView(page, '.kelda-success-alert');
  await expect(notice).toContainText('Eliminamos tu tarjeta');
  expect(await cards.boundingBox()).toEqual(before);

  // A tap right after the success must leave the notice in place, so that it isn't dismissed
  // before it could be read. The same tap five seconds later removes it.
  await cards.click();
  await expect(notice).toBeVisible();
  await page.clock.fastForward(5000);
  await cards.click();
  await expect(notice).toHaveCount(0);
});
