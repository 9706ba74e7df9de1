import { useEffect, useState } from 'react';

import {
  useIsMessagingActive,
  useMessagingAccount,
} from '@/screens/messages/shared/useMessagingAccount';
import { usePinPrompt } from '@/screens/messages/shared/usePinPrompt';
import { useRegistration } from '@/screens/messages/shared/useRegistration';
import { useMessagesStore } from '@/stores/messagesStore';

/** Loads the active account's conversations, and polls for new messages while the inbox has the focus. */
export function useInbox() {
  const prompt = usePinPrompt();
  const isActive = useIsMessagingActive();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [loadedOwner, setLoadedOwner] = useState<string>();

  async function load(owner: string, pin?: string, asksChain = false): Promise<void> {
    await useMessagesStore.getState().fetchAllThreads(owner, pin, asksChain);
    setLoadedOwner(owner);
  }

  const account = useMessagingAccount(async (status) => {
    if (!status.isRegistered || !status.canRead) return;
    const result = await prompt.askIfNeeded(status.address);
    // Also after a cancelled prompt: loading then fails, and the screen shows a notice with a retry button
    if (status.isCurrent()) await load(status.address, result?.pin);
  });
  const { address, ability, isRegistered } = account;
  const registration = useRegistration(address, prompt, (owner) => {
    if (useMessagesStore.getState().currentUserAddress === owner) void load(owner);
  });

  const canLoad = isRegistered === true && ability?.canRead === true;
  useEffect(() => {
    if (!isActive || !canLoad || !address) return;
    const { startPolling, stopPolling } = useMessagesStore.getState();
    startPolling(address);
    return stopPolling;
  }, [isActive, canLoad, address]);

  async function refresh(): Promise<void> {
    if (!address) return;
    if (!isRegistered) return account.reload();
    setIsRefreshing(true);
    const result = await prompt.askIfNeeded(address);
    if (result) await load(address, result.pin, true);
    setIsRefreshing(false);
  }

  return {
    ...registration,
    ...account,
    isFirstLoad: canLoad && loadedOwner !== address,
    isRefreshing,
    refresh,
    pinModal: prompt.modal,
  };
}
