import { useEffect, useEffectEvent, useState } from 'react';

import type { PinPrompt } from '@/screens/messages/shared/usePinPrompt';
import type { OlderMessages } from '@/stores/messages/fetching';
import { useMessagesStore } from '@/stores/messagesStore';

/** Reads a conversation's newest messages, and older ones as the list reaches its end. */
export function useHistory(
  owner: string | undefined,
  friend: string,
  prompt: PinPrompt,
  isEmpty: boolean,
) {
  const [last, setLast] = useState<OlderMessages & { owner: string }>();
  const [isAtEnd, setIsAtEnd] = useState(false);
  const older = last?.owner === owner ? last : undefined;
  // The list may reach its end before the first read has said where to go on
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
    if (!answer) return { hasMore: false, beforeRound };
    setIsAtEnd(true);
    return useMessagesStore.getState().fetchOlderMessages(reader, friend, beforeRound, answer.pin);
  });

  useEffect(() => {
    if (!wantedRound || !owner) return;
    let isCurrent = true;
    void readOlder(wantedRound, owner).then((next) => {
      if (!isCurrent) return;
      setLast({ ...next, owner });
      setIsAtEnd(false);
    });
    return () => {
      isCurrent = false;
    };
  }, [wantedRound, owner]);

  return {
    read,
    hasRead: older !== undefined,
    isLoadingOlder: wantedRound !== undefined,
    hasOlderFailed: older?.hasMore === false && older.beforeRound !== undefined,
    loadOlder: () => setIsAtEnd(true),
    retryOlder() {
      setLast(older && { ...older, hasMore: true });
      setIsAtEnd(true);
    },
  };
}
