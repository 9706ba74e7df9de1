import type { Page } from '@playwright/test';
import { people } from '../../../devnet/seed/inhabitants.ts';
import {
  requestSignatures,
  connect,
  toRequestEntry,
  payment,
  storedRequests,
  test,
} from '../support/dApps.ts';
import { becomeSigner, pair, readQrFrames } from '../support/signerPhone.ts';
import { expect, importWallet, typePin } from '../support/wallet.ts';

const { alice, bob, carol } = people;

const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).first().click();

/** Reverses the frames, and drops every third one in the first round. */
function disturbed(frames: string[]): string[] {
  const shuffled = frames.toReversed();
  return [...shuffled.filter((_, i) => i % 3 !== 1), ...shuffled];
}

test('a signer phone without a network signs a payment of the wallet', async ({
  openPhone,
  newDApp,
  devnet,
}) => {
  test.slow(); // two apps that scan codes
  const [wallet, signer] = [await openPhone(), await openPhone()];
  await Promise.all([
    importWallet(wallet.page, bob.mnemonic),
    importWallet(signer.page, alice.mnemonic),
  ]);

  await becomeSigner(signer, devnet.url);
  await pair(wallet, signer);
  const dApp = await connect(wallet.page, await newDApp(1));

  await test.step('the wallet shows a payment of that account', async () => {
    const { page } = wallet;
    await page.getByRole('tab', { name: 'Home' }).click();
    await page.getByRole('button', { name: /^Account selector/ }).click();
    await page
      .getByRole('button', { name: new RegExp(alice.address.slice(0, 6)) })
      .first()
      .click();
    await press(page, 'Send');
    await page.getByLabel('Recipient Address or Name').fill(carol.address);
    await page.getByLabel(/^Amount/).fill('2.5');
    await page.getByPlaceholder('Add a note...').fill('For the book. '.repeat(60));
    await press(page, 'Send Transaction');
    await press(page, 'Confirm & Send');
    await expect(page.getByText('Scan with Signer Device')).toBeVisible();
    await signer.showToCamera(disturbed(await readQrFrames(page, 'Signing request')));
  });

  await test.step('the signer reviews and signs it', async () => {
    const { page } = signer;
    await page.getByRole('tab', { name: 'Signer' }).click();
    await press(page, 'Scan Signing Request');
    await expect(page.getByText('2.500000', { exact: true })).toBeVisible();
    await press(page, 'Sign');
    await expect(page.getByText('Sign 1 transaction')).toBeVisible();
    await typePin(page);
    await expect(page.getByText('Transaction Signed')).toBeVisible();
    await wallet.showToCamera(disturbed(await readQrFrames(page, 'Signed response')));
  });

  await test.step("the payment is sent, and a dApp's request waits until then", async () => {
    const { page } = wallet;
    const { zun } = devnet.world.chains;
    const before = zun.ledger.balance(carol.address);
    void requestSignatures(dApp, toRequestEntry(payment(zun, 7, bob.address)));
    await expect.poll(() => storedRequests(page)).toBe(1);
    await press(page, 'Scan Response');
    await expect.poll(() => zun.ledger.balance(carol.address) - before).toBe(2_500_000n);
    await expect(page.getByText('0.000007 ZUN').first()).toBeVisible();
    await press(page, 'Reject');
    await expect(page.getByText('Transaction Sent!')).toBeVisible();
  });
});
