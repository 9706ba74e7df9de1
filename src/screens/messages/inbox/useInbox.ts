import { useEffect, useState } from 'react';

import { useMayRead, useMessagingAccount } from '@/screens/messages/shared/useMessagingAccount';
import { usePinPrompt } from '@/screens/messages/shared/usePinPrompt';
import { useRegistration } from '@/screens/messages/shared/useRegistration';
import { useMessagesStore } from '@/stores/messagesStore';

/** Keeps the active account's conversations fresh while the inbox is in front. */
export function useInbox() {
  const prompt = usePinPrompt();
  const mayRead = useMayRead();
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [readFor, setReadFor] = useState<string>();

  async function read(owner: string, pin?: string): Promise<void> {
    await useMessagesStore.getState().fetchAllThreads(owner, pin);
    setReadFor(owner);
  }

  const account = useMessagingAccount(async (visit) => {
    if (!visit.isRegistered || !visit.canRead) return;
    const answer = await prompt.askToRead(visit.address);
    // Also after a cancel: the refusal that follows is what offers another try
    if (visit.isCurrent()) await read(visit.address, answer?.pin);
  });
  const { address, ability, isRegistered } = account;
  const registration = useRegistration(address, prompt, (owner) => {
    if (useMessagesStore.getState().currentUserAddress === owner) void read(owner);
  });

  const reads = isRegistered === true && ability?.canRead === true;
  useEffect(() => {
    if (!mayRead || !reads || !address) return;
    const { startPolling, stopPolling } = useMessagesStore.getState();
    startPolling(address);
    return stopPolling;
  }, [mayRead, reads, address]);

  async function refresh(): Promise<void> {
    if (!address) return;
    if (!isRegistered) return account.lookAgain();
    setIsRefreshing(true);
    const answer = await prompt.askToRead(address);
    if (answer) await read(address, answer.pin);
    setIsRefreshing(false);
  }

  return {
    ...registration,
    ...account,
    isFirstRead: reads && readFor !== address,
    isRefreshing,
    refresh,
    pinModal: prompt.modal,
  };
}
