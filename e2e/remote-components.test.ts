import { expect, signIn, test } from './app';
import { inView } from './purchases';

test('a remote component works in place and on its page, and speaks to the page around it', async ({ page }) => {
  await signIn(page, 'ana@kelda.test');
  await expect(inView(page, 'wc-tips')).toContainText('Para la cuenta');
  await inView(page, 'wc-tips').getByText('Avisar').click();
  await expect(page.getByText('Un aviso del componente')).toBeVisible();
  await page.getByText('Más', { exact: true }).locator('visible=true').click();
  await inView(page, '#openWebComponent').click();
  await expect(inView(page, 'kelda-master-detail')).toContainText('Para la cuenta');
});
