import { findCause } from '@/utils/errors/errorCauses';
import { LedgerUserRejectedError } from '@/services/model/errors';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { SigningCancelledError } from './cancellation';
import { naming } from '@/utils/errors/naming';
import { validateRekey } from './check/rekeyValidation';
import {
  buildRekey,
  buildRekeyReverse,
  buildVerification,
  getRekeyCacheKey,
} from './create/rekeys';
import type { SendOutcome } from './send/outcome';
import { type Sending, sendOnce } from './send/sending';
import { TransactionTracker } from './check/sendingLog';
import { transactionCache } from './create/transactionCache';
import { estimateTransferCost, validateTransfer } from './check/transferValidation';
import { buildTransfer, getTransactionCacheKey } from './create/transfers';
import type {
  BuiltTransaction,
  RekeyInput,
  RekeyReverseInput,
  SigningCallbacks,
  SingleTransaction,
  TransactionCostEstimate,
  TransactionRequest,
} from './types';

/** Signing reads only the address; the network says whose key signs for it. */
export type SigningAccount = Pick<AccountRecord, 'address'>;

/**
 * Turns requests into transactions on the chain.
 *
 * A send fails only when nothing was submitted: with a `LedgerUserRejectedError` when the user refused,
 * with a `SigningCancelledError` when the request was withdrawn. Every other ending is a `SendOutcome`.
 */
export class TransactionService {
  /** The same transaction again for the same request, for up to 5 minutes. */
  static buildTransaction(request: TransactionRequest): Promise<BuiltTransaction> {
    return cached(getTransactionCacheKey(request), () => buildTransfer(request), request.maxCost);
  }

  /** Builds, signs, submits and confirms. */
  static sendTransaction(
    asked: TransactionRequest,
    account: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<SendOutcome> {
    const request = settleNetwork(asked);
    const { from, to, amount, assetType, networkId, maxCost } = request;
    // A payment of nothing carries a message, and whoever chats may go on paying
    const isMessage = assetType === 'zun' && amount === 0n;
    return send('Transaction failed', {
      key: getTransactionCacheKey(request),
      build: () => buildTransfer(request),
      maxCost,
      address: account.address,
      pin,
      networkId,
      callbacks,
      parties: [to],
      onSent: async (id) => {
        if (!isMessage) await TransactionTracker.recordTransaction(id, from, to, amount);
      },
    });
  }

  /** Readable messages, empty when the transfer may go ahead. */
  static validateTransaction(
    request: TransactionRequest,
    account: AccountRecord,
  ): Promise<string[]> {
    return validateTransfer(request, account);
  }

  static estimateTransactionCost(request: TransactionRequest): Promise<TransactionCostEstimate> {
    return estimateTransferCost(request);
  }

  static buildRekeyTransaction(input: RekeyInput): Promise<SingleTransaction> {
    return cached(getRekeyCacheKey(input), () => buildRekey(input));
  }

  static buildRekeyReverseTransaction(input: RekeyReverseInput): Promise<SingleTransaction> {
    return cached(getRekeyCacheKey(input), () => buildRekeyReverse(input));
  }

  static buildVerificationTransaction(input: {
    signerAddress: string;
    networkId?: NetworkId;
  }): Promise<SingleTransaction> {
    return buildVerification(input);
  }

  /** Readable messages, empty when the rekey, or its removal when both addresses are equal, may go ahead. */
  static validateRekeyTransaction(
    fromAddress: string,
    rekeyToAddress: string,
    wallet: WalletRecord,
    networkId?: NetworkId,
  ): Promise<string[]> {
    return validateRekey(fromAddress, rekeyToAddress, wallet, networkId);
  }

  static sendRekeyTransaction(
    asked: RekeyInput,
    account: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<SendOutcome> {
    const input = settleNetwork(asked);
    const request = { input, account, pin, callbacks };
    return sendRekey('Rekey transaction failed', request, () => buildRekey(input));
  }

  static sendRekeyReverseTransaction(
    asked: RekeyReverseInput,
    account: SigningAccount,
    pin?: string,
    callbacks?: SigningCallbacks,
  ): Promise<SendOutcome> {
    const input = settleNetwork(asked);
    const request = { input, account, pin, callbacks };
    return sendRekey('Reverse rekey transaction failed', request, () => buildRekeyReverse(input));
  }
}

/** Without a network the active one is meant, as it is now: the user may change it before the end. */
function settleNetwork<T extends { networkId?: NetworkId }>(request: T): T {
  const networkId = NetworkService.getInstance(request.networkId).getCurrentNetworkId();
  return { ...request, networkId };
}

async function cached<T extends BuiltTransaction>(
  key: string,
  build: () => Promise<T>,
  maxCost?: bigint,
): Promise<T> {
  const known = transactionCache.get(key, maxCost) as T | null;
  if (known) return known;
  const built = await build();
  transactionCache.set(key, built);
  return built;
}

function sendRekey(
  failure: string,
  request: {
    input: RekeyReverseInput;
    account: SigningAccount;
    pin?: string;
    callbacks?: SigningCallbacks;
  },
  build: () => Promise<SingleTransaction>,
): Promise<SendOutcome> {
  const { input, account, pin, callbacks } = request;
  const { fromAddress, networkId } = input;
  return send(failure, {
    key: getRekeyCacheKey(input),
    build,
    address: account.address,
    pin,
    networkId,
    callbacks,
    onSent: (id) => TransactionTracker.recordTransaction(id, fromAddress, fromAddress, 0n),
  });
}

async function send(failure: string, sending: Sending): Promise<SendOutcome> {
  try {
    return await sendOnce(sending);
  } catch (error) {
    const rejected = findCause(error, LedgerUserRejectedError);
    if (rejected) throw rejected;
    if (error instanceof SigningCancelledError) throw error;
    return naming(failure, () => Promise.reject(error));
  }
}
