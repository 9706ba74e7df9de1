import type { Page } from '@playwright/test';
import { decodeUnsignedTransaction } from 'algosdk';
import { rekey } from '../../../devnet/actions.ts';
import { ledgerAccount } from '../../../devnet/ledger/algorandApp.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import type { World } from '../../../devnet/world.ts';
import { readCode } from '../support/camera.ts';
import { type Phone, test } from '../support/phones.ts';
import { becomeSigner } from '../support/signerPhone.ts';
import { changeEntry, storeAccounts } from '../support/storeAccounts.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { expect, importWallet, pin, typePin } from '../support/wallet.ts';

const { alice, bob, carol, dave, savings } = people;
const PASSWORD = 'Correct horse 7';
const NEW_PIN = '908070';
const COINS = [/^ZUN on Zun/, /^ALGO on Algorand/];

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).last().click();
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

const time = '2026-01-01T00:00:00.000Z';
const withoutKey = [
  { label: 'Watched', address: carol.address, type: 'watch', source: 'manual_import' },
  {
    label: 'Cold',
    address: dave.address,
    type: 'remote_signer',
    signerDeviceId: 'old-phone',
    pairedAt: time,
  },
  {
    label: 'Device',
    address: ledgerAccount(0).address,
    type: 'ledger',
    deviceId: '11415:20735',
    derivationIndex: 0,
    derivationPath: "m/44'/283'/0'/0/0",
  },
].map((account, i) => ({ id: `account_1_${i}`, color: '#4ECDC4', createdAt: time, ...account }));

async function choose(page: Page, address: string) {
  await page
    .getByRole('button', { name: /^Account selector/ })
    .first()
    .click();
  await page
    .getByRole('button', { name: new RegExp(`, ${address.slice(0, 6)}`) })
    .last()
    .click();
}

/** Creates a wallet with Bob, Alice (rekeyed to Bob on one network), and one account of every type without a key. */
async function fillWallet(page: Page, world: World) {
  rekey(world.chains.zun, alice.address, bob.address);
  await importWallet(page, bob.mnemonic);
  await press(page, /^Account selector/);
  await press(page, 'Add account');
  await press(page, 'Import Account');
  await page.getByLabel('Word 1', { exact: true }).fill(alice.mnemonic);
  await press(page, 'Import Account');
  await press(page, 'OK');
  const friends = [{ id: 'friend_1_a', ilumoName: 'carol.zun', address: carol.address }];
  await changeEntry(page, 'app', '@friends/list', () => friends);
  await storeAccounts(page, withoutKey);
  await choose(page, alice.address);
  await press(page, /^Account selector/);
  await expect(page.getByRole('button', { name: /, Rekeyed/ })).toBeVisible();
  await page.keyboard.press('Escape');
  await openTab(page, 'Settings');
  await press(page, /^Theme/);
  await page.getByRole('radio', { name: /^Dark/ }).click();
  await page.keyboard.press('Escape');
}

/** Delays the key derivation to check the progress screen. */
async function withProgress(page: Page, message: string, start: () => Promise<void>) {
  const gate = await page.evaluateHandle(() => {
    const { subtle } = crypto;
    const derive = subtle.deriveBits.bind(subtle);
    let open!: () => void;
    const opened = new Promise<void>((resolve) => (open = resolve));
    subtle.deriveBits = async (algorithm, ...rest) => {
      if ((algorithm as Pbkdf2Params).iterations === 100_000) await opened;
      return derive(algorithm, ...rest);
    };
    return { open };
  });
  await start();
  await expect(page.getByText(message)).toBeVisible();
  await page.keyboard.press('Escape');
  await expect.poll(() => findAccessibilityFaults(page)).toEqual([]);
  await expect(page.getByText('Please do not close the app')).toBeVisible();
  await gate.evaluate(({ open }) => open());
}

/** From the settings to the downloaded file. */
async function backUp(page: Page, file: string) {
  await press(page, 'Backup Wallet');
  await expect(page.getByText("What's Included")).toBeVisible();
  await press(page, 'Create Backup');
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await page.getByLabel('Confirm password').fill('Correct');
  await expect(page.getByText('Passwords do not match')).toBeVisible();
  await page.getByLabel('Confirm password').fill(PASSWORD);
  await press(page, 'Create Backup');
  await withProgress(page, 'Encrypting backup...', () => typePin(page));
  await expect(page.getByText('Backup Created')).toBeVisible();
  await expect.poll(() => findAccessibilityFaults(page)).toEqual([]);

  await press(page, 'Done');
  await press(page, 'Go Back');
  await openTab(page, 'Home');
  await openTab(page, 'Settings');
  // Switching tabs doesn't discard the file
  await expect(page.getByText('Backup Created')).toBeVisible();
  await expect(page.getByText('Backup Not Saved')).toBeHidden();
  await page.evaluate(() => {
    navigator.canShare = () => true;
    navigator.share = () => Promise.reject(new DOMException('Dismissed', 'AbortError'));
  });
  await press(page, 'Share to Cloud or Other Apps');
  const downloading = page.waitForEvent('download');
  await press(page, 'Save to Device'); // the share sheet was dismissed, so nothing was saved
  await (await downloading).saveAs(file);
  await press(page, 'OK');
  await expect(page.getByText('Backup Saved!')).toBeVisible();
  await press(page, 'Done');
}

