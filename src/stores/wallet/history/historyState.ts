import type { NetworkId } from '@/services/network/networks';
import type { AccountState, History } from '@/stores/wallet/types';

const notLoaded: History = Object.freeze({
  transactions: [],
  isLoading: false,
  hasMore: false,
  isLoadingMore: false,
});

/** Reads and changes one history in an account's state. */
function historyAt(key: string) {
  const read = ({ histories }: AccountState) => histories[key] ?? notLoaded;
  const change = (entry: AccountState, changes: Partial<History>) => ({
    histories: { ...entry.histories, [key]: { ...read(entry), ...changes } },
  });
  return { read, change };
}

export type HistoryState = ReturnType<typeof historyAt>;

/** All transactions of the account on a network. */
export const historyOn = (networkId: NetworkId) => historyAt(networkId);

/** The transactions of one token. Token ids are only unique within a network. */
export const historyOfAsset = (networkId: NetworkId, assetId: number, isArc200: boolean) =>
  historyAt(`${networkId}/${assetId}_${isArc200 ? 'arc200' : 'asa'}`);
