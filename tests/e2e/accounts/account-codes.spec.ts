import type { Page } from '@playwright/test';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { readCode } from '../support/camera.ts';
import { type Phone, test } from '../support/phones.ts';
import { becomeSigner, readQrFrames } from '../support/signerPhone.ts';
import { navigationState, getSecretForms, storedTexts } from '../support/traces.ts';
import { expect, importWallet, pin, setUpPin, typePin } from '../support/wallet.ts';

const { alice, bob, carol, dave } = people;
const hexOf = (key: Uint8Array) => Buffer.from(key).toString('hex');
const list = (...accounts: object[]) => JSON.stringify({ type: 'zun-accounts', accounts });

/** Presses the last matching button, which belongs to the topmost dialog or screen. */
const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last().click();
const shows = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).filter({ visible: true }).first()).toBeVisible();
const openAccounts = (page: Page) =>
  page.getByRole('button', { name: /^Account selector/ }).click();

async function scanFromHome({ page, showToCamera }: Phone, code: string) {
  await showToCamera([code]);
  await openAccounts(page);
  await press(page, 'Add account');
  await press(page, 'Import via QR Code');
}

async function importSelected(page: Page, question: string, button = 'Import') {
  await press(page, 'Import Selected');
  await shows(page, question);
  await press(page, button);
}

async function offerPayment(page: Page) {
  await press(page, 'Send');
  await page.getByLabel('Recipient Address or Name').fill(carol.address);
  await page.getByLabel(/^Amount/).fill('2.5');
  await press(page, 'Send Transaction');
  await press(page, 'Confirm & Send');
}

function logOf(page: Page): string[] {
  const lines: string[] = [];
  page.on('console', (message) => lines.push(message.text()));
  return lines;
}

async function expectNoTrace(page: Page, log: string[], mnemonic: string) {
  const traces = [await storedTexts(page), await navigationState(page), ...log].join('\n');
  expect(getSecretForms(mnemonic, pin).filter((secret) => traces.includes(secret))).toEqual([]);
}

test('a new user imports an account from a code, goes back and forth, and sends a payment', async ({
  openPhone,
  devnet,
}) => {
  const { page, showToCamera } = await openPhone();
  const log = logOf(page);
  const seed = Buffer.from(dave.secretKey.slice(0, 32)).toString('base64url');
  await showToCamera([`avm://account/import?privatekey=${seed}&name=Pocket%20money`]);
  await page.goto('/');
  await page.getByRole('button', { name: /^Import via QR Code/ }).click();
  await importSelected(page, 'Import 1 selected account?');
  await shows(page, 'Secure your imported accounts');
  await expectNoTrace(page, log, dave.mnemonic);
  await press(page, 'Go back');
  await importSelected(page, 'Import 1 selected account?');
  await setUpPin(page);
  await shows(page, 'Pocket money');

  const before = devnet.world.chains.zun.ledger.balance(carol.address);
  await offerPayment(page);
  await typePin(page);
  await shows(page, 'Transaction Sent!');
  expect(devnet.world.chains.zun.ledger.balance(carol.address) - before).toBe(2_500_000n);
  await expectNoTrace(page, log, dave.mnemonic);
});

test('every type of account code adds accounts or upgrades watch accounts', async ({
  openPhone,
}) => {
  test.slow(); // scans seven codes
  const phone = await openPhone();
  const { page } = phone;
  await importWallet(page, alice.mnemonic);
  const finish = async (report: string | RegExp) => {
    await shows(page, report);
    await press(page, 'OK');
    await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
    expect(await navigationState(page)).not.toContain('account_secret');
    await expect(page.getByText('Import Accounts')).toHaveCount(0);
  };

  await test.step('addresses, one of them known', async () => {
    await scanFromHome(phone, [alice, bob, dave].map(({ address }) => address).join('\n'));
    await shows(page, '1 account cannot be imported');
    await shows(page, '2 of 2 selected');
    await page.getByRole('switch').last().click();
    await importSelected(page, 'Import 1 selected account?');
    await finish('Successfully imported 1 account');
  });

  await test.step('the phrase of a watched account', async () => {
    await scanFromHome(phone, bob.mnemonic);
    await page.getByLabel(/^Account name of/).fill('Upgraded');
    await importSelected(page, 'Upgrade 1 watch account to full account?', 'Upgrade');
    await finish('Successfully imported 1 account');
  });

  await test.step('an address in a URI', async () => {
    await scanFromHome(phone, `algorand://account/import?address=${dave.address}`);
    await importSelected(page, 'Import 1 selected account?');
    await finish('Successfully imported 1 account');
  });

  await test.step('a list with an upgrade, a broken entry and one account twice', async () => {
    const twice = { address: carol.address, name: 'Painter' };
    await scanFromHome(
      phone,
      list({ privateKey: hexOf(dave.secretKey) }, { address: 7 }, twice, twice),
    );
    await importSelected(page, 'Import 2 new accounts and upgrade 1 watch account?');
    await finish(`• ${carol.address}: Account already exists in wallet`);
  });

  await test.step('a key that the wallet has', async () => {
    await scanFromHome(phone, hexOf(bob.secretKey));
    await shows(page, 'Already exists');
    await expect(page.getByRole('button', { name: 'Import Selected' })).toBeDisabled();
    await press(page, 'Go back');
    await shows(page, 'Scanning paused');
    await press(page, 'Close scanner');
  });

  await test.step('codes that are for something else', async () => {
    await scanFromHome(phone, `zun://${bob.address}?amount=1`);
    await finish('Use the main QR scanner for payments.');
    await scanFromHome(phone, 'Good morning');
    await shows(page, 'QR code does not contain valid account data');
    await press(page, 'Cancel');
  });

  await openAccounts(page);
  for (const name of ['Upgraded', 'Painter', 'Watch Account']) await shows(page, name);
});

