import { base64ToBytes, decodeSignedTransaction } from 'algosdk';

import { NetworkService } from '@/services/network/NetworkService';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import type { WantedSwap } from './objections';
import { tryGroup } from './trial/tryGroup';
import type { SwapQuote } from './types';

/**
 * Why a group that may be signed should not be, by what the account would have after it: nothing in the
 * transactions themselves says what the contracts do with what they get. Fails when the swap itself would.
 */
export async function objectionToOutcome(
  { unsignedTransactions, minimumOutputAmount }: SwapQuote,
  { networkId, userAddress, inputTokenId, outputTokenId, amount }: Omit<WantedSwap, 'round'>,
): Promise<string | undefined> {
  const group = unsignedTransactions.map((entry) => {
    const { txn, isSigned } = decodeEntry(entry);
    return isSigned ? decodeSignedTransaction(base64ToBytes(entry)) : txn!;
  });
  const trial = await tryGroup({
    group,
    address: userAddress,
    tokenIds: [inputTokenId, outputTokenId],
    network: NetworkService.getInstance(networkId).pinned(),
  });
  if (!trial) return 'it could not be found out what it does with your tokens';
  if (trial.touchesNfts) return 'it would do more than swap';

  const gained = (id: number) => trial.changes.get(id) ?? 0n;
  if (gained(outputTokenId) < BigInt(minimumOutputAmount))
    return 'you would get less than the promised minimum';
  if (-gained(inputTokenId) > BigInt(amount)) return 'it would take more than you entered';
  for (const [id, change] of trial.changes)
    if (change < 0n && id !== inputTokenId) return 'it would also take other money of yours';
  // What may be taken of the sold token is limited by what is sold
  if (trial.lentTokens.some((id) => id !== inputTokenId))
    return 'it would let somebody take tokens of yours for a while';
  if (trial.givesAllowances) return 'it would let somebody take tokens of yours later';
  return undefined;
}
