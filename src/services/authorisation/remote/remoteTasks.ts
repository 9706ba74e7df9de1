/*
 * Turns a signing request into the work of a remote signer: a description, plus either the own
 * transactions of a ready-made batch or a payment that still has to be built. `findBatch` returns
 * undefined for a request that is not a batch, whereas `findPayment` throws for a batch type, so a
 * caller has to try `findBatch` first. The entries of a batch keep their places, because `fill`
 * puts the signatures back by index.
 */
import type { Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { isOurs } from '@/services/transactions/sign/batchSigning';
import { getRekeyCacheKey } from '@/services/transactions/create/rekeys';
import { decodeBatch } from '@/services/transactions/requestNetwork';
import { TransactionService } from '@/services/transactions/TransactionService';
import { getTransactionCacheKey } from '@/services/transactions/create/transfers';
import type {
  BuiltTransaction,
  SigningRequest,
  SigningRequestType,
} from '@/services/transactions/types';

const descriptions: Partial<Record<SigningRequestType, string>> = {
  zun_transfer: 'ZUN Transfer',
  asa_transfer: 'Asset Transfer',
  arc200_transfer: 'ARC-200 Token Transfer',
  arc72_transfer: 'NFT Transfer',
  rekey: 'Account Rekey',
  rekey_reverse: 'Rekey Reversal',
  batch_transaction: 'dApp Transaction',
  walletconnect_batch: 'dApp Transaction',
};

/**
 * Each text completes "the wallet cannot …" in the error of `findPayment`; a type without an entry
 * gets "do this".
 */
const impossible: Partial<Record<SigningRequestType, string>> = {
  keyreg: 'register participation keys',
  appl: 'call an application',
};

/** What the signer is told a request is about. */
export const describeRequest = ({ type }: SigningRequest) => descriptions[type] ?? 'Transaction';

interface Batch {
  toSign: Transaction[];
  /** The whole batch with the signed ones in their places; the others are as they came. */
  fill(signed: readonly string[]): string[];
}

/** Nothing for a request whose transactions the wallet makes itself. */
export function findBatch({ type, walletConnectParams: batch }: SigningRequest): Batch | undefined {
  if (type !== 'batch_transaction' && type !== 'walletconnect_batch') return undefined;
  if (!batch?.transactions.length) throw new Error('Batch transactions required');
  const { transactions: entries, accountAddress } = batch;
  // Keyed by the place in the batch. A Map keeps insertion order, so the n-th transaction in
  // `toSign` belongs at `places[n]`, and `signed` must have that same order.
  const toSign = new Map<number, Transaction>();
  for (const [i, transaction] of decodeBatch(batch).entries())
    if (transaction && isOurs(entries[i]!, transaction, accountAddress)) toSign.set(i, transaction);
  const places = [...toSign.keys()];
  return {
    toSign: [...toSign.values()],
    // With `places` [1, 3], entry 3 has index 1 and takes `signed[1]`. Entry 0 has index -1,
    // `signed[-1]` is undefined, and its own `txn` stays.
    fill: (signed) => entries.map(({ txn }, i) => signed[places.indexOf(i)] ?? txn),
  };
}

interface Payment {
  /** Equal for two requests only when they ask for the same. */
  key: string;
  /**
   * Nothing is built until this is called, so the key can be compared without building a
   * transaction.
   */
  build: () => Promise<BuiltTransaction>;
  /** As shown to the user. */
  maxCost?: bigint;
  /** Whose balances change. */
  parties: string[];
}

export function findPayment(request: SigningRequest, networkId?: NetworkId): Payment {
  const { type, transferParams, rekeyParams } = request;
  switch (type) {
    case 'zun_transfer':
    case 'asa_transfer':
    case 'arc200_transfer':
    case 'arc72_transfer':
      if (!transferParams) throw new Error('Transfer parameters required');
      return {
        key: getTransactionCacheKey(transferParams),
        build: () => TransactionService.buildTransaction(transferParams),
        maxCost: transferParams.maxCost,
        parties: [transferParams.from, transferParams.to],
      };
    case 'rekey':
    case 'rekey_reverse': {
      if (!rekeyParams) throw new Error('Rekey parameters required');
      const { fromAddress, rekeyToAddress = fromAddress, note } = rekeyParams;
      // The network is the argument of `findPayment`; a `networkId` inside `rekeyParams` is not
      // read here.
      const reversal = { fromAddress, note, networkId };
      const rekey = { ...reversal, rekeyToAddress };
      return type === 'rekey'
        ? {
            key: getRekeyCacheKey(rekey),
            build: () => TransactionService.buildRekeyTransaction(rekey),
            parties: [fromAddress],
          }
        : {
            key: getRekeyCacheKey(reversal),
            build: () => TransactionService.buildRekeyReverseTransaction(reversal),
            parties: [fromAddress],
          };
    }
    // Besides `keyreg` and `appl`, the batch types end up here too.
    default:
      throw new Error(
        `This account signs on an air-gapped signer, with which the wallet cannot ${impossible[type] ?? 'do this'}. (Unsupported transaction type for remote signing: ${type})`,
      );
  }
}
