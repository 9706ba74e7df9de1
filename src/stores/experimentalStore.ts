import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';

import { appStorage } from '@/platform/storage/appStorage';

export interface ExperimentalFlags {
  swapEnabled: boolean;
  messagingEnabled: boolean;
}

interface ExperimentalStore extends ExperimentalFlags {
  setSwapEnabled(enabled: boolean): void;
  setMessagingEnabled(enabled: boolean): void;
}

const flagsOf = (record?: Partial<ExperimentalFlags>): ExperimentalFlags => ({
  swapEnabled: record?.swapEnabled === true,
  messagingEnabled: record?.messagingEnabled === true,
});

/** Features that stay off until the user switches them on. The backup knows the stored record too. */
export const useExperimentalStore = create<ExperimentalStore>()(
  persist(
    (set) => ({
      ...flagsOf(),
      setSwapEnabled: (swapEnabled) => set({ swapEnabled }),
      setMessagingEnabled: (messagingEnabled) => set({ messagingEnabled }),
    }),
    {
      name: 'experimental-features',
      version: 0,
      storage: createJSONStorage(() => appStorage),
      partialize: (state) => flagsOf(state),
      merge: (stored, state) => ({ ...state, ...flagsOf(stored as Partial<ExperimentalFlags>) }),
      skipHydration: true,
    },
  ),
);

/** Reads what the user chose; the app does so once when it starts. */
export async function loadExperimentalFlags(): Promise<void> {
  await useExperimentalStore.persist.rehydrate();
}

export const useIsSwapEnabled = () => useExperimentalStore((state) => state.swapEnabled);
export const useIsMessagingEnabled = () => useExperimentalStore((state) => state.messagingEnabled);
