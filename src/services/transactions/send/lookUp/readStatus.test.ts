import type { NetworkService } from '@/services/network/NetworkService';
import { readStatus } from './readStatus';

const respond = (value: unknown) => ({ do: async () => value });
const notFound = Object.assign(new Error('Not found'), { response: { status: 404 } });

/** The node is at `lastRound` and doesn't know the transaction; the indexer is at `currentRound`. */
const networkAt = (lastRound: bigint, currentRound: bigint, isIndexed = false, pending?: object) =>
  ({
    getPendingTransaction: () => (pending ? Promise.resolve(pending) : Promise.reject(notFound)),
    getAlgodClient: () => ({ status: () => respond({ lastRound }) }),
    getIndexerClient: () => ({
      searchForTransactions: () => ({
        txid: () => respond({ currentRound, transactions: isIndexed ? [{}] : [] }),
      }),
    }),
  }) as unknown as NetworkService;

test.each([
  ['can still be confirmed', networkAt(1000n, 1000n), 'unknown'],
  ['is on its way', networkAt(900n, 900n, false, { poolError: '' }), 'pending'],
  ['was dropped', networkAt(900n, 900n, false, { poolError: 'overspend' }), 'unknown'],
  ['has expired', networkAt(1001n, 1001n), 'expired'],
  ['was confirmed long ago', networkAt(5000n, 5000n, true), 'confirmed'],
  ['another node has accepted', networkAt(900n, 900n, true), 'confirmed'],
])('a transaction that %s', async (_, network, status) => {
  await expect(readStatus('ID', 1000n, network)).resolves.toBe(status);
});

test('the status is unknown if the indexer has not reached the last valid round', async () => {
  await expect(readStatus('ID', 1000n, networkAt(5000n, 999n))).rejects.toThrow('behind');
});
