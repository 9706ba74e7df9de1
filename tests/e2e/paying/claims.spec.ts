import type { Page } from '@playwright/test';
import { approveToken } from '../../../devnet/contractActions.ts';
import type { Devnet } from '../../../devnet/devnet.ts';
import type { Person } from '../../../devnet/people.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { tokenBalance } from '../../../devnet/tokens.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, bob, carol } = people;
const [DUST, PEARL] = [40200001, 40200077];
const ALLOWED_DUST = 250_000n * 10n ** 18n;

const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last();
const press = (page: Page, name: string | RegExp) => button(page, name).click();
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text).filter({ visible: true }).first();
const held = ({ world }: Devnet, { address }: Person, id: number) =>
  tokenBalance(world.chains.zun, id, address) ?? 0n;
const faults = ({ url }: Devnet, fault?: object) =>
  fetch(`${url}/control/faults`, {
    method: fault ? 'POST' : 'DELETE',
    body: JSON.stringify(fault),
  });

async function openList(page: Page) {
  await importWallet(page, alice.mnemonic);
  await press(page, /You have 4 tokens to claim/);
}

async function claim(page: Page, label = 'Claim Tokens') {
  await press(page, label);
  await press(page, 'Sign');
  await typePin(page);
}

test('tokens are claimed for the own account and for a name', async ({ page, devnet }) => {
  const had = held(devnet, alice, DUST);
  await openList(page);
  await press(page, 'Stardust from bob.zun, 250,000 DUST');
  await expect(shown(page, '0.001000 ZUN')).toBeVisible();
  await press(page, 'Claim Tokens');
  await expect(shown(page, 'You claim')).toBeVisible();
  await press(page, 'Sign');
  await typePin(page);
  await expect(shown(page, 'Updating claim status...')).toBeVisible();
  expect(held(devnet, alice, DUST)).toBe(had + ALLOWED_DUST);
  await expect(page.getByLabel('3 Available')).toBeVisible();
  await expect(shown(page, 'Updating claim status...')).toBeHidden({ timeout: 30_000 });

  await press(page, /^Pearl from bob.zun/);
  await expect(shown(page, '0.030500 ZUN')).toBeVisible();
  await page.getByRole('switch', { name: 'Send to myself' }).click();
  await page.getByLabel('Recipient Address').fill('bob.zun');
  await expect(button(page, 'Claim Tokens')).toBeEnabled();
  // The tokens must never go to the previous recipient
  await page.getByLabel('Recipient Address').fill('carol.zun');
  await claim(page);
  await expect(page.getByLabel('2 Available')).toBeVisible();
  expect([alice, bob, carol].map((who) => held(devnet, who, PEARL))).toEqual([
    0n,
    60_000_000n,
    140_000_000n,
  ]);
});

test('"Claim All" claims everything in one group, except hidden and insufficient items', async ({
  page,
  devnet,
}) => {
  const had = held(devnet, alice, DUST);
  await openList(page);
  await expect(button(page, /^UNIT from carol.zun, 5 UNIT, insufficient/)).toBeDisabled();
  await press(page, 'Hide Stardust from bob.zun');
  for (const count of ['3 Available', '2 Claimable', '1 Hidden'])
    await expect(page.getByLabel(count, { exact: true })).toBeVisible();

  await page.reload();
  await typePin(page);
  await press(page, /You have 3 tokens to claim/);
  await press(page, '1 hidden');
  await expect(button(page, 'Unhide Stardust from bob.zun')).toBeVisible();
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await press(page, 'Claim All');
  for (const text of ['from 2 sources', '52.3456', '0.031500 ZUN'])
    await expect(shown(page, text)).toBeVisible();

  const { zun } = devnet.world.chains;
  approveToken(zun, PEARL, bob.address, alice.address, 30_000_000n);
  await press(page, 'Claim 2 Tokens');
  await expect(shown(page, /Another amount was approved/)).toBeVisible();
  await press(page, 'OK');
  await expect(shown(page, '42.3456')).toBeVisible();
  await claim(page, 'Claim 2 Tokens');
  await expect(page.getByLabel('1 Available')).toBeVisible();

  expect([held(devnet, alice, PEARL), held(devnet, alice, DUST)]).toEqual([42_345_678n, had]);
  const group = devnet.world.chains.zun.history.of(alice.address).filter(({ txn }) => txn.group);
  expect(group.map(({ txn }) => txn.type).sort()).toEqual(['appl', 'appl', 'pay']);
  expect(new Set(group.map(({ txn }) => String(txn.group))).size).toBe(1);
});

test('a revoked allowance is refused before signing; a lost response is not a failure', async ({
  page,
  devnet,
}) => {
  const { zun } = devnet.world.chains;
  const had = held(devnet, carol, DUST);
  await openList(page);
  await press(page, /^Stardust from/);
  approveToken(zun, DUST, bob.address, alice.address, 0n);
  await press(page, 'Claim Tokens');
  await expect(shown(page, /There is nothing left to claim/)).toBeVisible();
  await press(page, 'OK');

  approveToken(zun, DUST, bob.address, alice.address, ALLOWED_DUST);
  await page.reload();
  await typePin(page);
  await press(page, /tokens to claim/);
  await press(page, /^Stardust from/);
  await page.getByRole('switch', { name: 'Send to myself' }).click();
  await page.getByLabel('Recipient Address').fill('carol.zun');
  await press(page, 'Claim Tokens');
  await press(page, 'Sign');
  await faults(devnet, { path: '/zun/algod/v2/transactions', kind: 'responseLost' });
  await faults(devnet, {
    path: '/zun/*/transactions/*',
    method: 'GET',
    kind: 'status',
    status: 503,
  });
  await typePin(page);
  await expect(shown(page, 'Not Confirmed Yet')).toBeVisible({ timeout: 30_000 });
  await press(page, 'OK');
  await expect(button(page, 'Claim Tokens')).toBeDisabled();
  await faults(devnet);
  await press(page, 'Finish This Claim');
  // The page shows whatever was chosen since, so the notice names the recipient
  const finished = /^Your claim \(DUST to carol.zun\) from .* has gone through/;
  await expect(shown(page, finished)).toBeVisible();
  expect(held(devnet, carol, DUST)).toBe(had + ALLOWED_DUST);
});

test('a swiped row shows the button to hide it and is not opened', async ({ page }) => {
  await openList(page);
  await button(page, /^Stardust from/).hover();
  const { x, y, width } = (await button(page, /^Stardust from/).boundingBox())!;
  await page.mouse.move(x + width - 20, y + 20);
  await page.mouse.down();
  await page.mouse.move(x + 100, y + 20, { steps: 12 });
  await page.mouse.up();
  await page.getByRole('button', { name: /Hide$/ }).click();
  await expect(button(page, '1 hidden')).toBeVisible();
});

test('a list that fails to load is not shown as empty', async ({ page, devnet }) => {
  await faults(devnet, { path: '/lodan/arc200/approvals', kind: 'status', status: 503 });
  await importWallet(page, bob.mnemonic);
  await press(page, 'Open menu');
  await press(page, 'Claim Tokens');
  await expect(shown(page, 'could not be loaded')).toBeVisible();
  await faults(devnet);
  await press(page, 'Try Again');
  await expect(shown(page, 'No Claimable Tokens')).toBeVisible();
});
