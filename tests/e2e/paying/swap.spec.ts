import type { Page } from '@playwright/test';
import { rekey } from '../../../devnet/actions.ts';
import type { Devnet } from '../../../devnet/devnet.ts';
import type { NetworkKey } from '../../../devnet/networks.ts';
import type { Person } from '../../../devnet/people.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { tokenBalance } from '../../../devnet/tokens.ts';
import { ledgerRecord } from '../support/ledgerRecord.ts';
import { test } from '../support/phones.ts';
import { becomeSigner, pair, readQrFrames } from '../support/signerPhone.ts';
import { storeAccounts } from '../support/storeAccounts.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { allowTextSizes, resize } from '../support/textSize.ts';
import { expect, importWallet, typePin } from '../support/wallet.ts';

const { alice, bob, dave } = people;
const [AUSDC, POW, DUST, USDC, GEMS] = [302190, 40152679, 40200001, 31566704, 230946361];

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click();
const shown = (page: Page, text: string | RegExp) =>
  page.getByText(text).filter({ visible: true }).first();
const amountField = (page: Page) => page.getByLabel('Amount to pay');

const control = (devnet: Devnet, name: string, body?: object) =>
  fetch(`${devnet.url}/control/${name}`, {
    method: body ? 'POST' : 'DELETE',
    body: JSON.stringify(body),
  });

function held({ world }: Devnet, network: NetworkKey, { address }: Person, id: number): bigint {
  const chain = world.chains[network];
  if (id === 0) return chain.ledger.balance(address);
  return (
    chain.ledger.holdings.of(address).get(id)?.amount ?? tokenBalance(chain, id, address) ?? 0n
  );
}

async function switchSwappingOn(page: Page, who: Person) {
  await importWallet(page, who.mnemonic);
  await page.getByRole('tab', { name: 'Settings' }).click();
  await press(page, 'Experimental Features');
  await page.getByRole('switch', { name: 'DEX Swapping' }).click();
  await page.getByRole('tab', { name: 'Home' }).click();
}

async function openSwap(page: Page) {
  await press(page, 'Open menu');
  await press(page, 'Swap Tokens');
  await expect(page.getByRole('button', { name: 'Token to receive: ZUN' })).toBeVisible();
}

async function choose(page: Page, side: 'pay with' | 'receive', id: number) {
  await press(page, new RegExp(`^Token to ${side}`));
  await page.getByLabel('Search tokens').fill(String(id));
  await press(page, new RegExp(`ID: ${id}(,|$)`));
  await expect(page.getByLabel('Search tokens')).toBeHidden();
}

async function sign(page: Page, warning?: RegExp) {
  await press(page, 'Review Swap');
  await expect(shown(page, 'You get at least')).toBeVisible();
  if (warning) await expect(shown(page, warning)).toBeInViewport({ ratio: 1 });
  await press(page, 'Sign');
  await typePin(page);
}

/** Reads the value from the quote, for a token with six decimals. */
async function minimumReceived(page: Page): Promise<bigint> {
  await expect(page.getByRole('button', { name: 'Review Swap' })).toBeEnabled();
  const row = await page.getByText('Minimum Received', { exact: true }).locator('..').innerText();
  return BigInt(Math.round(Number(row.replace(/[^\d.]/g, '')) * 1e6));
}

