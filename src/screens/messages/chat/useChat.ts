import { useEffect, useEffectEvent, useMemo, useState } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { pushService } from '@/platform/push/pushService';
import { onForeground } from '@/platform/runtime/foreground';
import {
  useIsMessagingActive,
  useMessagingAccount,
} from '@/screens/messages/shared/useMessagingAccount';
import { usePinPrompt } from '@/screens/messages/shared/usePinPrompt';
import { useRegistration } from '@/screens/messages/shared/useRegistration';
import { findMessagingKey } from '@/services/messaging/keyRegistry';
import { accountName } from '@/services/network/names/accountName';
import { useDraft } from '@/stores/messages/drafts';
import type { LocalMessage } from '@/stores/messages/localMessages';
import { findCopies } from '@/stores/messages/threads';
import { useMessagesStore, useThread } from '@/stores/messagesStore';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import { useHistory } from './useHistory';
import { useMessageDelivery } from './useMessageDelivery';
import { checkFriendName, useMovedName } from './useMovedName';

const POLLING_INTERVAL = 10_000;
const noMessages: LocalMessage[] = [];
const noCopies: ReadonlySet<string> = new Set();

/** The conversation between the active account and one address. */
export function useChat(friend: string) {
  const prompt = usePinPrompt();
  const isActive = useIsMessagingActive();
  const [hasFriendKey, setHasFriendKey] = useState<boolean | 'unknown'>();
  const history = useHistory(friend, prompt);

  const account = useMessagingAccount(async (status) => {
    const keyLookup = findMessagingKey(friend).then(Boolean, () => 'unknown' as const);
    // Sending stays disabled until it is known whether the friend's name still belongs to this address
    void Promise.all([keyLookup, checkFriendName(friend)]).then(
      ([hasKey]) => status.isCurrent() && setHasFriendKey(hasKey),
    );
    // Without a key the account can't have received messages, so there is no reason to ask for the PIN
    if (status.canRead && status.isRegistered)
      await history.loadNewest(status.address, status.isCurrent);
  });
  const { address, ability, isRegistered } = account;
  const storedThread = useThread(friend);
  const thread = account.isShown ? storedThread : undefined;
  const messages = thread?.messages ?? noMessages;
  const threads = useMessagesStore((state) => state.threads);
  const copies = useMemo(
    () => (thread ? findCopies(thread, threads) : noCopies),
    [thread, threads],
  );

  // Polls too, because notifications may be disabled, and there is none when the friend registers a key
  const checkForNews = useEffectEvent(() => {
    if (address && history.hasLoaded) void useMessagesStore.getState().fetchNewMessages(address);
    if (hasFriendKey === false || hasFriendKey === 'unknown')
      findMessagingKey(friend).then(
        async (key) => {
          if (hasFriendKey === 'unknown') await checkFriendName(friend); // it was lost, too
          setHasFriendKey(key !== undefined);
        },
        (error) => console.warn('[Chat] Failed to look up the key of a friend:', error),
      );
  });
  useEffect(() => {
    if (!isActive) return;
    const timer = setInterval(() => checkForNews(), POLLING_INTERVAL);
    const stops = [
      () => clearInterval(timer),
      onForeground(() => checkForNews()),
      pushService.onReceived(({ data }) => data?.sender === friend && checkForNews()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [isActive, friend]);

  const needsRegistration = ability?.canWrite === true && isRegistered === false;

  // Messages are marked as read only while the newest one is visible and the app is in the foreground
  const [isNewestVisible, setIsNewestVisible] = useState(true);
  const hasUnread = thread !== undefined && thread.unreadCount > 0;
  const hasSeenUnread = useVisibility().isVisible && isNewestVisible && hasUnread;
  useEffect(() => {
    if (hasSeenUnread && address)
      void useMessagesStore.getState().markThreadAsRead(address, friend);
  }, [hasSeenUnread, address, friend]);

  const { movedName, keepAddress } = useMovedName(friend);
  const sender = useActiveAccount();
  const hasSeveralAccounts = useAccounts().length > 1;

  return {
    ...useMessageDelivery(address, friend, prompt),
    ...useRegistration(address, prompt, (owner) => {
      if (useMessagesStore.getState().currentUserAddress === owner) void history.loadNewest(owner);
    }),
    draft: useDraft(address ?? '', friend),
    senderName: sender && hasSeveralAccounts ? accountName(sender) : undefined,
    movedName,
    keepAddress,
    messages,
    copies,
    hasUnread,
    isNewestVisible,
    setIsNewestVisible,
    history,
    ability,
    hasFriendKey,
    reloadStatus() {
      setHasFriendKey(undefined);
      account.reload();
    },
    isFirstLoad: !ability || (ability.canRead && isRegistered === true && !history.hasLoaded),
    /** False after a failed load, because there may be messages then. */
    isEmpty: messages.length === 0 && !account.failure,
    needsRegistration,
    canSend:
      ability?.canWrite === true && isRegistered === true && hasFriendKey === true && !movedName,
    // An unknown key has a notice of its own. It comes from the same services, so both have the same cause
    failure: needsRegistration || hasFriendKey === 'unknown' ? undefined : account.failure,
    reloadMessages() {
      if (!isRegistered) account.reload();
      else if (address) void history.loadNewest(address);
    },
    pinModal: prompt.modal,
  };
}
