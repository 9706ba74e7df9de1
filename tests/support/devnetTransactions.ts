import { assignGroupID, type TransactionParams, TransactionType } from 'algosdk';

import { transaction } from '../../devnet/actions';
import type { Chain } from '../../devnet/chain/Chain';

type Fields = Omit<TransactionParams, 'suggestedParams' | 'sender'>;

export const payment = (receiver: string, amount: bigint, closeRemainderTo?: string): Fields => ({
  type: TransactionType.pay,
  paymentParams: { receiver, amount, closeRemainderTo },
});

/** Without an amount, an opt-in. */
export const assetTransfer = (
  assetIndex: number,
  receiver: string,
  more: Partial<TransactionParams['assetTransferParams']> = {},
): Fields => ({
  type: TransactionType.axfer,
  assetTransferParams: { assetIndex, receiver, amount: 0n, ...more },
});

/** Confirms one transaction, or several as a group. They need no signature. */
export function sendGroup(chain: Chain, ...transactions: [sender: string, Fields][]) {
  const group = transactions.map(([sender, fields]) => transaction(chain, { sender, ...fields }));
  return chain.apply(group.length > 1 ? assignGroupID(group) : group);
}
