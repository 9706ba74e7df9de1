import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';

import { describeApprovals, readApprovals } from '@/services/claims/allowances';
import type { ClaimableItem } from '@/services/claims/claimableItem';
import { forgetClaims, readHiddenClaims, writeHiddenClaims } from '@/services/claims/claimStorage';
import type { Arc200Approval } from '@/services/network/api/lodanTypes';
import { beforeWalletDataDeletion, onAccountRemoved } from '@/services/reset/cleanups';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';

/** All of it belongs to `currentAccountAddress`. */
interface ClaimableState {
  approvals: Arc200Approval[];
  claimableItems: ClaimableItem[];
  hiddenApprovals: ReadonlySet<string>;
  showHiddenApprovals: boolean;
  isLoading: boolean;
  /** The allowances are loaded, and their balances and token data are being loaded. */
  isValidating: boolean;
  currentAccountAddress: string | null;
  lastError: string | null;
}

interface ClaimableStore extends ClaimableState {
  /**
   * Never rejects: see `lastError`. If loads overlap, the result of the one started last is kept, and only its failure
   * is reported. An earlier failure goes at once, which shows that a retry runs, unless `isQuiet`.
   */
  fetchApprovals(address: string, isQuiet?: boolean): Promise<void>;
  /** Call this after a claim was sent, as the indexer still lists the allowances for a while. */
  markClaimed(items: readonly ClaimableItem[], transactionId: string): void;
  hideApproval(id: string): Promise<void>;
  unhideApproval(id: string): Promise<void>;
  toggleShowHidden(): void;
  clearError(): void;
  clearCache(): Promise<void>;
}

/** In ms. No claim can still be confirmed after this time. */
const MAX_PENDING_TIME = 30 * 60_000;
/** With the transaction id, as the owner may approve the same token again. */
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

/** The allowances for ARC-200 tokens that other accounts have given to the active account. */
export const useClaimableStore = create<ClaimableStore>((set, get) => {
  let latestLoad = 0;
  /** Results of loads up to this one are ignored. */
  let lastAppliedLoad = 0;
  let hiddenIdsPromise: Promise<void> | undefined;
  /** The claims that were sent, by `keyOf` the allowance. */
  const claims = new Map<string, { transactionId: string; sentAt: number }>();
  let isFollowingClaims = false;
  let unsubscribeDeletion: (() => void) | undefined;

  async function reset(): Promise<void> {
    lastAppliedLoad = latestLoad;
    set(empty);
  }

  function switchAccount(address: string): void {
    beforeWalletDataDeletion(reset);
    unsubscribeDeletion?.();
    unsubscribeDeletion = onAccountRemoved((account, removed) =>
      account.address === address && removed === 'account' ? reset() : undefined,
    );
    lastAppliedLoad = latestLoad;
    set({ ...empty, currentAccountAddress: address });
    hiddenIdsPromise = readHiddenClaims(address).then((hiddenApprovals) => {
      if (get().currentAccountAddress === address) set({ hiddenApprovals });
    });
  }

  /** Removes allowances that were claimed, and marks those whose claim may still be pending as not claimable. */
  async function withoutClaimed(items: ClaimableItem[]): Promise<ClaimableItem[]> {
    const isClaimed = (item: ClaimableItem) =>
      Math.abs(Date.now() - (claims.get(keyOf(item))?.sentAt ?? 0)) < MAX_PENDING_TIME;
    const { readCurrentClaims } = await import('@/services/claims/currentClaims');
    const stillOpen = new Set((await readCurrentClaims(items.filter(isClaimed))).map(keyOf));
    return items.flatMap((item) => {
      if (!isClaimed(item)) return item;
      return stillOpen.has(keyOf(item))
        ? { ...item, isClaimable: false, isWaiting: true as const }
        : [];
    });
  }

  /** What a claim has not brought after all can be claimed again. */
  function followClaims(): void {
    if (isFollowingClaims) return;
    isFollowingClaims = true;
    lateOutcomes.on('corrected', ({ transactionId, address, status }) => {
      if (status !== 'expired') return;
      for (const [key, claim] of claims)
        if (claim.transactionId === transactionId) claims.delete(key);
      if (get().currentAccountAddress === address) void get().fetchApprovals(address);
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
    async fetchApprovals(address, isQuiet = false) {
      if (address !== get().currentAccountAddress) switchAccount(address);
      const load = ++latestLoad;
      const isWanted = () => load > lastAppliedLoad;
      const isLatest = () => load === latestLoad && isWanted();
      set({ isLoading: true, ...(!isQuiet && { lastError: null }) });
      const done = { isLoading: false, isValidating: false };
      try {
        await hiddenIdsPromise;
        const approvals = await readApprovals(address);
        if (isLatest()) set({ approvals, isValidating: true });
        const claimableItems = await withoutClaimed(await describeApprovals(approvals));
        if (!isWanted()) return;
        set({ approvals, claimableItems, lastError: null, ...(isLatest() && done) });
        lastAppliedLoad = load;
      } catch (error) {
        console.error('Failed to fetch claimable tokens:', error);
        const lastError = (error as Error)?.message || 'Failed to fetch approvals';
        if (isLatest()) set({ ...done, lastError });
      }
    },
    markClaimed(items, transactionId) {
      followClaims();
      for (const item of items) claims.set(keyOf(item), { transactionId, sentAt: Date.now() });
    },
    hideApproval: (id) => changeHidden((ids) => ids.add(id)),
    unhideApproval: (id) => changeHidden((ids) => ids.delete(id)),
    toggleShowHidden: () => set({ showHiddenApprovals: !get().showHiddenApprovals }),
    clearError: () => set({ lastError: null }),
    async clearCache() {
      const address = get().currentAccountAddress;
      await reset();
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
