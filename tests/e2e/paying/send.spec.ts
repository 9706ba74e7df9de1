import { type Page } from '@playwright/test';
import { readFile } from 'node:fs/promises';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { tokenBalance } from '../../../devnet/tokens.ts';
import type { World } from '../../../devnet/world.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { addAccount, expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, bob, carol, dave } = people;

const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).first().click();
const recipient = (page: Page) => page.getByLabel('Recipient Address or Name');
const amount = (page: Page) => page.getByLabel(/^Amount/);

/** Sends the payment in the form, and returns to the home screen. */
async function confirm(page: Page, summary: string) {
  await press(page, 'Send Transaction');
  await expect(page.getByText('Confirm Transaction')).toBeVisible();
  await expect(page.getByText(summary, { exact: true }).filter({ visible: true })).toBeVisible();
  await press(page, 'Confirm & Send');
  await typePin(page);
  await expect(page.getByText('Transaction Sent!')).toBeVisible();
  await press(page, 'Back to Home');
}

const TOKEN = 395614;

const balances = ({ chains: { zun, algorand } }: World) => ({
  token: tokenBalance(zun, TOKEN, dave.address) ?? 0n,
  zun: zun.ledger.balance(dave.address),
  algo: algorand.ledger.balance(carol.address),
  aAlgo: zun.ledger.holdings.of(bob.address).get(302189)!.amount,
});

test('coins and tokens are sent to an address, a name and an own account', async ({
  page,
  devnet,
}) => {
  const before = balances(devnet.world);
  await importWallet(page, alice.mnemonic);
  await addAccount(page, bob.mnemonic);

  await press(page, 'Send');
  await recipient(page).fill(dave.address);
  await amount(page).fill('12.000249');
  await confirm(page, '12.000249 ZUN');

  await press(page, 'Send');
  await page.getByRole('radio', { name: /^ALGO on Algorand/ }).click();
  await recipient(page).fill('caro');
  await press(page, 'carol.zun, 36E677...4J5E');
  await amount(page).fill('0.5');
  await confirm(page, '0.50 ALGO');

  await press(page, 'Send');
  await page.getByRole('radio', { name: /Aramid ALGO/ }).click();
  await press(page, 'Choose an account or a friend');
  await page.getByRole('button', { name: /^Imported Account/ }).click();
  await amount(page).fill('3');
  await confirm(page, '3 aALGO');

  await page.getByRole('button', { name: /^aUSDC, / }).click();
  await page.getByRole('button', { name: `ID: ${TOKEN}` }).click();
  await press(page, 'Send');
  await recipient(page).fill(dave.address);
  await amount(page).fill('41.999999');
  await confirm(page, '41.999999 aUSDC');

  const { token, zun, algo, aAlgo } = balances(devnet.world);
  expect(token - before.token).toBe(41_999_999n);
  expect(zun - before.zun).toBe(12_000_249n);
  expect(algo - before.algo).toBe(500_000n);
  expect(aAlgo - before.aAlgo).toBe(3_000_000n);
});

test('the form keeps its content when going back, but clears the amount for another coin', async ({
  page,
}) => {
  await importWallet(page, alice.mnemonic);
  await press(page, 'Send');
  await recipient(page).fill('bob.zun');
  await amount(page).fill('5');
  await page.getByPlaceholder('Add a note...').fill('Lunch');
  await press(page, 'Send Transaction');
  await expect(page.getByText('Confirm Transaction')).toBeVisible();
  await press(page, 'Go back');

  await expect(page.getByText('Resolved: bob.zun → KC7YIE...4M3E')).toBeVisible();
  await expect(amount(page)).toHaveValue('5');
  await expect(page.getByPlaceholder('Add a note...')).toHaveValue('Lunch');
  await page.getByRole('radio', { name: /^ALGO on Algorand/ }).click();
  await expect(amount(page)).toHaveValue('');
});

test('a profile that arrives late moves nothing on the confirmation', async ({ page }) => {
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => (release = resolve));
  await page.route('**/ilumo/**', async (route) => {
    await isReleased;
    await route.continue();
  });
  await importWallet(page, alice.mnemonic);
  await press(page, 'Send');
  await recipient(page).fill(bob.address);
  await amount(page).fill('5');
  await press(page, 'Send Transaction');
  const total = page.getByText('Total', { exact: true }).filter({ visible: true });
  await expect(page.getByText('Confirm Transaction')).toBeVisible();
  const before = await total.boundingBox();
  release();
  await expect(page.getByText('“Builds boats”')).toBeVisible();
  await expect(page.getByText('bob.zun', { exact: true })).toHaveCount(2);
  expect(await total.boundingBox()).toEqual(before);
});

test.describe('where a comma separates decimals', () => {
  test.use({ locale: 'de-DE' });

  test('an amount uses the comma, and an ambiguous number is refused', async ({ page }) => {
    await importWallet(page, alice.mnemonic);
    await press(page, 'Send');
    await recipient(page).fill(dave.address);
    await amount(page).fill('1.000');
    await expect(page.getByText(/^This can mean 1000 or /)).toBeVisible();
    await amount(page).fill('1,5');
    await expect(page.getByText('Total: 1,501000 ZUN')).toBeVisible();
    await press(page, 'Send Transaction');
    await expect(page.getByText('Confirm Transaction')).toBeVisible();
  });
});

test('the higher fee of a busy network is shown before it is paid', async ({ page, devnet }) => {
  const { zun } = devnet.world.chains;
  await importWallet(page, alice.mnemonic);
  zun.feePerByte = 10n;
  await press(page, 'Send');
  await recipient(page).fill(dave.address);
  await amount(page).fill('7');
  await press(page, 'Send Transaction');
  await expect(page.getByText('Confirm Transaction')).toBeVisible();
  zun.feePerByte = 40n;
  await press(page, 'Confirm & Send');
  await expect(page.getByText('Higher Network Fee')).toBeVisible();
  await press(page, 'OK');
  expect(await findAccessibilityFaults(page)).toEqual([]);

  await press(page, 'Confirm & Send');
  await typePin(page);
  await expect(page.getByText('Transaction Sent!')).toBeVisible();
  const { txn } = zun.history.of(alice.address).at(-1)!;
  expect(txn.payment!.amount).toBe(7_000_000n);
  await expect(page.getByText(`${(Number(txn.fee) / 1e6).toFixed(6)} ZUN`)).toBeVisible();
});

test('the QR code contains only the address', async ({ page }) => {
  await importWallet(page, alice.mnemonic);
  await press(page, 'Receive');
  await expect(page.getByText(alice.address)).toBeVisible();
  const wasm = await readFile(require.resolve('zxing-wasm/reader/zxing_reader.wasm'));
  prepareZXingModule({ overrides: { wasmBinary: wasm.buffer as ArrayBuffer } });
  const picture = await page.getByRole('img', { name: 'QR code of your address' }).screenshot();
  expect((await readBarcodes(picture)).map(({ text }) => text)).toEqual([alice.address]);
});
