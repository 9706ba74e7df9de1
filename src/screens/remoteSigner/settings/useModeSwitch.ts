import { useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { reloadApp } from '@/platform/runtime/reloadApp';
import type { AppMode } from '@/services/signer/types';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { unlessStorageFull } from '@/utils/errors/StorageFull';

const UNREGISTER_TIMEOUT_MS = 5_000;

const consequences: Record<AppMode, string> = {
  signer:
    'Switching to Signer Mode will restart the app. Network services will be disabled for enhanced security.',
  wallet:
    'Switching to Wallet Mode will restart the app. Network services will be enabled for full functionality.',
};

/** A new signer phone is unregistered from push notifications now, because it will be offline after the restart. */
async function switchMode(mode: AppMode): Promise<void> {
  await useRemoteSignerStore.getState().setAppMode(mode);
  if (mode === 'wallet') return;
  const { notificationService } = await import('@/services/notifications/notificationService');
  await withTimeLimit(notificationService.unregisterDevice(), UNREGISTER_TIMEOUT_MS);
}

/** Switches between wallet and signer mode, which restarts the app. */
export function useModeSwitch() {
  const { isBusy, run } = useOneAtATime();
  const [isSettingUp, setIsSettingUp] = useState(false);

  const restartAfter = (prepare: () => Promise<void>, failure: string) =>
    run(async () => {
      try {
        await prepare();
        await reloadApp();
        return true;
      } catch (error) {
        console.error('Failed to change the app mode:', error);
        showDialog('Error', unlessStorageFull(error, failure));
        return false;
      }
    });

  return {
    isBusy,
    isSettingUp,
    cancelSetUp: () => setIsSettingUp(false),

    choose(mode: AppMode) {
      const { appMode, signerConfig } = useRemoteSignerStore.getState();
      if (mode === appMode) return;
      if (mode === 'signer' && !signerConfig) {
        setIsSettingUp(true);
        return;
      }
      const restart = () =>
        restartAfter(() => switchMode(mode), 'Failed to switch mode. Please try again.');
      showDialog('Restart Required', consequences[mode], [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Restart', onPress: restart },
      ]);
    },

    setUp(deviceName: string) {
      const { initializeSignerConfig } = useRemoteSignerStore.getState();
      return restartAfter(async () => {
        await initializeSignerConfig(deviceName);
        await switchMode('signer');
        setIsSettingUp(false);
      }, 'Failed to set up signer mode. Please try again.');
    },
  };
}