for (const { network, name, from, to, text, units, route, left, warning } of [
  {
    network: 'zun',
    name: 'Zun',
    from: DUST,
    to: POW,
    text: '434567.890123456789012345',
    units: 434_567_890_123_456_789_012_345n,
    route: '2 pools via TIDE',
    left: '800,000',
    warning: /^High price impact: you may lose \d/,
  },
  {
    network: 'algorand',
    name: 'Algorand',
    from: GEMS,
    to: USDC,
    text: '400',
    units: 400_000_000n,
    route: '2 pools via REEF, LAGOON',
    left: '500 GEMS',
    warning: undefined,
  },
] as const)
  test(`on ${name} exactly the typed amount leaves, and at least the minimum arrives`, async ({
    page,
    devnet,
  }) => {
    const [had, hadBought] = [from, to].map((id) => held(devnet, network, alice, id));
    await switchSwappingOn(page, alice);
    await openSwap(page);
    const networks = await page.getByRole('radiogroup', { name: 'Network' }).boundingBox();
    const choice = await page.getByRole('radio', { name }).boundingBox();
    expect(choice!.width, 'half of the row').toBeGreaterThan(networks!.width / 2 - 10);
    await page.getByRole('radio', { name }).click();
    await choose(page, 'pay with', from);
    await choose(page, 'receive', to);
    await amountField(page).fill(text);

    await press(page, `Route: ${route}`);
    await expect(shown(page, 'Multi-hop')).toBeVisible();
    await page.keyboard.press('Escape');
    const atOnePercent = await minimumReceived(page);
    await press(page, 'Slippage tolerance 1%');
    await page.getByLabel('Custom').fill('0,3');
    await press(page, 'Save Settings');
    await expect(page.getByRole('button', { name: 'Slippage tolerance 0.3%' })).toBeVisible();
    const minimum = await minimumReceived(page);
    expect(minimum).toBeGreaterThan(atOnePercent);
    await expect(page.getByText('Slippage Tolerance')).toBeHidden();
    expect(await findAccessibilityFaults(page)).toEqual([]);

    await sign(page, warning);
    await expect(shown(page, 'Swap submitted successfully')).toBeVisible();
    expect(held(devnet, network, alice, from)).toBe(had! - units);
    expect(held(devnet, network, alice, to) - hadBought!).toBeGreaterThanOrEqual(minimum);
    await expect(shown(page, left)).toBeVisible(); // the screen of the sold token
    await press(page, 'Go back');
    await expect(
      page.getByRole('button', { name: new RegExp(left.split(' ').join('.*')) }),
    ).toBeVisible();
  });

for (const [network, name, to] of [
  ['zun', 'Zun', AUSDC],
  ['algorand', 'Algorand', USDC],
] as const)
  test(`on ${name} "MAX" of the coin buys an asset that was not held`, async ({ page, devnet }) => {
    await switchSwappingOn(page, dave);
    await openSwap(page);
    await page.getByRole('radio', { name }).click();
    await choose(page, 'receive', to);
    await choose(page, 'pay with', 0);
    await expect(shown(page, /^Bal: \d/)).toBeVisible();
    await press(page, 'MAX');
    await sign(page);
    await expect(shown(page, 'Swap submitted successfully')).toBeVisible();
    expect(held(devnet, network, dave, to)).toBeGreaterThan(0n);
    expect(held(devnet, network, dave, 0)).toBeLessThan(500_000n);
  });

test.describe('with a large text size', () => {
  test.use({ isMobile: true });

  test('a quote is readable on the narrowest phone', async ({ page }) => {
    await allowTextSizes(page);
    await switchSwappingOn(page, alice);
    await openSwap(page);
    await choose(page, 'receive', AUSDC);
    await choose(page, 'pay with', 0);
    await amountField(page).fill('123.456789');
    await minimumReceived(page);
    for (const textSize of [1.3, 2]) {
      await resize(page, [320, 1200, textSize]); // the whole form is visible
      await expect(shown(page, 'Minimum Received')).toBeVisible();
      expect(await findAccessibilityFaults(page)).toEqual([]);
    }
  });
});