test('a key is transferred to a signer phone, which then signs the next payment', async ({
  openPhone,
  devnet,
}) => {
  test.slow(); // two apps that scan codes
  const [wallet, signer] = [await openPhone(), await openPhone()];
  const log = logOf(wallet.page);
  await importWallet(wallet.page, dave.mnemonic);
  await signer.page.goto('/');
  await press(signer.page, 'Continue without account');
  await becomeSigner(signer, devnet.url, { isEmpty: true });

  await test.step('the wallet shows the key', async () => {
    const { page } = wallet;
    expect(await storedTexts(page)).toContain('zun_account_secret');
    await page.getByRole('tab', { name: 'Settings' }).click();
    await press(page, 'Air-gapped Signing');
    await press(page, 'Transfer to Airgap Device');
    await press(page, 'I Understand, Continue');
    await typePin(page);
    await signer.showToCamera([
      await readCode(page.getByRole('img', { name: 'Private key code' })),
    ]);
  });

  await test.step('the signer stores and confirms it', async () => {
    const { page } = signer;
    await press(page, 'Import from Wallet');
    await press(page, 'Start Scanning');
    await setUpPin(page);
    await press(page, 'Start Scanning');
    await shows(page, 'Confirm the Import');
    await typePin(page);
    await wallet.showToCamera(await readQrFrames(page, 'Confirmation code'));
    await press(page, 'Done');
    await shows(page, 'Signing Accounts (1)');
    await page.reload();
    await shows(page, 'Enter your PIN to unlock');
    await typePin(page);
  });

  await test.step('the wallet deletes it', async () => {
    const { page } = wallet;
    await press(page, 'Scan Confirmation QR');
    await press(page, 'Remove Key and Complete Transfer');
    await shows(page, 'will now sign transactions via QR codes');
    await press(page, 'OK');
    expect(await storedTexts(page)).not.toContain('zun_account_secret');
    await expectNoTrace(page, log, dave.mnemonic);
  });

  await test.step('the signer signs the next payment', async () => {
    const before = devnet.world.chains.zun.ledger.balance(carol.address);
    await wallet.page.getByRole('tab', { name: 'Home' }).click();
    await offerPayment(wallet.page);
    await signer.showToCamera(await readQrFrames(wallet.page, 'Signing request'));
    await press(signer.page, 'Scan Signing Request');
    await press(signer.page, 'Sign');
    await shows(signer.page, 'Sign 1 transaction');
    await typePin(signer.page);
    await wallet.showToCamera(await readQrFrames(signer.page, 'Signed response'));
    await press(wallet.page, 'Scan Response');
    await shows(wallet.page, 'Transaction Sent!');
    expect(devnet.world.chains.zun.ledger.balance(carol.address) - before).toBe(2_500_000n);
  });
});

test('a signer phone imports an account code', async ({ openPhone, devnet }) => {
  const signer = await openPhone();
  const { page } = signer;
  await importWallet(page, alice.mnemonic);
  await becomeSigner(signer, devnet.url);
  await scanFromHome(signer, hexOf(bob.secretKey));
  await importSelected(page, 'Import 1 selected account?');
  await press(page, 'OK');
  await shows(page, 'Signing Accounts (2)');
  expect(await navigationState(page)).not.toContain('account_secret');
});
