import { create } from 'zustand';

import { type ExperimentalFlags, settings } from '@/services/preferences/settings';

interface ExperimentalStore extends ExperimentalFlags {
  setSwapEnabled(enabled: boolean): void;
  setMessagingEnabled(enabled: boolean): void;
}

/** Features that are disabled until the user enables them. */
export const useExperimentalStore = create<ExperimentalStore>()((set, get) => {
  function choose(flags: Partial<ExperimentalFlags>): void {
    set(flags);
    const { swapEnabled, messagingEnabled } = get();
    settings.experimental
      .save({ swapEnabled, messagingEnabled })
      .catch((error) => console.error('Failed to store the experimental features:', error));
  }
  return {
    swapEnabled: false,
    messagingEnabled: false,
    setSwapEnabled: (swapEnabled) => choose({ swapEnabled }),
    setMessagingEnabled: (messagingEnabled) => choose({ messagingEnabled }),
  };
});

/** Called once, when the app starts. Never rejects. */
export async function loadExperimentalFlags(): Promise<void> {
  try {
    useExperimentalStore.setState((await settings.experimental.load()) ?? {});
  } catch (error) {
    console.error('Failed to load the experimental features:', error);
  }
}

export const useIsSwapEnabled = () => useExperimentalStore((state) => state.swapEnabled);
export const useIsMessagingEnabled = () => useExperimentalStore((state) => state.messagingEnabled);
