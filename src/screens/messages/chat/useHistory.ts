import { useEffect, useEffectEvent, useState } from 'react';

import type { PinPrompt } from '@/screens/messages/shared/usePinPrompt';
import type { OlderMessages } from '@/stores/messages/fetching';
import { useMessagesStore, useThread } from '@/stores/messagesStore';
import { useActiveAccount } from '@/stores/walletStore';

/** Loads a conversation's newest messages, and older ones when the list is scrolled to its end. */
export function useHistory(friend: string, prompt: PinPrompt) {
  const owner = useActiveAccount()?.address;
  const isEmpty = !useThread(friend)?.messages.length;
  const [last, setLast] = useState<OlderMessages & { owner: string }>();
  // Requests for older messages are counted, because another one can follow while messages are loading
  const [requests, setRequests] = useState({ made: 0, completed: 0 });
  const isRequested = requests.made > requests.completed;
  const older = last?.owner === owner ? last : undefined;
  const loadingRound = (isRequested || isEmpty) && older?.hasMore ? older.beforeRound : undefined;

  async function loadNewest(account: string, isCurrent = () => true): Promise<void> {
    const result = await prompt.askIfNeeded(account);
    if (!isCurrent()) return;
    const { fetchThreadMessages, fetchNewMessages, checkKeyRegistration } =
      useMessagesStore.getState();
    // Also after a cancelled prompt: loading then fails, and the screen shows a notice with a retry button
    setLast({ ...(await fetchThreadMessages(account, friend, result?.pin)), owner: account });
    void fetchNewMessages(account); // only those of the others show which messages may be copies
    await checkKeyRegistration(account); // again, as the registered key can now be compared with the account's own
  }

  const fetchOlder = useEffectEvent(async (beforeRound: number, account: string) => {
    const result = await prompt.askIfNeeded(account);
    const { fetchOlderMessages } = useMessagesStore.getState();
    const next = result
      ? await fetchOlderMessages(account, friend, beforeRound, result.pin)
      : { hasMore: false, beforeRound };
    return { next, completed: requests.made };
  });

  useEffect(() => {
    if (!loadingRound || !owner) return;
    void fetchOlder(loadingRound, owner).then(({ next, completed }) => {
      setLast((now) => (now?.owner === owner ? { ...next, owner } : now));
      setRequests((now) => ({ ...now, completed }));
    });
  }, [loadingRound, owner]);

  const loadOlder = () => setRequests((now) => ({ ...now, made: now.made + 1 }));

  return {
    loadNewest,
    hasLoaded: older !== undefined,
    isLoadingOlder: loadingRound !== undefined,
    hasOlderFailed: older?.hasMore === false && older.beforeRound !== undefined,
    loadOlder,
    retryOlder() {
      setLast(older && { ...older, hasMore: true });
      loadOlder();
    },
  };
}
