import { expect, test, type Page } from '@playwright/test';

const open = (page: Page, section: string) =>
  page.goto(`${process.env.GALLERY_URL}/?theme=light&section=${section}`);

test.describe('dialogs', () => {
  test.beforeEach(async ({ page }) => open(page, 'Dialogs'));

  test('trap the focus, can be used by keyboard and restore the focus', async ({ page }) => {
    const opener = page.getByRole('button', { name: 'Question' });
    const dialog = page.getByRole('alertdialog', { name: 'Leave this screen?' });
    await opener.focus();
    await page.keyboard.press('Enter');
    await expect(dialog).toBeVisible();
    await expect(dialog.getByRole('button', { name: 'Leave' })).toBeFocused();

    for (let i = 0; i < 5; i++) {
      await page.keyboard.press('Tab');
      await expect(dialog.locator(':focus')).toHaveCount(1);
    }
    await page.keyboard.press('Escape');
    await expect(dialog).toBeHidden();
    await expect(opener).toBeFocused();
    await expect(page.getByText('Last answer: Stay')).toBeVisible();

    await page.keyboard.press('Enter');
    await expect(dialog).toBeVisible();
    await page.keyboard.press('Enter');
    await expect(page.getByText('Last answer: Leave')).toBeVisible();
  });

  test('don’t focus a destructive button', async ({ page }) => {
    await page.getByRole('button', { name: 'Destructive' }).click();
    await expect(page.getByRole('button', { name: 'Cancel' })).toBeFocused();
  });

  test('scroll a long text while the button stays visible', async ({ page }) => {
    await page.getByRole('button', { name: 'Long' }).click();
    await expect(page.getByRole('button', { name: 'I understand' })).toBeInViewport();
  });

  test('open one after another', async ({ page }) => {
    await page.getByRole('button', { name: 'Two at once' }).click();
    await expect(page.getByRole('alertdialog')).toHaveCount(1);
    await page.getByRole('alertdialog', { name: 'First' }).getByRole('button').click();
    await page.getByRole('alertdialog', { name: 'Second' }).getByRole('button').click();
    await expect(page.getByRole('alertdialog')).toHaveCount(0);
  });
});
