import { billingRows } from './answer-forms/billing';
import { dashboardRows } from './answer-forms/dashboard';
import { purchaseRows } from './answer-forms/purchases';
import { startRows } from './answer-forms/start';
import { userRows } from './answer-forms/user';
import { expect, startAs, test } from './app';
import { inView } from './purchases';

/*
 * Back ends write the same answer in several forms, but the sandbox sends only one of them. Each row of these tables
 * plays another form, and names the text that the customer has to read. Each area has its own file in answer-forms/.
 */

for (const { form, country = 'PA', device, user, page: place, answers, steps, where, reads } of [
  ...billingRows,
  ...dashboardRows,
  ...purchaseRows,
  ...startRows,
  ...userRows,
]) {
  test.describe(`${place} in ${country}`, () => {
    // Show the whole page at once, because widgets only load when they come into view.
    test.use({ country, device, viewport: { width: 390, height: 3000 } });

    test(`is readable if ${form}`, { tag: '@phone' }, async ({ page, sandbox }) => {
      const requests = Object.entries(answers).map(([request, body]) => {
        const [path, method] = request.split(' ').reverse();
        return { path, method, body };
      });
      requests.forEach((request) => sandbox.faults.add(request));
      const arePlayed = requests.map(({ path, method }) =>
        page.waitForResponse(
          (answer) => answer.url().includes(path) && [undefined, answer.request().method()].includes(method),
        ),
      );
      if (user) await startAs(page, user);
      if (place.startsWith('/')) {
        await page.waitForLoadState('networkidle');
        await page.goto(place);
      } else await page.getByRole('button', { name: place, exact: true }).locator('visible=true').click();
      await steps?.(page);
      await Promise.all(arePlayed);
      if (reads === '') await expect(inView(page, where)).toHaveCount(0);
      else await expect(inView(page, where)).toHaveText(reads, { useInnerText: true });
    });
  });
}
