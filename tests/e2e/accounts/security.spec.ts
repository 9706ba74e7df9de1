import { type Page } from '@playwright/test';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { storedTexts } from '../support/traces.ts';
import { expect, importWallet, setUpPin, test, typePin } from '../support/wallet.ts';

const PIN = '739184'; // digits that appear nowhere else
const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).first().click();
const lockScreen = (page: Page) => page.getByText('Enter your PIN to unlock');

test('a locked wallet only reacts to its PIN', async ({ page }) => {
  await importWallet(page, people.alice.mnemonic, PIN);
  await page.reload();
  await expect(lockScreen(page)).toBeVisible();

  const reached = new Set<string | null>();
  for (let i = 0; i < 20; i++) {
    await page.keyboard.press('Tab');
    reached.add(await page.evaluate(() => document.activeElement!.getAttribute('aria-label')));
  }
  reached.delete(null); // the browser's own controls after the last key
  expect([...reached].sort()).toEqual([...'0123456789', 'Delete']);
  for (let i = 0; i < 3; i++) await page.keyboard.press('Escape');
  await expect(lockScreen(page)).toBeVisible();

  await page.evaluate(() => (document.dir = 'rtl')); // as on a phone in Arabic
  const left = async (digit: string) =>
    (await page.getByRole('button', { name: digit, exact: true }).boundingBox())!.x;
  expect(await left('1')).toBeLessThan(await left('3'));

  await page.keyboard.type('000000');
  await expect(page.getByRole('alertdialog')).toContainText('4 attempts remaining');
  await page.keyboard.type(PIN); // is ignored while the dialog is open
  await expect(lockScreen(page)).toBeVisible();
  await page.keyboard.press('Enter');
  await page.keyboard.type(PIN);
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
});

test('the app does not lock while it is used, and the lock screen hides open dialogs but shows its own', async ({
  page,
}) => {
  await page.clock.install();
  await importWallet(page, people.alice.mnemonic, PIN);
  await page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByText('Security Settings').click();
  const choose = () => page.getByRole('radio', { name: /^1 minute/ }).click();
  await choose();
  await press(page, 'OK');
  const click = () => page.getByText('PIN Authentication').click();
  for (const use of [click, () => page.keyboard.type('a'), click]) {
    await page.clock.fastForward('00:40');
    await use();
  }
  await choose();
  const dialog = page.getByRole('alertdialog');
  await expect(dialog).toContainText('Settings Updated');

  await page.clock.fastForward('02:00');
  await expect(lockScreen(page)).toBeVisible();
  await expect(dialog).toBeHidden();
  await typePin(page, '000000');
  await expect(dialog).toContainText('4 attempts remaining');
  await press(page, 'OK');
  await typePin(page, PIN);
  await expect(dialog).toContainText('Settings Updated');
});

test('a user who forgot the PIN, but is recognised by a fingerprint, can get a new one', async ({
  page,
}) => {
  await page.addInitScript(() => (globalThis.ZUN_FINGERPRINT = () => true));
  await importWallet(page, people.alice.mnemonic);
  const openSettings = () => page.getByRole('tab', { name: 'Settings' }).click();
  await page.getByRole('button', { name: /^Account selector/ }).click();
  await press(page, 'Add account');
  await press(page, 'Add Watch Account');
  await page.getByLabel('Algorand Address *').fill(people.bob.address);
  await press(page, 'Add Watch Account');
  await press(page, 'OK');
  await openSettings();
  await press(page, 'Security Settings');
  await page.getByRole('switch', { name: 'Biometric Authentication' }).click();
  await press(page, 'OK');
  await page.reload(); // the fingerprint unlocks the app
  await page.getByRole('button', { name: /^Account selector/ }).click();
  await page.getByRole('button', { name: /^Main Account, / }).click();
  await openSettings();
  await press(page, 'Security Settings');
  await press(page, 'Change PIN');
  // While one is left, even a watch account, the old PIN stays
  const advice = page.getByText(/^Forgotten it\?.* delete all accounts.* import them again/);
  await expect(page.getByText('Enter Current PIN')).toBeVisible();
  for (let i = 0; i < 3; i++) {
    await expect(advice).toBeHidden();
    await page.getByLabel('Enter Current PIN', { exact: true }).fill('000000');
    await press(page, 'Next');
    await press(page, 'OK');
  }
  await expect(advice).toBeVisible();

  await openSettings();
  await press(page, 'Show Recovery Phrase');
  await press(page, 'Continue');
  await press(page, 'Reveal');
  const words = page.getByLabel(/^\d+: [a-z]+$/);
  await expect(words).toHaveCount(25);
  const phrase = await words.evaluateAll((all) => all.map((one) => one.ariaLabel!.split(' ')[1]));
  await openSettings();
  for (let i = 0; i < 2; i++) {
    await page.getByRole('button', { name: /^Delete "/ }).click();
    await press(page, 'Delete');
    await press(page, 'OK');
  }
  await page.getByRole('tab', { name: 'Home' }).click();
  await press(page, 'Get Started');
  await press(page, 'Import Account');
  await page.getByLabel('Word 1', { exact: true }).fill(phrase.join(' '));
  await press(page, 'Import Account');
  await setUpPin(page, PIN);
  await page.reload();
  await typePin(page, PIN);
  await expect(page.getByText(people.alice.address.slice(0, 6)).first()).toBeVisible();
});

test('a user who forgot the PIN can reset the app, which deletes the old wallet', async ({
  page,
}) => {
  const { mnemonic, address } = people.alice;
  await importWallet(page, mnemonic);
  await expect(page.getByText(address.slice(0, 6)).first()).toBeVisible();
  await page.reload();
  for (let i = 0; i < 3; i++) {
    await typePin(page, '000000');
    await press(page, 'OK');
  }
  await expect(
    page.getByText(/a backup file and its password, or .* phrase or Ledger of each/),
  ).toBeVisible();
  await press(page, 'Reset Application');
  await press(page, 'Reset');
  await press(page, 'Delete Everything');
  await press(page, 'OK');
  await expect(page.getByRole('button', { name: 'Create New Account' })).toBeVisible();
  expect(await storedTexts(page)).not.toContain(address);
});
