import type { AccountState, AssetHistory } from './types';

/** An ASA and an ARC-200 token can have the same id. */
export function assetHistoryKey(assetId: number, isArc200: boolean): string {
  return `${assetId}_${isArc200 ? 'arc200' : 'asa'}`;
}

const notLoaded: AssetHistory = Object.freeze({
  transactions: [],
  isLoading: false,
  hasMore: false,
  isLoadingMore: false,
});

export function assetHistoryOf(entry: AccountState, assetId: number, isArc200: boolean) {
  return entry.assetHistories[assetHistoryKey(assetId, isArc200)] ?? notLoaded;
}
