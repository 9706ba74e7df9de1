import { base64ToBytes, bytesToBase64, decodeUnsignedTransaction } from 'algosdk';

import type { AccountRecord } from '@/services/model/types';
import { chainIdOfGenesisHash } from '@/services/network/genesisHashes';
import { addressOf, formatAccountAddress } from '@/services/walletconnect/chains';
import type {
  SignedEntries,
  WalletConnectRequestEvent,
  WalletConnectSessionRecord,
} from '@/services/walletconnect/types';

/** What of an "algo_signTxn" request may be put before the user. */
export interface SignRequest {
  /** Base64, in the request's order. */
  transactions: string[];
  /** For each of them. */
  isToSign: boolean[];
  account: AccountRecord;
  /** By the genesis hash of what is signed, whatever the request says. */
  chainId: string;
}

/** 32 full groups. Reviewing thousands would stop the screen for minutes, and again after every restart. */
const MAX_TRANSACTIONS = 512;
/** In base64, a program and its signature included. No network takes a longer one, and a note of megabytes does the same. */
const LONGEST_TRANSACTION = 65_536;
const LONGEST_REQUEST = 16 * LONGEST_TRANSACTION;

/** A request that asks for more than the connection allows. The user and the dApp both read the message. */
export class ForbiddenRequest extends Error {}

/**
 * Decides who signs what. Only a transaction's sender counts, and only one that the connection shares. Of a
 * dApp's `signers` and `authAddr` nothing is used but that an empty `signers` means "do not sign".
 */
export function readSignRequest(
  request: WalletConnectRequestEvent,
  { accounts: sharedIds }: WalletConnectSessionRecord,
  accounts: readonly AccountRecord[],
): SignRequest {
  const entries = readEntries(request);
  if (entries.length > MAX_TRANSACTIONS) {
    throw new ForbiddenRequest(`The request holds more than ${MAX_TRANSACTIONS} transactions`);
  }
  const sizes = entries.map(({ txn }) => txn.length);
  const isTooLong = sizes.some((size) => size > LONGEST_TRANSACTION);
  if (isTooLong || sizes.reduce((sum, size) => sum + size, 0) > LONGEST_REQUEST) {
    throw new ForbiddenRequest('The request holds more than any network would take');
  }
  const shared = new Set(sharedIds.map(addressOf));

  const own = entries.map(({ txn, signers }) => {
    const decoded = signers?.length === 0 ? undefined : decode(txn);
    return decoded && shared.has(decoded.sender) ? decoded : undefined;
  });
  const toSign = own.filter((transaction) => transaction !== undefined);
  const [first] = toSign;
  // A dApp is not told whether an account that it was not given is in the wallet
  const account = accounts.find(({ address }) => address === first?.sender);
  if (!first || !account) {
    throw new ForbiddenRequest('The request is not for an account that is connected to this dApp');
  }
  if (toSign.some(({ sender }) => sender !== account.address)) {
    throw new ForbiddenRequest('The request asks for the signatures of more than one account');
  }
  // Version 1 can't name the Zun network, so its connections are tied to no chain
  const isOnChain = ({ chainId, sender }: typeof first) =>
    request.version === 1 || sharedIds.includes(formatAccountAddress(chainId, sender));
  if (!toSign.every(isOnChain)) {
    throw new ForbiddenRequest('The request is for a network that this dApp is not connected to');
  }
  return {
    transactions: entries.map(({ txn }) => txn),
    isToSign: own.map((transaction) => transaction !== undefined),
    account,
    chainId: first.chainId,
  };
}

/** The signer gives back what it did not sign, and a client would take that for a signature (ARC-0001). */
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
  const given = params?.request?.params;
  if (!given) throw new Error('Malformed request: missing params');
  const entries: unknown = Array.isArray(given) ? (given[0] ?? []) : Object(given).txn;
  if (!Array.isArray(entries)) throw new Error('Malformed request: missing transactions array');
  return entries.map((entry) => {
    const { txn, signers } = Object(entry);
    if (typeof txn !== 'string' || !Array.isArray(signers ?? [])) {
      throw new Error('Malformed request: invalid transaction entry');
    }
    return { txn, signers: signers ?? undefined };
  });
}

/** Nothing for what is no unsigned transaction. */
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
