import type { Address, Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { isNft } from './describeTokenCall';
import { tokenCallOf } from './tokenCalls';
import { type Nft, nativeCoin, type Token, type TokenAmount } from './types';

/**
 * The most that an account can lose on one network by transactions that it sends. It is calculated from the
 * transactions themselves. All reviews show it, and all automatic checks use it.
 */
export interface Cost {
  networkId?: NetworkId;
  /** Base units of the coin. */
  fee: bigint;
  /** One total for each token. */
  sent: Sent[];
  nfts: Nft[];
  /** What others are allowed to take, now or later. */
  allowed: Allowance[];
  /** Who can sign for the account from then on, if it is rekeyed. */
  controllers: string[];
  /** Contracts with calls that can't be interpreted. Such a call can affect everything that the account has there. */
  called: number[];
  /** One of these calls is a token transfer or allowance, but its arguments can't be decoded. */
  hidesTokens: boolean;
}

export interface Sent extends TokenAmount {
  /** Everything that is left of the token is sent, in addition to the amount. */
  includesRemainder: boolean;
}

export interface Allowance {
  what: TokenAmount | Nft;
  spender: string;
}

/** The cost of transactions for their sender, one entry for each network. All must have the same sender. */
export function costsOf(transactions: readonly Transaction[]): Cost[] {
  const costs = new Map<NetworkId | undefined, Cost>();
  for (const transaction of transactions) {
    const networkId = networkOfTransaction(transaction);
    const cost = costs.get(networkId) ?? { ...emptyCost(), networkId };
    addTo(cost, transaction);
    costs.set(networkId, cost);
  }
  return [...costs.values()];
}

const emptyCost = (): Cost => ({
  fee: 0n,
  sent: [],
  nfts: [],
  allowed: [],
  controllers: [],
  called: [],
  hidesTokens: false,
});

function addTo(cost: Cost, txn: Transaction): void {
  const { sender, fee, rekeyTo, payment, assetTransfer } = txn;
  const isOther = (address?: Address) => !!address && !address.equals(sender);
  cost.fee += fee;
  if (rekeyTo) cost.controllers.push(rekeyTo.toString());
  if (payment) {
    const { amount, receiver, closeRemainderTo } = payment;
    addSent(cost, nativeCoin, isOther(receiver) ? amount : 0n, isOther(closeRemainderTo));
  }
  if (assetTransfer) {
    const { assetIndex, amount, assetSender, receiver, closeRemainderTo } = assetTransfer;
    const sent = isOther(receiver) && !isOther(assetSender) ? amount : 0n;
    addSent(cost, { kind: 'asa', id: Number(assetIndex) }, sent, isOther(closeRemainderTo));
  }
  addCall(cost, txn);
}

function addCall(cost: Cost, txn: Transaction): void {
  const contractId = Number(txn.applicationCall?.appIndex ?? 0);
  const call = tokenCallOf(txn);
  if (!call || call.does === 'unreadable') {
    cost.hidesTokens ||= !!call;
    if (contractId && !cost.called.includes(contractId)) cost.called.push(contractId);
    return;
  }
  if (call.does === 'allow') {
    if (!call.endsAllowance) cost.allowed.push({ what: call.what, spender: call.to });
    return;
  }
  const { what, to } = call;
  // Tokens that the account takes from others through an allowance also count as its own loss
  if (to === txn.sender.toString()) return;
  if (isNft(what)) cost.nfts.push(what);
  else addSent(cost, what.token, what.amount);
}

function addSent(cost: Cost, token: Token, amount: bigint, includesRemainder = false): void {
  if (!amount && !includesRemainder) return;
  const earlier = cost.sent.find((part) => isSameToken(part.token, token));
  if (!earlier) cost.sent.push({ token, amount, includesRemainder });
  else {
    earlier.amount += amount;
    earlier.includesRemainder ||= includesRemainder;
  }
}

const isSameToken = (a: Token, b: Token) => a.kind === b.kind && a.id === b.id;
