import type { Address, Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { isNft } from './describeTokenCall';
import { tokenCallIn } from './tokenCalls';
import { type Nft, nativeCoin, type Token, type TokenAmount } from './types';

/**
 * All that an account can lose on one network by transactions that it sends, at worst. It is read from the
 * transactions themselves, and is the one answer: reviews show it, and whatever decides compares it.
 */
export interface Cost {
  networkId?: NetworkId;
  /** Base units of the coin. */
  fee: bigint;
  /** One sum for each token. */
  sent: Sent[];
  nfts: Nft[];
  /** What others may take, at once or later. */
  allowed: Allowance[];
  /** Whose key controls the account from then on, where that changes. */
  controller?: string;
  /** Contracts that are called for something that can't be read. They decide about what they keep for the account. */
  called: number[];
  /** One of these calls is a token's, written so that nobody can tell what it moves. */
  hidesTokens: boolean;
}

export interface Sent extends TokenAmount {
  /** The sum is not all: whatever is left of the token goes too. */
  takesTheRest: boolean;
}

export interface Allowance {
  what: TokenAmount | Nft;
  spender: string;
}

/** What the transactions of one account cost it, for each network that they are for. */
export function costsOf(transactions: readonly Transaction[]): Cost[] {
  const costs = new Map<NetworkId | undefined, Cost>();
  for (const transaction of transactions) {
    const networkId = networkOfTransaction(transaction);
    const cost = costs.get(networkId) ?? { ...free(), networkId };
    addTo(cost, transaction);
    costs.set(networkId, cost);
  }
  return [...costs.values()];
}

const free = (): Cost => ({
  fee: 0n,
  sent: [],
  nfts: [],
  allowed: [],
  called: [],
  hidesTokens: false,
});

function addTo(cost: Cost, txn: Transaction): void {
  const { sender, fee, rekeyTo, payment, assetTransfer } = txn;
  const isOther = (address?: Address) => !!address && !address.equals(sender);
  cost.fee += fee;
  if (rekeyTo) cost.controller = rekeyTo.toString();
  if (payment) {
    const { amount, receiver, closeRemainderTo } = payment;
    send(cost, nativeCoin, isOther(receiver) ? amount : 0n, isOther(closeRemainderTo));
  }
  if (assetTransfer) {
    const { assetIndex, amount, assetSender, receiver, closeRemainderTo } = assetTransfer;
    const left = isOther(receiver) && !isOther(assetSender) ? amount : 0n;
    send(cost, { kind: 'asa', id: Number(assetIndex) }, left, isOther(closeRemainderTo));
  }
  addCall(cost, txn);
}

function addCall(cost: Cost, txn: Transaction): void {
  const contractId = Number(txn.applicationCall?.appIndex ?? 0);
  const call = tokenCallIn(txn);
  if (!call || call.does === 'hide') {
    cost.hidesTokens ||= !!call;
    if (contractId && !cost.called.includes(contractId)) cost.called.push(contractId);
    return;
  }
  if (call.does === 'allow') {
    if (!call.endsAllowance) cost.allowed.push({ what: call.what, spender: call.to });
    return;
  }
  const { what, to } = call;
  // What others let the account take is the account's to lose as well
  if (to === txn.sender.toString()) return;
  if (isNft(what)) cost.nfts.push(what);
  else send(cost, what.token, what.amount);
}

function send(cost: Cost, token: Token, amount: bigint, takesTheRest = false): void {
  if (!amount && !takesTheRest) return;
  const earlier = cost.sent.find((part) => isSameToken(part.token, token));
  if (!earlier) cost.sent.push({ token, amount, takesTheRest });
  else {
    earlier.amount += amount;
    earlier.takesTheRest ||= takesTheRest;
  }
}

const isSameToken = (a: Token, b: Token) => a.kind === b.kind && a.id === b.id;
