import { bytesToBase64 } from 'algosdk';

import { mintCoins, rekey, transaction } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { payment } from '~/tests/support/devnetTransactions';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { NetworkId } from '@/services/network/networks';
import type { TransactionRequest } from '@/services/transactions/types';

const { running } = walletOnDevnet('alice', 'bob');
const [found, watched, stranger] = ['found', 'watched', 'stranger'].map(
  (name) => person(name).address,
) as [string, string, string];
const [alice, bob] = ['alice', 'bob'].map((name) => person(name).address) as [string, string];

beforeAll(async () => {
  const { addWatchAccount } = await import('@/services/accounts/kinds/watchAccounts');
  const { zun, algorand } = running.devnet.world.chains;
  for (const address of [found, watched]) {
    for (const chain of [zun, algorand]) mintCoins(chain, address, 5_000_000n);
    await addWatchAccount({ address });
  }
  rekey(zun, found, alice); // but on Algorand, its owner has kept control
  rekey(zun, bob, stranger);
});

async function risksOf(transactions: string[]) {
  const { getAllAccounts } = await import('@/services/accounts/accountList');
  const { lookUpRisks, withLookedUpRisks } = await import('./lookedUpRisks');
  const { reviewTransactions } = await import('./reviewTransactions');
  const { items } = reviewTransactions(transactions, alice, { accounts: await getAllAccounts() });
  const complete = withLookedUpRisks(items, await lookUpRisks(items));
  return complete.flatMap(({ risks }) => risks.map(({ title, address }) => [title, address]));
}
const outOfReach = (address: string) => ['Goes to an account that you can’t spend from', address];

test.each([
  ['an own account', bob, 'algorand-mainnet', {}, false],
  ['an own account that another key controls', bob, 'zun-mainnet', {}, true],
  ['the same with an asset', bob, 'zun-mainnet', { assetId: 7 }, true],
  ['the same with a token', bob, 'zun-mainnet', { contractId: 7 }, true],
  ['the same with an NFT', bob, 'zun-mainnet', { contractId: 7, tokenId: 1n, amount: 0n }, true],
  ['the same without an amount', bob, 'zun-mainnet', { amount: 0n }, false],
  ['an account that is rekeyed to this wallet', found, 'zun-mainnet', {}, false],
  ['the same on the other network', found, 'algorand-mainnet', {}, true],
  ['an account that is only watched', watched, 'zun-mainnet', {}, false],
  ['a stranger', stranger, 'zun-mainnet', {}, false],
] as [string, string, NetworkId, Partial<TransactionRequest>, boolean][])(
  'a transfer to %s',
  async (_, to, networkId, more, isRisk) => {
    const { previewRequest } = await import('@/services/transactions/create/previewRequest');
    const transferParams = { from: alice, to, amount: 5n, ...more };
    const cost = more.contractId ? 30_500n : 1000n;
    const transactions = previewRequest({ transferParams }, networkId, cost);
    expect(transactions.length).toBeGreaterThan(0);
    expect(await risksOf(transactions)).toEqual(isRisk ? [outOfReach(to)] : []);
  },
);

test('an account that gets the rest of the balance counts as paid', async () => {
  const { algorand } = running.devnet.world.chains;
  const closing = transaction(algorand, { sender: alice, ...payment(stranger, 1n, found) });
  expect(await risksOf([bytesToBase64(closing.toByte())])).toContainEqual(outOfReach(found));
});
