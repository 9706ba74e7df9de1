import { type Page } from '@playwright/test';
import { mnemonicToSecretKey } from 'algosdk';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { expect, setUpPin, test, typePin } from '../support/wallet.ts';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const word = (page: Page, number: number) => page.getByLabel(`Word ${number}`, { exact: true });

/** Checks that the account is active, and that the wallet asks for the PIN after a reload. */
async function expectLockedWallet(page: Page, address: string) {
  const chip = page.getByText(`${address.slice(0, 6)}...${address.slice(-4)}`).first();
  await expect(chip).toBeVisible();
  await page.reload();
  await expect(page.getByText('Enter your PIN to unlock')).toBeVisible();
  await expect(page.getByRole('tab', { name: 'Home' })).toBeHidden();
  await typePin(page);
  await expect(chip).toBeVisible();
}

/** Reads the shown recovery phrase and confirms the backup. */
async function backUp(page: Page): Promise<string> {
  const words = page.getByLabel(/^\d+: [a-z]+$/);
  await expect(words).toHaveCount(25);
  const labels = await words.evaluateAll((cells) => cells.map((cell) => cell.ariaLabel ?? ''));
  await press(page, "I've Saved My Recovery Phrase");
  await press(page, "Yes, I've Saved It");
  return labels.map((label) => label.split(' ')[1]).join(' ');
}

const addressOf = (phrase: string) => String(mnemonicToSecretKey(phrase).addr);

test('a new user creates a wallet with a PIN', async ({ page }) => {
  await page.goto('/');
  await press(page, 'Create New Account');
  const phrase = await backUp(page);
  await setUpPin(page);
  await expectLockedWallet(page, addressOf(phrase));
});

test('a phrase with typing errors can be corrected and imported', async ({ page }) => {
  const { mnemonic, address } = people.alice;
  const words = mnemonic.split(' ');
  const importButton = page.getByRole('button', { name: 'Import Account' });

  await page.goto('/');
  await importButton.click();
  const typed = words.with(2, 'grl').with(9, 'flod').join(' \t').toUpperCase();
  await word(page, 1).fill(`  ${typed} `);
  await expect(importButton).toBeDisabled();

  await page.getByRole('button', { name: /Words 3 and 10 are not in the word list/ }).click();
  await expect(word(page, 3)).toBeFocused();
  await word(page, 3).fill('gir');
  await press(page, 'giraffe');
  await word(page, 10).fill('fold');
  await importButton.click();
  await expect(page.getByRole('alertdialog')).toContainText('Invalid mnemonic phrase');
  await press(page, 'OK');
  await expect(page.getByText(/they don't belong together/)).toBeVisible();

  await word(page, 3).fill('girl');
  await importButton.click();
  await setUpPin(page);
  await expectLockedWallet(page, address);
});

test('the focus moves to the next word while typing a phrase', async ({ page }) => {
  const { mnemonic } = people.bob;
  await page.goto('/');
  await press(page, 'Import Account');
  await expect(word(page, 1)).toBeFocused();
  await page.keyboard.type(mnemonic);
  for (const [i, expected] of mnemonic.split(' ').entries()) {
    await expect(word(page, i + 1)).toHaveValue(new RegExp(`^${expected} ?$`));
  }
});

test('a user who starts without an account sets a PIN with the first one', async ({ page }) => {
  await page.goto('/');
  await press(page, 'Continue without account');
  await page.getByRole('tab', { name: 'Settings' }).click();
  await press(page, 'Experimental Features');
  await page.getByRole('switch', { name: 'Encrypted Messaging' }).click();
  for (const place of ['Send Tokens', 'Receive Tokens', 'Messages']) {
    await press(page, 'Open menu');
    await press(page, place);
    // The page before this one can still be there, covered by this one
    const notices = page.getByText('No account selected').filter({ visible: true });
    await expect(notices.last()).toBeVisible();
  }
  await page.getByRole('tab', { name: 'Home' }).click();
  const addAccount = async (name: string) => {
    await page.getByRole('button', { name: /^(No Account|Account selector)/ }).click();
    await press(page, 'Add account');
    await press(page, 'Create New Account');
    await page.getByLabel('Account Name (optional)').fill(name);
    await press(page, 'Generate New Account');
    return addressOf(await backUp(page));
  };

  await addAccount('First');
  await setUpPin(page);
  const second = await addAccount('Second');
  await expect(page.getByText('New account created successfully!')).toBeVisible();
  await press(page, 'OK');
  await expectLockedWallet(page, second);
});

test.describe('on a very narrow phone', () => {
  test.use({ viewport: { width: 320, height: 640 } });

  test('the longest words of a recovery phrase fit into their fields', async ({ page }) => {
    await page.goto('/');
    await press(page, 'Import Account');
    const widest = ['mushroom', 'remember', 'december', 'abandon'];
    await word(page, 1).fill(widest.join(' '));
    for (const [i, text] of widest.entries()) {
      await expect(word(page, i + 1)).toHaveValue(text);
      const hidden = await word(page, i + 1).evaluate((one) => one.scrollWidth - one.clientWidth);
      expect(hidden, text).toBe(0);
    }
  });
});