/** From the restore screen to the security set-up. */
async function restore(page: Page, file: string) {
  const choosing = page.waitForEvent('filechooser');
  await press(page, 'Select Backup File');
  await (await choosing).setFiles(file);
  await page.getByLabel('Password', { exact: true }).fill('Wrong horse 7');
  await press(page, 'Decrypt');
  await expect(page.getByText('Incorrect password or corrupted file')).toBeVisible();
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await press(page, 'Decrypt');
  await expect(page.getByText('Accounts to Restore')).toBeVisible();
  await withProgress(page, 'Decrypting backup...', () => press(page, 'Restore'));
  await expect(page.getByText(/1 Standard.*1 Watch.*1 Rekeyed.*1 Ledger.*1 Friend/s)).toBeVisible();
  await press(page, 'OK');
  await expect(page.getByText('Security Setup')).toBeVisible();
}

async function enterNewPin(page: Page) {
  await page.getByLabel('Create 6-digit PIN').fill(NEW_PIN);
  await page.getByLabel('Confirm PIN').fill(NEW_PIN);
  await press(page, 'Complete Setup');
}

/** Signs the shown request like a signer phone with Dave's key. */
async function answerRequest({ page, showToCamera }: Phone) {
  const request = JSON.parse(await readCode(page.getByRole('img', { name: 'Signing request' })));
  const transaction = decodeUnsignedTransaction(Buffer.from(request.txns[0].b, 'base64'));
  const sigs = [{ i: 0, b: Buffer.from(transaction.signTxn(dave.secretKey)).toString('base64') }];
  await showToCamera([
    JSON.stringify({ v: 1, t: 'res', id: request.id, ts: Date.now(), ok: true, sigs }),
  ]);
  await press(page, 'Scan Response');
}

async function everybodyPays(phone: Phone, world: World) {
  const { page } = phone;
  const balances = () =>
    [world.chains.zun, world.chains.algorand].map(({ ledger }) => ledger.balance(savings.address));
  const confirmOnLedger = async () => {
    await expect.poll(() => world.ledger.hasPrompt).toBe(true);
    world.ledger.decide(true);
  };
  const payers: [string, () => Promise<void>][] = [
    [bob.address, () => typePin(page, NEW_PIN)],
    [alice.address, () => typePin(page, NEW_PIN)],
    [ledgerAccount(0).address, confirmOnLedger],
    [dave.address, () => answerRequest(phone)],
  ];
  const before = balances();
  for (const [address, authorise] of payers) {
    await choose(page, address);
    for (const coin of COINS) {
      await page.getByRole('button', { name: 'Send', exact: true }).first().click();
      await page.getByRole('radio', { name: coin }).click();
      await page.getByLabel('Recipient Address or Name').fill(savings.address);
      await page.getByLabel(/^Amount/).fill('0.25');
      await press(page, 'Send Transaction');
      await press(page, 'Confirm & Send');
      await authorise();
      await expect(page.getByText('Transaction Sent!')).toBeVisible();
      await press(page, 'Back to Home');
    }
  }
  expect(balances()).toEqual(before.map((amount) => amount + 1_000_000n));
}

for (const place of ['in an empty browser', 'over another wallet']) {
  test(`a backup is restored ${place}, and every account pays again`, async ({
    page: old,
    openPhone,
    devnet,
  }, info) => {
    test.setTimeout(300_000); // two apps, and eight payments
    const file = info.outputPath('wallet.zunbackup');
    await fillWallet(old, devnet.world);
    await backUp(old, file);

    const phone = await openPhone();
    const { page } = phone;
    if (place === 'in an empty browser') {
      await page.goto('/');
      await press(page, 'or restore from backup');
      await restore(page, file);
      await page.reload(); // a wallet without a PIN always opens the security set-up
      await enterNewPin(page);
    } else {
      await importWallet(page, savings.mnemonic);
      await openTab(page, 'Settings');
      await press(page, 'Restore from Backup');
      await restore(page, file);
      await enterNewPin(page);
      await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible(); // without asking for the new PIN
      await page.reload();
      await typePin(page, pin);
      await expect(page.getByText('4 attempts remaining')).toBeVisible();
      await press(page, 'OK');
      await typePin(page, NEW_PIN);
    }

    await openTab(page, 'Settings');
    await expect(page.getByRole('button', { name: /^Theme.*Dark/ })).toBeVisible();
    await openTab(page, 'Home');
    await everybodyPays(phone, devnet.world);
  });
}

test('the backup of a signer turns a new phone into a signer, which opens with its new PIN', async ({
  openPhone,
  devnet,
}, info) => {
  const file = info.outputPath('signer.zunbackup');
  const old = await openPhone();
  await importWallet(old.page, alice.mnemonic);
  await becomeSigner(old, devnet.url);
  await openTab(old.page, 'Settings');
  await press(old.page, 'Backup Wallet');
  await press(old.page, 'Create Backup');
  await old.page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await old.page.getByLabel('Confirm password').fill(PASSWORD);
  await press(old.page, 'Create Backup');
  await typePin(old.page);
  const downloading = old.page.waitForEvent('download');
  await press(old.page, 'Save to Device');
  await (await downloading).saveAs(file);

  const { page } = await openPhone();
  await page.goto('/');
  await press(page, 'or restore from backup');
  const choosing = page.waitForEvent('filechooser');
  await press(page, 'Select Backup File');
  await (await choosing).setFiles(file);
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await press(page, 'Decrypt');
  await press(page, 'Restore');
  await press(page, 'Use as Signer');
  await press(page, 'OK');
  await enterNewPin(page);
  await expect(page.getByText('Signing Accounts (1)')).toBeVisible();

  await page.reload();
  await typePin(page, NEW_PIN);
  await expect(page.getByText('Signing Accounts (1)')).toBeVisible();
});
