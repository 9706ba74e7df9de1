import { useEffect, useEffectEvent, useState } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { pushService } from '@/platform/push/pushService';
import { onForeground } from '@/platform/runtime/foreground';
import { useMayRead, useMessagingAccount } from '@/screens/messages/shared/useMessagingAccount';
import { usePinPrompt } from '@/screens/messages/shared/usePinPrompt';
import { useRegistration } from '@/screens/messages/shared/useRegistration';
import { findMessagingKey, isMessagingKeyRegistered } from '@/services/messaging/keyRegistry';
import { accountName } from '@/services/network/names/accountName';
import { useDraft } from '@/stores/messages/drafts';
import type { LocalMessage } from '@/stores/messages/localMessages';
import { useMessagesStore, useThread } from '@/stores/messagesStore';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import { useHistory } from './useHistory';
import { checkName, useMovedName } from './useMovedName';
import { useSending } from './useSending';

const CATCH_UP_INTERVAL = 10_000;
const noMessages: LocalMessage[] = [];

/** The conversation between the active account and one address. */
export function useChat(friend: string) {
  const prompt = usePinPrompt();
  const mayRead = useMayRead();
  const [hasFriendKey, setHasFriendKey] = useState<boolean | 'unknown'>();
  const history = useHistory(friend, prompt);

  const account = useMessagingAccount(async (visit) => {
    const lookUp = findMessagingKey(friend).then(Boolean, () => 'unknown' as const);
    // Nothing can be written before it is known whether the friend's name is still theirs
    void Promise.all([lookUp, checkName(friend)]).then(
      ([has]) => visit.isCurrent() && setHasFriendKey(has),
    );
    // Nobody can have written to an account without a key, so there is nothing to ask the PIN for
    if (visit.canRead && visit.isRegistered) await history.read(visit.address, visit.isCurrent);
  });
  const { address, ability, isRegistered } = account;
  const held = useThread(friend);
  const thread = account.isShown ? held : undefined;
  const messages = thread?.messages ?? noMessages;

  // Whoever allows no notifications has to see the answers too, and that the friend has joined
  const catchUp = useEffectEvent(() => {
    if (address && history.hasRead) void useMessagesStore.getState().fetchNewMessages(address);
    if (hasFriendKey === false)
      void isMessagingKeyRegistered(friend).then((has) => has && setHasFriendKey(true));
  });
  useEffect(() => {
    if (!mayRead) return;
    const timer = setInterval(() => catchUp(), CATCH_UP_INTERVAL);
    const stops = [
      () => clearInterval(timer),
      onForeground(() => catchUp()),
      pushService.onReceived(({ data }) => data?.sender === friend && catchUp()),
    ];
    return () => stops.forEach((stop) => stop());
  }, [mayRead, friend]);

  const needsRegistration = ability?.canWrite === true && isRegistered === false;

  // Read is what somebody has seen: not further down the list, nor while the app is away
  const [seesNewest, setSeesNewest] = useState(true);
  const hasUnread = thread !== undefined && thread.unreadCount > 0;
  const isSeen = useVisibility().isVisible && seesNewest && hasUnread;
  useEffect(() => {
    if (isSeen && address) void useMessagesStore.getState().markThreadAsRead(address, friend);
  }, [isSeen, address, friend]);

  const moved = useMovedName(friend);
  const writer = useActiveAccount();
  const hasOthers = useAccounts().length > 1;

  return {
    ...useSending(address, friend, prompt),
    ...useRegistration(address, prompt, (owner) => {
      if (useMessagesStore.getState().currentUserAddress === owner) void history.read(owner);
    }),
    draft: useDraft(address ?? '', friend),
    from: writer && hasOthers ? accountName(writer) : undefined,
    ...moved,
    messages,
    hasUnread,
    seesNewest,
    setSeesNewest,
    history,
    ability,
    hasFriendKey,
    lookAgain() {
      setHasFriendKey(undefined);
      account.lookAgain();
    },
    isFirstRead: !ability || (ability.canRead && isRegistered === true && !history.hasRead),
    /** Known to be, which a failed read doesn't tell. */
    isEmpty: messages.length === 0 && !account.failure,
    needsRegistration,
    canSend:
      ability?.canWrite === true && isRegistered === true && hasFriendKey === true && !moved.moved,
    // One notice is enough: the friend's key comes from the same services
    failure: needsRegistration || hasFriendKey === 'unknown' ? undefined : account.failure,
    readAgain() {
      if (!isRegistered) account.lookAgain();
      else if (address) void history.read(address);
    },
    pinModal: prompt.modal,
  };
}
