import type { Page } from '@playwright/test';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { ledgerRecord } from '../support/ledgerRecord.ts';
import { storeAccounts } from '../support/storeAccounts.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

/** Adds the account to the stored wallet and makes it the active one. */
async function addLedgerAccount(page: Page) {
  await storeAccounts(page, [ledgerRecord], ledgerRecord.id);
}

async function pay(page: Page, coin?: RegExp) {
  await page.getByRole('button', { name: 'Send', exact: true }).first().click();
  if (coin) await page.getByRole('radio', { name: coin }).click();
  await page.getByLabel('Recipient Address or Name').fill(people.bob.address);
  await page.getByLabel(/^Amount/).fill('1.5');
  await page.getByRole('button', { name: 'Send Transaction' }).click();
  await page.getByRole('button', { name: 'Confirm & Send' }).click();
}

test('a Ledger signs payments on both networks, once it is ready', async ({ page, devnet }) => {
  const { ledger: device, chains } = devnet.world;
  const balances = () =>
    [chains.zun, chains.algorand].map(({ ledger }) => ledger.balance(people.bob.address));
  const before = balances();
  await importWallet(page, people.alice.mnemonic);
  await addLedgerAccount(page);

  device.isOn = false;
  await pay(page);
  await expect(page.getByText('Searching for Ledger')).toBeVisible();
  device.isLocked = true;
  device.open('BOLOS');
  await expect(page.getByText('Unlock Ledger')).toBeVisible();
  device.isLocked = false;
  await expect(page.getByText('Open Algorand App')).toBeVisible();
  device.open('Algorand');
  await expect(page.getByText('Confirm on Ledger')).toBeVisible();
  await expect.poll(() => device.hasPrompt).toBe(true);
  await expect(page.getByText('ALGO 1.5 (1.50 ZUN)')).toBeVisible();
  device.decide(true);
  await expect(page.getByText('Transaction Sent!')).toBeVisible();
  await page.getByRole('button', { name: 'Back to Home' }).click();

  await pay(page, /^ALGO on Algorand/);
  await expect.poll(() => device.hasPrompt).toBe(true);
  device.decide(false);
  await expect(page.getByText('You rejected this transaction on your Ledger')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Confirm & Send' }).click();
  await expect.poll(() => device.hasPrompt).toBe(true);
  device.decide(true);
  await expect(page.getByText('Transaction Sent!')).toBeVisible();
  expect(balances()).toEqual(before.map((amount) => amount + 1_500_000n));
});

test('an opt-in can be cancelled while the Ledger is unplugged, and repeated once it is connected', async ({
  page,
  devnet,
}) => {
  const device = devnet.world.ledger;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last();
  await importWallet(page, people.alice.mnemonic);
  await addLedgerAccount(page);
  device.isOn = false;
  await button('Add asset').click();
  await page.getByLabel('Asset Search').fill('USD');
  await button('Search').click();
  await button(/^Aramid USDC/).click();
  await button('Opt In').click();
  await typePin(page);
  await expect(page.getByText('Connect Your Ledger', { exact: true })).toBeVisible();
  await page.setViewportSize({ width: 320, height: 568 });
  await expect(page.getByText(/^Ledger device not found/)).toBeInViewport({ ratio: 1 });
  await button('Cancel').click();
  await expect(page.getByText('Authorize Asset Opt-In')).toBeHidden();

  device.isOn = true;
  await button('Opt In').click();
  await typePin(page);
  await expect.poll(() => device.hasPrompt).toBe(true);
  await expect(page.getByText('Confirm on Ledger')).toBeVisible();
  await expect(page.getByText('Asset ID', { exact: true }).last()).toBeInViewport({ ratio: 1 });
  device.decide(true);
  await expect(page.getByText('Successfully opted into Aramid USDC')).toBeVisible();
});
