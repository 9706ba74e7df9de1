import type { Page } from '@playwright/test';
import { people } from '../../devnet/seed/inhabitants.ts';
import { expect, importWallet, setUpPin, test, typePin } from './support/wallet.ts';
import { findAccessibilityFaults } from './support/accessibilityFaults.ts';

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).first().click();

/** A narrow phone */
test.use({ viewport: { width: 360, height: 740 } });

for (const colorScheme of ['light', 'dark'] as const) {
  test.describe(colorScheme, () => {
    test.use({ colorScheme });

    test('all elements have names, sufficient contrast and enough space', async ({ page }) => {
      test.slow(); // two dozen screens
      /** `text` is the last text that appears on the screen. */
      const look = async (text: string | RegExp) => {
        await expect(page.getByText(text).last()).toBeVisible();
        expect.soft(await findAccessibilityFaults(page), `The screen with "${text}"`).toEqual([]);
      };
      const close = () => page.keyboard.press('Escape');

      await page.goto('/');
      await look('Continue without account');
      await press(page, 'Create New Account');
      await look('25');
      await page.goto('/');
      await press(page, 'Import Account');
      await look('Enter your 25-word recovery phrase');
      await page.getByLabel('Word 1', { exact: true }).fill(people.alice.mnemonic);
      await look(/^If somebody sent you this/);
      await press(page, 'Import Account');
      await look('Complete Setup');
      await setUpPin(page);
      await look('USDC');
      await press(page, 'History');
      await look('Transaction History');
      await page
        .getByRole('button', { name: /^Received/ })
        .first()
        .click();
      await look('Confirmed');
      await page.getByRole('tab', { name: 'Home' }).click();
      await press(page, /^USDC, /);
      await look('Balances by Network');
      await press(page, 'Go back');

      await press(page, /^Account selector/);
      await look(/^[\d,.]+ ZUN$/);
      await press(page, 'Add account');
      await look('Add Watch Account');
      await close();
      await press(page, 'Open menu');
      await look('Discover Zun');
      await press(page, 'Receive Tokens');
      await look('Tap to copy');
      await press(page, 'Go back');

      await press(page, 'Send');
      await page.getByLabel('Recipient Address or Name').fill('bob.zun');
      await page.getByLabel(/^Amount/).fill('1.5');
      await expect(page.getByText(/^Total:/)).toBeVisible();
      await look(/^Resolved: bob.zun/);
      await press(page, 'Send Transaction');
      await look('Confirm & Send');
      await press(page, 'Confirm & Send');
      await look('Authenticate');
      await typePin(page);
      await look('Transaction Sent!');
      await press(page, 'Back to Home');

      await page.getByRole('tab', { name: 'NFTs' }).click();
      await look('Night Birds #1');
      await page.getByRole('tab', { name: 'Settings' }).click();
      await look('Show Recovery Phrase');
      await press(page, 'Experimental Features');
      await look('Feedback is welcome!');
      await press(page, 'Go back');
      await press(page, 'Security Settings');
      await look('Auto-Lock Timeout');
      await page.reload();
      await look('Enter your PIN to unlock');
    });
  });
}

test('Escape closes a sheet while its text field has the focus', async ({ page }) => {
  await importWallet(page, people.alice.mnemonic);
  await press(page, 'Send');
  await press(page, 'Choose an account or a friend');
  const field = page.getByLabel('Search recipients');
  await field.fill('bob');
  await field.press('Escape');
  await expect(field).toBeHidden();
});
