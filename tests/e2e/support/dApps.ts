/*
 * Gives tests dApps that talk to the wallet over WalletConnect, and the steps to use them. A test
 * starts a dApp through the fixture, connects it to the wallet in the page, and then sends it
 * transactions to sign. Transactions travel as base64 in both directions, so the helpers at the
 * end encode what goes out and decode what comes back.
 */
import type { Page } from '@playwright/test';
import { decodeSignedTransaction, type Transaction } from 'algosdk';
import { transaction } from '../../../devnet/actions.ts';
import type { Chain } from '../../../devnet/chain/Chain.ts';
import { people } from '../../../devnet/seed/inhabitants.ts';
import { type DApp, type DAppOptions, startDApp } from '../../../devnet/walletconnect/dApps.ts';
import { test as base } from './phones.ts';
import { storedTexts } from './traces.ts';

export const test = base.extend<{
  newDApp: (version: 1 | 2, options?: DAppOptions) => Promise<DApp>;
}>({
  newDApp: async ({ devnet }, provide) => {
    const dApps: DApp[] = [];
    // A test can call this several times. Each dApp is noted so that it can be closed later.
    await provide(async (version, options) => {
      const dApp = await startDApp(version, devnet.url, options);
      dApps.push(dApp);
      return dApp;
    });
    // What follows `provide` runs when the test has ended.
    await Promise.all(dApps.map((dApp) => dApp.close()));
  },
});

/**
 * The name must match in full. Playwright rejects the click if several buttons match.
 */
export const press = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).click();

export async function openLink(page: Page, { link }: Pick<DApp, 'link'>) {
  // Changing only the hash doesn't reload the page, so the app keeps its state. The encoding keeps
  // characters such as & and = in the link apart from the hash's own.
  await page.evaluate((link) => (location.hash = `link=${encodeURIComponent(link)}`), link);
}

/**
 * Returns only after the dApp itself has the approval, so a request can follow at once.
 */
export async function connect(page: Page, dApp: DApp) {
  await openLink(page, dApp);
  await press(page, 'Connect');
  await press(page, 'OK');
  await dApp.approval;
  return dApp;
}

/** A payment to Carol. */
export const payment = (chain: Chain, amount: number, sender = people.alice.address) =>
  transaction(chain, {
    type: 'pay',
    sender,
    paymentParams: { receiver: people.carol.address, amount },
  } as never);

/** The number of unanswered requests in the wallet's stored queue. */
export const storedRequests = async (page: Page) =>
  (await storedTexts(page)).match(/"chainId":[^{}]+\},("version":1,)?"timestamp":/g)?.length ?? 0;

export const toRequestEntry = (txn: Transaction) => ({
  txn: Buffer.from(txn.toByte()).toString('base64'),
});

/** Resolves to the signed transactions, or to the message of the error that the dApp gets. */
export const requestSignatures = (dApp: DApp, ...entries: object[]) =>
  dApp.request('algo_signTxn', [entries]).catch((error) => error.message) as Promise<string[]>;

/**
 * Takes one element of the array from `requestSignatures`, not the error message that it may
 * resolve to instead.
 */
export const decodeSigned = (signed: string) =>
  decodeSignedTransaction(Buffer.from(signed, 'base64'));
