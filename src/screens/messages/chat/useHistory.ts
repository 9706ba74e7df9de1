import { useEffect, useEffectEvent, useState } from 'react';

import type { PinPrompt } from '@/screens/messages/shared/usePinPrompt';
import type { OlderMessages } from '@/stores/messages/fetching';
import { useMessagesStore, useThread } from '@/stores/messagesStore';
import { useActiveAccount } from '@/stores/walletStore';

/** Reads a conversation's newest messages, and older ones as the list reaches its end. */
export function useHistory(friend: string, prompt: PinPrompt) {
  const owner = useActiveAccount()?.address;
  const isEmpty = !useThread(friend)?.messages.length;
  const [last, setLast] = useState<OlderMessages & { owner: string }>();
  // Counted, since the list may reach its end again, or for the first time, while a read is under way
  const [ends, setEnds] = useState({ reached: 0, served: 0 });
  const isAtEnd = ends.reached > ends.served;
  const older = last?.owner === owner ? last : undefined;
  const wantedRound = (isAtEnd || isEmpty) && older?.hasMore ? older.beforeRound : undefined;

  async function read(reader: string, isCurrent = () => true): Promise<void> {
    const answer = await prompt.askToRead(reader);
    if (!isCurrent()) return;
    const { fetchThreadMessages, checkKeyRegistration } = useMessagesStore.getState();
    // Also after a cancel: the refusal that follows is what offers another try
    setLast({ ...(await fetchThreadMessages(reader, friend, answer?.pin)), owner: reader });
    await checkKeyRegistration(reader); // now with the account's own key to compare
  }

  const readOlder = useEffectEvent(async (beforeRound: number, reader: string) => {
    const answer = await prompt.askToRead(reader);
    const { fetchOlderMessages } = useMessagesStore.getState();
    const next = answer
      ? await fetchOlderMessages(reader, friend, beforeRound, answer.pin)
      : { hasMore: false, beforeRound };
    return { next, served: ends.reached };
  });

  useEffect(() => {
    if (!wantedRound || !owner) return;
    void readOlder(wantedRound, owner).then(({ next, served }) => {
      setLast((now) => (now?.owner === owner ? { ...next, owner } : now));
      setEnds((now) => ({ ...now, served }));
    });
  }, [wantedRound, owner]);

  const loadOlder = () => setEnds((now) => ({ ...now, reached: now.reached + 1 }));

  return {
    read,
    hasRead: older !== undefined,
    isLoadingOlder: wantedRound !== undefined,
    hasOlderFailed: older?.hasMore === false && older.beforeRound !== undefined,
    loadOlder,
    retryOlder() {
      setLast(older && { ...older, hasMore: true });
      loadOlder();
    },
  };
}
