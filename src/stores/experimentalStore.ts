import { create } from 'zustand';
import { createJSONStorage, persist } from 'zustand/middleware';

import { appStorage } from '../platform/appStorage';

export interface ExperimentalFlags {
  swapEnabled: boolean;
  messagingEnabled: boolean;
}

interface ExperimentalStore extends ExperimentalFlags {
  setSwapEnabled(enabled: boolean): void;
  setMessagingEnabled(enabled: boolean): void;
}

/** Features that stay off until the user switches them on. The backup reads the stored record too. */
export const useExperimentalStore = create<ExperimentalStore>()(
  persist(
    (set) => ({
      swapEnabled: false,
      messagingEnabled: false,
      setSwapEnabled: (swapEnabled) => set({ swapEnabled }),
      setMessagingEnabled: (messagingEnabled) => set({ messagingEnabled }),
    }),
    {
      name: 'experimental-features',
      version: 0,
      storage: createJSONStorage(() => appStorage),
      partialize: ({ swapEnabled, messagingEnabled }) => ({ swapEnabled, messagingEnabled }),
    },
  ),
);

export const useIsSwapEnabled = () => useExperimentalStore((state) => state.swapEnabled);
export const useIsMessagingEnabled = () => useExperimentalStore((state) => state.messagingEnabled);
