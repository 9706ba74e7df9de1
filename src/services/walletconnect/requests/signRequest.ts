import { base64ToBytes, bytesToBase64, decodeUnsignedTransaction } from 'algosdk';

import type { AccountRecord } from '@/services/model/types';
import { chainIdOfGenesisHash } from '@/services/network/genesisHashes';
import { addressOf, formatAccountAddress } from '@/services/walletconnect/chains';
import type {
  SignedEntries,
  WalletConnectRequestEvent,
  WalletConnectSessionRecord,
} from '@/services/walletconnect/types';

/** A validated "algo_signTxn" request. */
export interface SignRequest {
  /** In Base64, in the order of the request. */
  transactions: string[];
  /** For each transaction, whether the account signs it. */
  isToSign: boolean[];
  account: AccountRecord;
  /** Determined by the genesis hash of the transactions to sign, and not by the request. */
  chainId: string;
}

/** 32 full groups. A review of thousands would block the app for minutes, and again after every restart. */
const MAX_TRANSACTIONS = 512;
/**
 * In Base64. Longer ones, for example with a note of megabytes, would also block the app, and no network accepts them.
 */
const MAX_TRANSACTION_LENGTH = 65_536;
const MAX_REQUEST_LENGTH = 16 * MAX_TRANSACTION_LENGTH;

/** The request asks for more than the connection allows. The message is shown to the user and sent to the dApp. */
export class ForbiddenRequestError extends Error {}

/**
 * Determines the account and the transactions that it signs. These are the transactions whose sender is an account that
 * is shared with the dApp. An empty `signers` means "do not sign"; otherwise `signers` and `authAddr` are ignored.
 */
export function readSignRequest(
  request: WalletConnectRequestEvent,
  { accounts: sharedIds }: WalletConnectSessionRecord,
  accounts: readonly AccountRecord[],
): SignRequest {
  const entries = readEntries(request);
  if (entries.length > MAX_TRANSACTIONS) {
    throw new ForbiddenRequestError(`The request holds more than ${MAX_TRANSACTIONS} transactions`);
  }
  const sizes = entries.map(({ txn }) => txn.length);
  const isTooLong = sizes.some((size) => size > MAX_TRANSACTION_LENGTH);
  if (isTooLong || sizes.reduce((sum, size) => sum + size, 0) > MAX_REQUEST_LENGTH) {
    throw new ForbiddenRequestError('The request holds more than any network would take');
  }
  const shared = new Set(sharedIds.map(addressOf));

  const own = entries.map(({ txn, signers }) => {
    const decoded = signers?.length === 0 ? undefined : decode(txn);
    return decoded && shared.has(decoded.sender) ? decoded : undefined;
  });
  const toSign = own.filter((transaction) => transaction !== undefined);
  const [first] = toSign;
  // The same error if the account isn't shared and if it isn't in the wallet, so that the dApp can't find out which
  const account = accounts.find(({ address }) => address === first?.sender);
  if (!first || !account) {
    throw new ForbiddenRequestError(
      'The request is not for an account that is connected to this dApp',
    );
  }
  if (toSign.some(({ sender }) => sender !== account.address)) {
    throw new ForbiddenRequestError('The request asks for the signatures of more than one account');
  }
  // Version 1 has no chain id for the Zun network, so its connections are valid for both networks
  const isOnChain = ({ chainId, sender }: typeof first) =>
    request.version === 1 || sharedIds.includes(formatAccountAddress(chainId, sender));
  if (!toSign.every(isOnChain)) {
    throw new ForbiddenRequestError(
      'The request is for a network that this dApp is not connected to',
    );
  }
  return {
    transactions: entries.map(({ txn }) => txn),
    isToSign: own.map((transaction) => transaction !== undefined),
    account,
    chainId: first.chainId,
  };
}

/** The signer returns unsigned transactions unchanged. ARC-0001 requires null for these. */
export function toAnswer(
  { transactions, isToSign }: SignRequest,
  results: readonly string[] | undefined,
): SignedEntries {
  return transactions.map((unsigned, i) => {
    if (!isToSign[i]) return null;
    const signed = results?.[i];
    if (!signed || signed === unsigned) throw new Error('Failed to sign transactions');
    return signed;
  });
}

function readEntries({
  params,
}: WalletConnectRequestEvent): { txn: string; signers?: unknown[] }[] {
  const requestParams = params?.request?.params;
  if (!requestParams) throw new Error('Malformed request: missing params');
  const entries: unknown = Array.isArray(requestParams)
    ? (requestParams[0] ?? [])
    : Object(requestParams).txn;
  if (!Array.isArray(entries)) throw new Error('Malformed request: missing transactions array');
  return entries.map((entry) => {
    const { txn, signers } = Object(entry);
    if (typeof txn !== 'string' || !Array.isArray(signers ?? [])) {
      throw new Error('Malformed request: invalid transaction entry');
    }
    return { txn, signers: signers ?? undefined };
  });
}

/** Undefined if it isn't an unsigned transaction. */
function decode(txn: string): { sender: string; chainId: string } | undefined {
  try {
    const { sender, genesisHash = new Uint8Array() } = decodeUnsignedTransaction(
      base64ToBytes(txn),
    );
    return { sender: sender.toString(), chainId: chainIdOfGenesisHash(bytesToBase64(genesisHash)) };
  } catch {
    return undefined;
  }
}