test('a dishonest provider or a large price change stops the swap', async ({ page, devnet }) => {
  const holdings = () => [0, DUST].map((id) => held(devnet, 'zun', alice, id));
  const before = holdings();
  await control(devnet, 'swaps', { attack: 'rekey' });
  await switchSwappingOn(page, alice);
  await press(page, /Stardust/);
  await press(page, 'Swap');
  await amountField(page).fill('1000');
  await expect(shown(page, 'it would hand your account over')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Review Swap' })).toBeDisabled();

  await control(devnet, 'swaps', {});
  await press(page, 'Try Again');
  const refusal = shown(page, /^The price may have moved.*Nothing was sent/);
  // Before the review, and after it
  for (const signsFirst of [false, true]) {
    const minimum = await minimumReceived(page);
    if (signsFirst) await press(page, 'Review Swap');
    if (signsFirst) await expect(shown(page, 'You send')).toBeVisible();
    await control(devnet, 'pools', { token: DUST, factor: 0.9 });
    await press(page, signsFirst ? 'Sign' : 'Review Swap');
    if (signsFirst) await typePin(page);
    await expect(refusal).toBeVisible();
    await press(page, 'OK');
    await expect.poll(() => minimumReceived(page)).toBeLessThan(minimum);
  }
  expect(holdings()).toEqual(before);
});

test('while the result of a swap is unknown no other one is possible, even after a restart', async ({
  page,
  devnet,
}) => {
  const had = held(devnet, 'zun', alice, AUSDC);
  await switchSwappingOn(page, alice);
  await openSwap(page);
  await choose(page, 'pay with', AUSDC);
  await amountField(page).fill('5');
  await minimumReceived(page);
  await press(page, 'Review Swap');
  await press(page, 'Sign');
  await control(devnet, 'faults', { path: '/zun/algod/v2/transactions', kind: 'responseLost' });
  for (const path of ['/zun/*/transactions/pending/*', '/zun/indexer/v2/transactions'])
    await control(devnet, 'faults', { path, kind: 'status', status: 503 });
  await typePin(page);
  await expect(shown(page, 'Not Confirmed Yet')).toBeVisible({ timeout: 30_000 });
  await press(page, 'OK');
  await expect(page.getByRole('button', { name: 'Review Swap' })).toBeDisabled();

  await page.reload();
  await typePin(page);
  await openSwap(page);
  await expect(shown(page, /^You made this swap \(5 aUSDC for ZUN\)/)).toBeVisible({
    timeout: 30_000,
  });
  await control(devnet, 'faults');
  await press(page, 'Finish This Swap');
  await expect(shown(page, /^Your swap .* has gone through/)).toBeVisible();
  expect(held(devnet, 'zun', alice, AUSDC)).toBe(had - 5_000_000n);
});

/** Requests a swap on Algorand, whose group contains a transaction of the aggregator and two opt-ins. */
async function offerFirstUsdc(page: Page) {
  await page.getByRole('tab', { name: 'Home' }).click();
  await openSwap(page);
  await page.getByRole('radio', { name: 'Algorand' }).click();
  await choose(page, 'receive', USDC);
  await choose(page, 'pay with', 0);
  await amountField(page).fill('2');
  await expect(shown(page, 'Minimum Received')).toBeVisible();
}

test('an account without its key can’t swap until its Ledger is added to the wallet', async ({
  page,
  devnet,
}) => {
  const device = devnet.world.ledger;
  rekey(devnet.world.chains.algorand, dave.address, ledgerRecord.address);
  await switchSwappingOn(page, dave);
  await offerFirstUsdc(page);
  await expect(shown(page, 'whose key is not in this wallet')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Review Swap' })).toBeDisabled();

  await storeAccounts(page, [ledgerRecord]);
  await offerFirstUsdc(page);
  await press(page, 'Review Swap');
  await press(page, 'Sign');
  await expect
    .poll(() => {
      if (device.hasPrompt) device.decide(true);
      return held(devnet, 'algorand', dave, USDC);
    })
    .toBeGreaterThan(0n);
  await expect(shown(page, 'Swap submitted successfully')).toBeVisible();
});

test('a signer phone signs the swap of an account that is rekeyed to it', async ({
  openPhone,
  devnet,
}) => {
  test.slow(); // two apps that scan codes
  const [wallet, signer] = [await openPhone(), await openPhone()];
  const { page } = wallet;
  rekey(devnet.world.chains.algorand, dave.address, bob.address);
  await Promise.all([switchSwappingOn(page, dave), importWallet(signer.page, bob.mnemonic)]);
  await becomeSigner(signer, devnet.url);
  await pair(wallet, signer);
  await page.getByRole('tab', { name: 'Home' }).click();
  await press(page, /^Account selector/);
  await press(page, new RegExp(dave.address.slice(0, 6)));
  await offerFirstUsdc(page);
  await press(page, 'Review Swap');
  await press(page, 'Sign');

  await signer.showToCamera(await readQrFrames(page, 'Signing request'));
  await signer.page.getByRole('tab', { name: 'Signer' }).click();
  await press(signer.page, 'Scan Signing Request');
  await press(signer.page, 'Sign All 5');
  await typePin(signer.page);
  await wallet.showToCamera(await readQrFrames(signer.page, 'Signed response'));
  await press(page, 'Scan Response');
  await expect(shown(page, 'Swap submitted successfully')).toBeVisible();
  expect(held(devnet, 'algorand', dave, USDC)).toBeGreaterThan(0n);
});
