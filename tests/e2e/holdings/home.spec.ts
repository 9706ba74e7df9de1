import type { Page } from '@playwright/test';
import { createAsset, fund } from '../../../devnet/actions.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { waitForStoredBalance } from '../support/storeAccounts.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, dave } = people;

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const asset = (page: Page, name: string) =>
  button(page, new RegExp(`^${name}, .+, (Zun|Algorand)`));

/** The names of the assets in the list, from top to bottom. */
const names = (page: Page) =>
  button(page, /, .+(Zun|Algorand)$/).evaluateAll((rows) =>
    rows.map((row) => row.getAttribute('aria-label')!.split(', ')[0]),
  );

test('the home screen shows the assets of both networks, and keeps the chosen order and filter', async ({
  page,
}) => {
  await importWallet(page, alice.mnemonic);
  await expect(button(page, /^ALGO, 265\.\d+ ALGO, \$55\.\d+, Zun and Algorand$/)).toBeVisible();
  await expect(page.getByText('$462.13')).toBeVisible();

  await button(page, 'Filter assets by Algo').click();
  await expect(button(page, /^ALGO, 176\.\d+ ALGO, \$37\.\d+, Algorand$/)).toBeVisible();
  await expect(asset(page, 'aETH')).toBeHidden();
  await button(page, 'Filter assets by All').click();

  const sorted = ['ALGO', 'ZUN', 'aETH', 'aUSDC', 'Stardust', 'UNIT', 'USDC'];
  await button(page, 'Filter and sort assets').click();
  await page.getByRole('radio', { name: 'Name' }).click();
  await page.getByRole('radio', { name: 'Ascending' }).click();
  await page.getByLabel('Hide value below (USD):').fill('5');
  await button(page, 'Apply').click();
  await expect.poll(() => names(page)).toEqual(sorted);

  await page.reload();
  await typePin(page);
  await expect.poll(() => names(page)).toEqual(sorted);
});

test('an asset is found by name, added on its own network, and removed again', async ({
  page,
  devnet,
}) => {
  const { algorand, zun } = devnet.world.chains;
  // Both networks may use the same id
  const thing = { id: 77_000_001, decimals: 2, total: 100_000n };
  createAsset(algorand, { ...thing, name: 'Lantern', unitName: 'LAN' });
  createAsset(zun, { ...thing, name: 'Impostor', unitName: 'IMP' });
  const holding = () => algorand.ledger.holdings.of(dave.address).get(thing.id);
  await importWallet(page, dave.mnemonic);

  await button(page, 'Add asset').click();
  await page.getByLabel('Asset Search').fill('lantern');
  await page.keyboard.press('Enter');
  await expect(page.getByText('No assets found')).toBeVisible();
  await page.getByRole('radio', { name: 'Algorand' }).click();
  await button(page, 'Search').click();
  await button(page, /^Lantern/).click();
  await expect(page.getByText('Opting in requires 0.1 ALGO')).toBeVisible();
  await button(page, 'Opt In').click();
  await typePin(page);
  await expect(page.getByText('Successfully opted into Lantern')).toBeVisible();
  expect(holding()).toMatchObject({ amount: 0n });
  await button(page, 'OK').click();

  await asset(page, 'Lantern').click();
  await button(page, /^Algorand/).click();
  await button(page, 'Remove Asset').click();
  await page.getByRole('button', { name: 'Remove', exact: true }).click();
  await typePin(page);
  await expect(page.getByText('Successfully removed Lantern from your wallet')).toBeVisible();
  expect(holding()).toBeUndefined();
});

test('without a network the last known values are shown immediately', async ({ page, devnet }) => {
  await importWallet(page, alice.mnemonic);
  const value = page.getByText('$462.13');
  await expect(value).toBeVisible();
  await waitForStoredBalance(page);
  await page.clock.setSystemTime(Date.now() + 60_000); // a newer balance would not be reloaded

  const everything = `${devnet.url}/**`;
  const outage = Promise.withResolvers<void>();
  await page.route(everything, async (route) => {
    await outage.promise;
    await route.abort();
  });
  await page.reload();
  await typePin(page);
  await expect(value).toBeVisible();
  await expect(asset(page, 'USDC')).toBeVisible();
  outage.resolve();
  await expect(page.getByText(/^No connection\. These values are from/)).toBeVisible({
    timeout: 60_000,
  });

  await page.unroute(everything);
  await button(page, 'Try Again').click();
  await expect(page.getByText(/^No connection/)).toBeHidden();
});

test('the open home screen sees a payment without the indexer, and says if it can see none', async ({
  page,
  devnet,
}) => {
  await page.clock.install();
  /** The screen looks for payments only three times a minute. */
  const whileTimePasses = (check: () => Promise<void>) =>
    expect(async () => {
      await page.clock.runFor(5_000);
      await check();
    }).toPass();
  const coins = (amount: string) => button(page, new RegExp(`^ZUN, ${amount} ZUN`));
  const notice = page.getByText(/^No connection\. These values are from/);
  const lose = (services: string) =>
    page.route(`${devnet.url}/${services}`, (route) => route.abort());
  await importWallet(page, dave.mnemonic);
  await expect(coins('1,000')).toBeVisible();

  await lose('*/indexer/**');
  fund(devnet.world.chains.zun, dave.address, 1_000_000_000n);
  await whileTimePasses(() => expect(coins('2,000')).toBeVisible({ timeout: 500 }));
  await expect(notice).toBeHidden();

  await lose('**');
  await whileTimePasses(() => expect(notice).toBeVisible({ timeout: 500 }));
  await page.unrouteAll();
  await whileTimePasses(() => expect(notice).toBeHidden({ timeout: 500 }));
});
