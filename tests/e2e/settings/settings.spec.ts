/*
 * Changes settings of an imported wallet and checks what the user sees afterwards, mostly after a
 * reload. A reload acts as the restart: it drops what is held in memory and asks for the PIN, so
 * whatever is still there was stored. The test of the recovery phrase also deletes the account,
 * and then searches the storage for its address.
 */
import { people } from '../../../devnet/seed/inhabitants.ts';
import { storedTexts } from '../support/traces.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, dave } = people;

test('the account name and the number format are kept after a restart', async ({ page }) => {
  // Takes the last match, since a dialog or an upper screen may repeat a name from below.
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await importWallet(page, alice.mnemonic);
  await page.getByRole('tab', { name: 'Settings' }).click();

  await press('Rename Account');
  await page.getByLabel('Account name').fill('   ');
  await expect(page.getByText('Account name cannot be empty.')).toBeVisible();
  // The outer spaces must go: if they were kept, the text would be Delete " Rainy days " and the
  // check below would fail.
  await page.getByLabel('Account name').fill(' Rainy days ');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Delete "Rainy days"')).toBeVisible();

  await press(/^Number Format/);
  await page.getByRole('radio', { name: /^German/ }).click();
  await page.getByRole('tab', { name: 'Home' }).click();
  // The German format swaps the separators: 1276.99 is written as 1.276,99.
  await expect(page.getByRole('button', { name: /^ZUN, 1\.276,99 ZUN/ })).toBeVisible();

  await page.reload();
  await typePin(page);
  await expect(page.getByRole('button', { name: /^ZUN, 1\.276,99 ZUN/ })).toBeVisible();
  await expect(page.getByText('Rainy days').first()).toBeVisible();
});

test('the recovery phrase is shown only after the PIN and a tap on "Reveal"', async ({ page }) => {
  const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click();
  // Matches labels such as "3: word". They must be missing before the tap on Reveal, as a screen
  // reader would read them out.
  const words = page.getByLabel(/^\d+: \w+$/);
  await importWallet(page, dave.mnemonic);
  // Deleting the account below must also close this screen
  await page.getByRole('button', { name: /^ZUN, / }).click();
  await expect(page.getByText('Combined Balance')).toBeVisible();
  await page.getByRole('tab', { name: 'Settings' }).click();
  await press('Show Recovery Phrase');
  await press('Continue');
  await typePin(page);
  await expect(page.getByText('Your 25-Word Recovery Phrase')).toBeVisible();
  await expect(words).toHaveCount(0);
  await press('Reveal');
  // Takes the part after the colon from each label, so that the joined words must equal the phrase
  // in the right order.
  const shown = await words.evaluateAll((cells) =>
    cells.map((cell) => cell.getAttribute('aria-label')!.split(': ')[1]),
  );
  expect(shown.join(' ')).toBe(dave.mnemonic);

  await press('Go back');
  await page.getByRole('button', { name: /^Delete "/ }).click();
  await press('Delete');
  await expect(page.getByText('has been removed')).toBeVisible();
  await press('OK');
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page.getByText('Welcome to Zun Wallet')).toBeVisible();
  // Polls, because the storage may be cleared a little later than the screen changes.
  await expect.poll(() => storedTexts(page)).not.toContain(dave.address);
});

test('an experimental feature is off by default, and stays on after a restart', async ({
  page,
}) => {
  const swapping = page.getByRole('switch', { name: 'DEX Swapping' });
  const messaging = page.getByRole('switch', { name: 'Encrypted Messaging' });
  const openFeatures = async () => {
    await page.getByRole('tab', { name: 'Settings' }).click();
    await page.getByRole('button', { name: 'Experimental Features' }).click();
  };
  await importWallet(page, dave.mnemonic);
  await openFeatures();
  await expect(messaging).not.toBeChecked();
  await messaging.click();
  await expect(messaging).toBeChecked();

  await page.reload();
  await typePin(page);
  await openFeatures();
  await expect(messaging).toBeChecked();
  // This switch was not touched, so it shows both the default and that the features are stored
  // separately.
  await expect(swapping).not.toBeChecked();
});
