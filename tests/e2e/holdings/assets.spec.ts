import type { Page } from '@playwright/test';
import { createAsset, pay } from '../../../devnet/actions.ts';
import { sendToken } from '../../../devnet/contractActions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { ledgerRecord } from '../support/ledgerRecord.ts';
import { storeAccounts } from '../support/storeAccounts.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, bob, dave } = people;

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).first().click();

test("a payment shows in its coin's history and leads to the explorer", async ({
  page,
  devnet,
}) => {
  await importWallet(page, alice.mnemonic);
  await press(page, /^ZUN, /);
  await press(page, 'Send');
  await page.getByLabel('Recipient Address or Name').fill(dave.address);
  await page.getByLabel(/^Amount/).fill('3.000007');
  await press(page, 'Send Transaction');
  await press(page, 'Confirm & Send');
  await typePin(page);
  await press(page, 'Back to Home');

  await press(page, /^ZUN, /);
  await press(page, 'Zun Network');
  await press(page, /^Sent.*-3\.000007.ZUN/);
  await expect(page.getByText('-3.000007 ZUN').last()).toBeVisible();
  await press(page, 'Open in Block Explorer');
  const { id } = devnet.world.chains.zun.history.all.at(-1)!;
  await expect(page.locator('iframe')).toHaveAttribute(
    'src',
    `${devnet.url}/explorer/transaction/${id}`,
  );
});

test("a coin's history shows its own network, whichever network is selected", async ({
  page,
  devnet,
}) => {
  const { id } = pay(devnet.world.chains.algorand, bob.address, alice.address, 4_000_001n);
  await importWallet(page, alice.mnemonic);
  await press(page, /^ALGO, /);
  await press(page, /^Algorand/);
  await press(page, /^Received.*\+4\.000001.ALGO/);
  await press(page, 'Open in Block Explorer');
  await expect(page.locator('iframe')).toHaveAttribute('src', `${devnet.url}/allo/tx/${id}`);
});

test("the account's history shows the tokens that a call moved", async ({ page, devnet }) => {
  const { zun } = devnet.world.chains;
  pay(zun, bob.address, alice.address, 5n);
  sendToken(zun, 395614, alice.address, bob.address, 1_250_000n);
  await importWallet(page, alice.mnemonic);
  await press(page, 'History');
  const movement = page.getByRole('button', { name: /^Sent.*-1\.25.aUSDC/ });
  await expect(movement).toBeVisible();
  await expect(page.getByText('App Call')).toBeHidden();
  await movement.click();
  await expect(page.getByText('ARC-200 Transfer')).toBeVisible();
});

test('the asset screen closes when another account is selected', async ({ page }) => {
  await importWallet(page, alice.mnemonic);
  await storeAccounts(page, [ledgerRecord]);
  await press(page, /^ZUN, /);
  await expect(page.getByText('Combined Balance')).toBeVisible();
  await page.getByRole('tab', { name: 'NFTs' }).click();
  for (const name of [/^Account selector/, /^My Ledger/])
    await page.getByRole('button', { name }).last().click();
  await page.getByRole('tab', { name: 'Home' }).click();
  await expect(page.getByText('Account Value')).toBeVisible();
  await expect(page.getByText('Combined Balance')).toBeHidden();
});

test('a history that fails to load is not shown as empty', async ({ page, devnet, request }) => {
  await importWallet(page, alice.mnemonic);
  const faults = `${devnet.url}/control/faults`;
  const data = { path: '/zun/indexer/*', kind: 'status', status: 500 };
  await request.post(faults, { data });
  await press(page, /^aETH, /);
  await press(page, 'Zun Network');
  await expect(page.getByText('Transactions could not be loaded')).toBeVisible();
  await expect(page.getByText('No transactions yet')).toBeHidden();
  await request.delete(faults);
  await press(page, 'Try Again');
  await expect(page.getByRole('button', { name: /^Received.*\+0\.042001.aETH/ })).toBeVisible();
});

test('the same asset on the other network can be added and removed', async ({ page, devnet }) => {
  const AETH = 770071959;
  const { algorand } = devnet.world.chains;
  createAsset(algorand, { id: AETH, name: 'ETH', unitName: 'aETH', decimals: 6, total: 10n ** 9n });
  const holding = () => algorand.ledger.holdings.of(alice.address).get(AETH);
  await importWallet(page, alice.mnemonic);
  await press(page, /^aETH, /);
  await press(page, 'Opt In to aETH on Algorand');
  await typePin(page);
  await expect(page.getByText('Successfully opted into aETH on Algorand')).toBeVisible();
  await press(page, 'OK');
  expect(holding()).toMatchObject({ amount: 0n });

  await press(page, `ID: ${AETH}`);
  await press(page, 'Remove Asset');
  await press(page, /^Remove$/);
  await typePin(page);
  await press(page, 'OK');
  await expect(page.getByRole('button', { name: 'Opt In to aETH on Algorand' })).toBeVisible();
  expect(holding()).toBeUndefined();
});
