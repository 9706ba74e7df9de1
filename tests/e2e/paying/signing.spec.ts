import type { Page } from '@playwright/test';
import { assignGroupID, decodeSignedTransaction, type Transaction } from 'algosdk';
import { transaction } from '../../../devnet/actions.ts';
import type { Fault } from '../../../devnet/http/faults.ts';
import { algorandAssets, people } from '../../../devnet/seed/inhabitants.ts';
import { expect, importWallet, test, typePin } from '../support/wallet.ts';

const { alice, bob, carol } = people;
const usdc = algorandAssets[0]!.id!;

/** The part of React's internal tree that is needed to find the navigation object. */
interface Fiber {
  return: Fiber;
  memoizedProps?: { navigation?: { navigate(name: string, params: object): void } };
}

/**
 * Opens the signing screen like another screen does. The app has no API for this, so the navigation object is taken from
 * React's internal tree.
 */
async function askForSignature(page: Page, transactions: Transaction[]): Promise<void> {
  const request = {
    transactions: transactions.map((txn) => Buffer.from(txn.toByte()).toString('base64')),
    account: { id: 'alice', address: alice.address, type: 'standard', color: '#8B5CF6' },
    title: 'Confirm Swap',
  };
  await page.getByRole('tab', { name: 'Home' }).evaluate((element, request) => {
    const note = Object.keys(element).find((key) => key.startsWith('__reactFiber$'))!;
    let fiber = (element as unknown as Record<string, Fiber>)[note]!;
    while (!fiber.memoizedProps?.navigation) fiber = fiber.return;
    const answer = (signed: string[]) => void Object.assign(globalThis, { signed });
    fiber.memoizedProps.navigation.navigate('UniversalTransactionSigning', {
      ...request,
      onSuccess: async (result: { signedTransactions: string[] }) =>
        answer(result.signedTransactions),
      onReject: async () => answer([]),
    });
  }, request);
}

/**
 * The signed transactions, or none after a rejection. Undefined until the screen has answered: poll it, as Chromium
 * sometimes gives up a page's promise that takes long.
 */
const readSigned = (page: Page) =>
  page.evaluate(() => (globalThis as { signed?: string[] }).signed);

test('a batch is reviewed and signed for its own network', async ({ page, devnet }) => {
  const { algorand } = devnet.world.chains;
  const holdings = () => [
    algorand.ledger.balance(bob.address),
    algorand.ledger.holdings.of(bob.address).get(usdc)!.amount,
  ];
  const before = holdings();
  const from = { sender: alice.address };
  const batch = [
    { ...from, type: 'pay', paymentParams: { receiver: bob.address, amount: 1_250_000 } },
    {
      ...from,
      type: 'axfer',
      assetTransferParams: { receiver: bob.address, amount: 2_500_000, assetIndex: usdc },
    },
  ].map((fields) => transaction(algorand, fields as never));
  assignGroupID(batch);

  await importWallet(page, alice.mnemonic); // the other network is selected
  await askForSignature(page, batch);
  await expect(page.getByText('Currency: ALGO')).toBeVisible();
  for (const text of ['1.25 ALGO', '1.250000 ALGO'])
    // the total, and the transaction's own amount
    await expect(page.getByText(text, { exact: true })).toHaveCount(1);
  await expect(page.getByText('2.50 USDC')).toHaveCount(2);
  await page.getByRole('button', { name: 'Sign' }).click();
  await typePin(page);

  await expect.poll(() => readSigned(page)).toHaveLength(batch.length);
  const signed = (await readSigned(page))!;
  algorand.submit(signed.map((txn) => decodeSignedTransaction(Buffer.from(txn, 'base64'))));
  expect(holdings()).toEqual([before[0]! + 1_250_000n, before[1]! + 2_500_000n]);
});

test('a payment of 0 that rekeys the account shows a warning', async ({ page, devnet }) => {
  const trap = transaction(devnet.world.chains.zun, {
    sender: alice.address,
    rekeyTo: carol.address,
    type: 'pay',
    paymentParams: { receiver: alice.address, amount: 0 },
  } as never);
  await importWallet(page, alice.mnemonic);
  await askForSignature(page, [trap]);
  await expect(page.getByRole('alert')).toHaveText('Hands the whole account over');
  await expect(page.getByText(carol.address).first()).toBeVisible();
  await page.getByRole('button', { name: 'Reject' }).click();
  await expect.poll(() => readSigned(page)).toEqual([]);
});

test('"Try Again" finishes a payment whose response was lost, and an equal one is made only on request', async ({
  page,
  devnet,
}) => {
  const { ledger } = devnet.world.chains.zun;
  const before = ledger.balance(bob.address);
  const send = async () => {
    await page.getByRole('button', { name: 'Send', exact: true }).first().click();
    await page.getByLabel('Recipient Address or Name').fill('bob.zun');
    await page.getByLabel(/^Amount/).fill('12.5');
    await page.getByRole('button', { name: 'Send Transaction' }).click();
    await page.getByRole('button', { name: 'Confirm & Send' }).click();
  };
  const faults = `${devnet.url}/control/faults`;
  const injectFault = (fault: Fault) =>
    fetch(faults, { method: 'POST', body: JSON.stringify(fault) });

  await importWallet(page, alice.mnemonic);
  await send();
  await expect(page.getByText('Authenticate to send 12.50 ZUN to bob.zun')).toBeVisible();
  // The node that accepted the payment is gone, and its replacement doesn't know the transaction
  await injectFault({ path: '*/algod/v2/transactions', kind: 'responseLost', times: 1 });
  await injectFault({ path: '*/algod/v2/transactions', kind: 'status', status: 403 });
  await injectFault({ path: '*/pending/*', kind: 'status', status: 404 });
  await injectFault({ path: '*/indexer/v2/transactions', kind: 'status', status: 404 });
  await typePin(page);
  await expect(page.getByText('Not Confirmed Yet')).toBeVisible({ timeout: 60_000 });

  await fetch(faults, { method: 'DELETE' });
  await page.getByRole('button', { name: 'Try Again' }).click();
  const finished = /^Your transaction from \d+:\d+.* has gone through\.$/;
  await expect(page.getByText(finished)).toBeVisible();
  await page.getByRole('button', { name: 'Back to Home' }).click();
  await send();
  const question = page.getByText(
    /^You sent 12.50 ZUN to bob.zun at \d+:\d+.*\. It has gone through\.$/,
  );
  await expect(question).toBeVisible();
  await page.getByRole('button', { name: 'Cancel' }).last().click();
  expect(ledger.balance(bob.address) - before).toBe(12_500_000n);

  await page.getByRole('button', { name: 'Confirm & Send' }).click();
  await page.getByRole('button', { name: 'Send Again' }).click();
  await typePin(page);
  await expect(page.getByText('Transaction Sent!')).toBeVisible();
  expect(ledger.balance(bob.address) - before).toBe(25_000_000n);
});
