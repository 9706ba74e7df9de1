import type { Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { readConfirmationStatus } from './confirmationStatus';

const answer = (value: unknown) => ({ do: async () => value });
const unknown = {
  do: () => Promise.reject(Object.assign(new Error('Not found'), { response: { status: 404 } })),
};
const transaction = { txID: () => 'ID', lastValid: 1000n } as unknown as Transaction;

/** A network whose node no longer remembers the transaction, and the one of whose indexers that answers has come that far. */
const networkAt = (lastRound: bigint, currentRound: bigint, isIndexed = false) =>
  ({
    getAlgodClient: () => ({
      pendingTransactionInformation: () => unknown,
      status: () => answer({ lastRound }),
    }),
    getIndexerClient: () => ({
      searchForTransactions: () => ({
        txid: () => answer({ currentRound, transactions: isIndexed ? [{}] : [] }),
      }),
    }),
  }) as unknown as NetworkService;

test.each([
  ['can still be confirmed', networkAt(1000n, 1000n), 'open'],
  ['has become too old', networkAt(1001n, 1001n), 'expired'],
  ['was confirmed long ago', networkAt(5000n, 5000n, true), 'confirmed'],
  ['another node took', networkAt(900n, 900n, true), 'confirmed'],
])('a transaction that %s', async (_, network, fate) => {
  await expect(readConfirmationStatus(transaction, network)).resolves.toBe(fate);
});

test('an indexer that is behind says nothing about a transaction it has not seen', async () => {
  await expect(readConfirmationStatus(transaction, networkAt(5000n, 999n))).rejects.toThrow(
    'behind',
  );
});
