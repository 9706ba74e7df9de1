import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';

import { describeApprovals, readApprovals } from '@/services/claims/allowances';
import type { ClaimableItem } from '@/services/claims/claimableItem';
import { forgetClaims, readHiddenClaims, writeHiddenClaims } from '@/services/claims/claimMemory';
import type { Arc200Approval } from '@/services/network/api/lodanTypes';
import { beforeWalletDataGoes, onAccountGone } from '@/services/reset/cleanups';

/** All of it belongs to `currentAccountAddress`. */
interface ClaimableState {
  approvals: Arc200Approval[];
  claimableItems: ClaimableItem[];
  hiddenApprovals: ReadonlySet<string>;
  showHiddenApprovals: boolean;
  isLoading: boolean;
  /** The allowances are known, what they are worth not yet. */
  isValidating: boolean;
  currentAccountAddress: string | null;
  lastError: string | null;
}

interface ClaimableStore extends ClaimableState {
  /** Never fails: see `lastError`. Of loads that overlap, the latest answer counts, and only the last one's failure. */
  fetchApprovals(address: string): Promise<void>;
  /** These were claimed just now, which the network and the index hear of later. */
  noteClaimed(items: readonly ClaimableItem[]): void;
  hideApproval(id: string): Promise<void>;
  unhideApproval(id: string): Promise<void>;
  toggleShowHidden(): void;
  clearError(): void;
  clearCache(): Promise<void>;
}

/** Longer than any transaction can still be confirmed. */
const LONGEST_CLAIM = 30 * 60_000;
/** The owner's next allowance is another one. */
const keyOf = ({ id, approval }: ClaimableItem) => `${id} ${approval.transactionId}`;

const empty: ClaimableState = {
  approvals: [],
  claimableItems: [],
  hiddenApprovals: new Set(),
  showHiddenApprovals: false,
  isLoading: false,
  isValidating: false,
  currentAccountAddress: null,
  lastError: null,
};

/** What others allow the active account to take of their ARC-200 tokens. */
export const useClaimableStore = create<ClaimableStore>((set, get) => {
  let latestLoad = 0;
  /** Loads up to this one have nothing to add any more. */
  let answeredLoad = 0;
  let hiddenRead: Promise<void> | undefined;
  /** When each was claimed, by the allowance that it was. */
  const claimed = new Map<string, number>();
  let stopWatching: (() => void) | undefined;

  async function forget(): Promise<void> {
    answeredLoad = latestLoad;
    set(empty);
  }

  function turnTo(address: string): void {
    beforeWalletDataGoes(forget);
    stopWatching?.();
    stopWatching = onAccountGone((gone, departure) =>
      gone.address === address && departure === 'deleted' ? forget() : undefined,
    );
    answeredLoad = latestLoad;
    set({ ...empty, currentAccountAddress: address });
    hiddenRead = readHiddenClaims(address).then((hiddenApprovals) => {
      if (get().currentAccountAddress === address) set({ hiddenApprovals });
    });
  }

  /** Without what was claimed since the index last looked; what may still be on its way is no second claim. */
  async function withoutClaimed(items: ClaimableItem[]): Promise<ClaimableItem[]> {
    const isClaimed = (item: ClaimableItem) =>
      Math.abs(Date.now() - (claimed.get(keyOf(item)) ?? 0)) < LONGEST_CLAIM;
    const { readCurrentClaims } = await import('@/services/claims/currentClaims');
    const left = new Set((await readCurrentClaims(items.filter(isClaimed))).map(keyOf));
    return items.flatMap((item) => {
      if (!isClaimed(item)) return item;
      return left.has(keyOf(item)) ? { ...item, isClaimable: false, isWaiting: true as const } : [];
    });
  }

  async function changeHidden(change: (ids: Set<string>) => void): Promise<void> {
    const hiddenApprovals = new Set(get().hiddenApprovals);
    change(hiddenApprovals);
    set({ hiddenApprovals });
    const address = get().currentAccountAddress;
    if (!address) return;
    await writeHiddenClaims(address, hiddenApprovals).catch((error) =>
      console.error('Failed to persist hidden approvals:', error),
    );
  }

  return {
    ...empty,
    async fetchApprovals(address) {
      if (address !== get().currentAccountAddress) turnTo(address);
      const load = ++latestLoad;
      const isWanted = () => load > answeredLoad;
      const isLatest = () => load === latestLoad && isWanted();
      set({ isLoading: true, lastError: null });
      const done = { isLoading: false, isValidating: false };
      try {
        await hiddenRead;
        const approvals = await readApprovals(address);
        if (isLatest()) set({ approvals, isValidating: true });
        const claimableItems = await withoutClaimed(await describeApprovals(approvals));
        if (!isWanted()) return;
        set({ approvals, claimableItems, lastError: null, ...(isLatest() && done) });
        answeredLoad = load;
      } catch (error) {
        console.error('Failed to fetch claimable tokens:', error);
        const lastError = (error as Error)?.message || 'Failed to fetch approvals';
        if (isLatest()) set({ ...done, lastError });
      }
    },
    noteClaimed: (items) => items.forEach((item) => claimed.set(keyOf(item), Date.now())),
    hideApproval: (id) => changeHidden((ids) => ids.add(id)),
    unhideApproval: (id) => changeHidden((ids) => ids.delete(id)),
    toggleShowHidden: () => set({ showHiddenApprovals: !get().showHiddenApprovals }),
    clearError: () => set({ lastError: null }),
    async clearCache() {
      const address = get().currentAccountAddress;
      await forget();
      if (address) await forgetClaims(address);
    },
  };
});

const visible = ({ claimableItems, hiddenApprovals }: ClaimableState) =>
  claimableItems.filter(({ id }) => !hiddenApprovals.has(id));
const hidden = ({ claimableItems, hiddenApprovals }: ClaimableState) =>
  claimableItems.filter(({ id }) => hiddenApprovals.has(id));
const displayed = (state: ClaimableState) =>
  state.showHiddenApprovals ? state.claimableItems : visible(state);

export const useVisibleClaimableItems = () => useClaimableStore(useShallow(visible));
export const useHiddenClaimableItems = () => useClaimableStore(useShallow(hidden));
export const useDisplayedClaimableItems = () => useClaimableStore(useShallow(displayed));
export const useAllClaimableItems = () => useClaimableStore((state) => state.claimableItems);
export const useVisibleClaimableCount = () => useVisibleClaimableItems().length;
export const useHiddenClaimableCount = () => useHiddenClaimableItems().length;
export const useTotalClaimableCount = () => useAllClaimableItems().length;
export const useIsApprovalHidden = (id: string) =>
  useClaimableStore((state) => state.hiddenApprovals.has(id));
export const useShowHiddenApprovals = () => useClaimableStore((state) => state.showHiddenApprovals);
export const useClaimableLoading = () => useClaimableStore((state) => state.isLoading);
export const useClaimableValidating = () => useClaimableStore((state) => state.isValidating);
export const useClaimableError = () => useClaimableStore((state) => state.lastError);
