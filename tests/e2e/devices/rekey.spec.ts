import type { Page } from '@playwright/test';
import type { Devnet } from '../../../devnet/devnet.ts';
import { person } from '../../../devnet/people.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { ledgerRecord } from '../support/ledgerRecord.ts';
import { test } from '../support/phones.ts';
import { becomeSigner, pair, readQrFrames } from '../support/signerPhone.ts';
import { storeAccounts } from '../support/storeAccounts.ts';
import { findAccessibilityFaults } from '../support/accessibilityFaults.ts';
import { expect, importWallet, typePin } from '../support/wallet.ts';

const { bob, carol } = people;
const keeper = person('keeper');
const networks = {
  zun: { name: 'Zun Network', coin: /^ZUN on Zun/, other: 'algorand' },
  algorand: { name: 'Algorand', coin: /^ALGO on Algorand/, other: 'zun' },
} as const;
type Network = keyof typeof networks;
/** Confirms the open signing dialog. */
type Sign = () => Promise<void>;

const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).first().click();
const choose = (page: Page, name: string | RegExp) =>
  page.getByRole('radio', { name, exact: true }).click();
const answer = (page: Page, name: string) =>
  page.getByRole('alertdialog').getByRole('button', { name, exact: true }).click();

/** Rekeys Bob's account on one network, and checks that payments on both networks still work. */
function bobOn(network: Network, page: Page, { world: { chains } }: Devnet) {
  const { name, other } = networks[network];
  const withPin: Sign = () => typePin(page);
  let coins = 0; // the wallet refuses several equal payments in a row

  async function pay(on: Network, sign: Sign) {
    const before = chains[on].ledger.balance(carol.address);
    await page.getByRole('tab', { name: 'Home' }).click();
    await press(page, 'Send');
    await choose(page, networks[on].coin);
    await page.getByLabel('Recipient Address or Name').fill(carol.address);
    await page.getByLabel(/^Amount/).fill(String(++coins));
    await press(page, 'Send Transaction');
    await press(page, 'Confirm & Send');
    await sign();
    await expect(page.getByText('Transaction Sent!')).toBeVisible();
    expect(chains[on].ledger.balance(carol.address) - before).toBe(BigInt(coins) * 1_000_000n);
    await press(page, 'Back to Home');
  }

  async function open(method: string) {
    await page.getByRole('tab', { name: 'Settings' }).click();
    await press(page, 'Rekey Account');
    await choose(page, name);
    await choose(page, method);
  }

  async function finish(title: string, address: string, sign: Sign) {
    await expect(page.getByRole('alertdialog')).toContainText(title);
    await answer(page, 'OK');
    expect(chains[network].ledger.authAddress(bob.address)).toBe(address);
    expect(chains[other].ledger.authAddress(bob.address)).toBe(bob.address);
    await pay(network, sign);
    await pay(other, withPin);
  }

  return {
    open,
    withPin,
    async rekey(button: string, title: string, address: string, sign: Sign) {
      await press(page, button);
      await answer(page, 'Continue');
      await withPin();
      await finish(title, address, sign);
    },
    async reverseRekey(sign: Sign) {
      await open('Remove Rekey (Return to Self)');
      await press(page, 'Remove Rekey');
      await answer(page, 'Remove Rekey');
      await sign();
      await finish('Rekey Removed', bob.address, withPin);
    },
  };
}

async function switchToBob(page: Page) {
  await page.getByRole('tab', { name: 'Home' }).click();
  await press(page, /^Account selector/);
  await press(page, new RegExp(bob.address.slice(0, 6)));
}

for (const network of ['zun', 'algorand'] as const) {
  test.describe(`on ${networks[network].name}`, () => {
    test.slow(); // two rekeys and four payments
    test.use({ colorScheme: network === 'zun' ? 'light' : 'dark' });

    test('an account is rekeyed to another one of the wallet, and back', async ({
      page,
      devnet,
    }) => {
      const account = bobOn(network, page, devnet);
      await importWallet(page, bob.mnemonic);
      await press(page, /^Account selector/);
      await press(page, 'Add account');
      await press(page, /^Import Account/);
      await page.getByLabel('Word 1', { exact: true }).fill(keeper.mnemonic);
      await press(page, 'Import Account');
      await answer(page, 'OK');
      await switchToBob(page);

      await account.open('Rekey to Wallet Account');
      await choose(page, new RegExp(keeper.address.slice(0, 6)));
      await expect(page.getByText('Ready to proceed with rekey')).toBeVisible();
      expect(await findAccessibilityFaults(page)).toEqual([]);
      await account.rekey('Rekey Account', 'Rekey Successful', keeper.address, account.withPin);
      await account.reverseRekey(account.withPin);
    });

    test('an account is rekeyed to a Ledger, and back', async ({ page, devnet }) => {
      const account = bobOn(network, page, devnet);
      const device = devnet.world.ledger;
      const onLedger: Sign = async () => {
        await expect.poll(() => device.hasPrompt).toBe(true);
        device.decide(true);
      };
      await importWallet(page, bob.mnemonic);
      await storeAccounts(page, [ledgerRecord]);

      await account.open('Rekey to Ledger Device');
      await expect(page.getByText('Device unavailable')).toBeVisible();
      await expect(page.getByText(/^Ledger device for the target account is not/)).toBeVisible();
      await expect(page.getByRole('button', { name: 'Rekey to Ledger' })).toBeDisabled();
      await press(page, 'Connect Ledger');
      await press(page, /^Devnet Ledger/);
      await press(page, 'Connect');
      await expect(page.getByText('Device connected', { exact: true })).toBeVisible();
      const { address } = ledgerRecord;
      await account.rekey('Rekey to Ledger', 'Ledger Rekey Successful', address, onLedger);
      await account.reverseRekey(onLedger);
    });

    test('an account is rekeyed to a signer phone that has proved its key, and back', async ({
      openPhone,
      devnet,
    }) => {
      const [wallet, signer] = [await openPhone(), await openPhone()];
      const { page } = wallet;
      const account = bobOn(network, page, devnet);
      const exchange = async (code: string, scan: string) => {
        await signer.showToCamera(await readQrFrames(page, code));
        await signer.page.getByRole('tab', { name: 'Signer' }).click();
        await press(signer.page, 'Scan Signing Request');
        await press(signer.page, 'Sign');
        await typePin(signer.page);
        await wallet.showToCamera(await readQrFrames(signer.page, 'Signed response'));
        await press(signer.page, 'Done');
        await press(page, scan);
      };
      const onSigner: Sign = () => exchange('Signing request', 'Scan Response');
      await Promise.all([
        importWallet(page, bob.mnemonic),
        importWallet(signer.page, keeper.mnemonic),
      ]);
      await becomeSigner(signer, devnet.url);
      await pair(wallet, signer);
      await switchToBob(page);

      await account.open('Rekey to Airgap Signer');
      await press(page, 'Verify Airgap Signer');
      await press(page, 'Scan Signed Response'); // the camera still shows the pairing code
      await expect(page.getByText('Scanned data is not a valid signing response')).toBeVisible();
      await press(page, 'Try Again');
      await exchange('Verification request', 'Scan Signed Response');
      await press(page, 'Continue');
      const title = 'Airgap Rekey Successful';
      await account.rekey('Rekey to Airgap Signer', title, keeper.address, onSigner);
      await account.reverseRekey(onSigner);
    });
  });
}
