import type { Page } from '@playwright/test';
import { fund, rekey } from '../../../devnet/actions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { ledgerAccount } from '../../../devnet/ledger/algorandApp.ts';
import { person } from '../../../devnet/people.ts';
import { expect, setUpPin, test } from '../support/wallet.ts';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const answer = (page: Page, name: string) =>
  page.getByRole('alertdialog').getByRole('button', { name, exact: true }).click();
const chip = (page: Page) => page.getByRole('button', { name: /^Account selector/ });

test('a new user imports Ledger accounts, and the device signs a payment', async ({
  page,
  devnet,
}) => {
  const { ledger: device, chains } = devnet.world;
  const own = ledgerAccount(0).address;
  const vault = person('vault').address;
  for (const chain of [chains.zun, chains.algorand]) {
    fund(chain, vault, 3_000_000n);
    rekey(chain, vault, own);
  }
  fund(chains.zun, own, 250_000_000n);

  await page.goto('/');
  await page.getByRole('button', { name: /^Connect Ledger/ }).click();
  await press(page, 'Scan Accounts');
  await page.getByRole('button', { name: /^Devnet Ledger/ }).click();
  device.isLocked = true;
  await press(page, 'Connect');
  await expect(page.getByRole('alertdialog')).toContainText('Ledger device is locked');
  await answer(page, 'OK');

  device.isLocked = false; // the scan continues automatically
  await expect(page.getByText(own)).toBeVisible();
  await expect.poll(() => device.screen.text).toBe(own);
  device.decide(true);
  await expect(page.getByRole('checkbox', { name: /Account #0.*250 ZUN/ })).toBeChecked();
  await page.getByRole('checkbox', { name: /Account #3/ }).click();
  await page.getByLabel('Account Name (optional)').fill('Boat');
  await press(page, 'Import 2 Accounts');
  await answer(page, 'Search for Rekeyed Accounts');
  await expect(page.getByRole('alertdialog')).toContainText('Found 1 rekeyed account:');
  await answer(page, 'OK');
  await press(page, 'Import Auth Account');
  await expect(page.getByRole('alertdialog')).toHaveText(/Imported 1 auth account(?!.*Failed)/);
  await answer(page, 'Done');
  await answer(page, 'Continue');

  // The state is kept when the user goes back
  await press(page, 'Go back');
  await press(page, 'Go back');
  await expect(page.getByRole('button', { name: /Account #3.*Imported/ })).toBeVisible();
  await press(page, 'Continue');
  await setUpPin(page);
  await expect(page.getByText('250', { exact: true })).toBeVisible();

  const before = chains.zun.ledger.balance(people.bob.address);
  await press(page, 'Send');
  await page.getByLabel('Recipient Address or Name').fill(people.bob.address);
  await page.getByLabel(/^Amount/).fill('1.5');
  await press(page, 'Send Transaction');
  await press(page, 'Confirm & Send');
  await expect.poll(() => device.hasPrompt).toBe(true);
  device.decide(true);
  await expect(page.getByText('Transaction Sent!')).toBeVisible();
  expect(chains.zun.ledger.balance(people.bob.address)).toBe(before + 1_500_000n);

  await press(page, 'Back to Home');
  await chip(page).click();
  for (const name of [/^Ledger Account 0/, /^Boat/, /^Auth Account/]) {
    await expect(page.getByRole('button', { name }).first()).toBeInViewport();
  }
});

test('a watch account shows its balance and cannot send', async ({ page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: /^Add Watch Account/ }).click();
  const address = page.getByLabel('Algorand Address *');
  const add = page.getByRole('button', { name: 'Add Watch Account', exact: true }).last();
  await address.fill(people.alice.address.slice(1));
  await expect(page.getByText('Invalid Algorand address')).toBeVisible();
  await expect(add).toBeDisabled();
  await address.fill(`  ${people.alice.address}\n`);
  await page.getByLabel('Account Label (Optional)').fill('Alice');
  await add.click();
  await setUpPin(page);

  await expect(chip(page)).toContainText('Alice');
  await expect(page.getByText('USDC').first()).toBeVisible();
  await press(page, 'Send');
  await expect(page.getByText('You cannot send transactions from this account.')).toBeVisible();
  await expect(page.getByLabel('Recipient Address or Name')).toHaveCount(0);
});
