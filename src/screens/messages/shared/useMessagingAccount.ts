import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';

import { useVisibility } from '@/components/hooks/useVisibility';
import { findMessagingAbility, type MessagingAbility } from '@/services/messaging/ability';
import { MessagesLockedError } from '@/services/messaging/storage/MessageCipher';
import { AuthenticationRequiredError } from '@/services/model/errors';
import { useIsMessagingEnabled } from '@/stores/experimentalStore';
import { useFriendsStore } from '@/stores/friendsStore';
import { UnreadableMessagesError } from '@/stores/messages/Mailbox';
import { useMessagesStore } from '@/stores/messagesStore';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import { findCause } from '@/utils/errors/errorCauses';

export interface Visit extends MessagingAbility {
  address: string;
  /** Absent when it could not be told. */
  isRegistered?: boolean;
  /** False once the screen was left or locked, or another account chosen. */
  isCurrent: () => boolean;
}

/**
 * Nothing is read and nobody is asked while this is false. The system's prompt for a finger, above the app for a
 * moment, belongs to the asking.
 */
export function useMayRead(): boolean {
  const { isFocused, isLocked } = useVisibility();
  return useIsMessagingEnabled() && isFocused && !isLocked;
}

/**
 * What the active account can do with messages, found out anew each time the screen comes to the front;
 * meanwhile the last answer stands. The screen goes back when messaging is switched off.
 */
export function useMessagingAccount(onVisit: (visit: Visit) => void) {
  const navigation = useNavigation();
  const isEnabled = useIsMessagingEnabled();
  const mayRead = useMayRead();
  const account = useActiveAccount();
  const address = account?.address;
  // Who signs follows from these; a record's other fields change all the time
  const kinds = useAccounts()
    .map(({ type }) => type)
    .join();
  const [last, setLast] = useState<Visit>();
  const [attempt, setAttempt] = useState(0);
  const isRegistered = useMessagesStore((state) => state.isKeyRegistered);

  useEffect(() => {
    if (!isEnabled) navigation.goBack();
  }, [isEnabled, navigation]);

  const tell = useEffectEvent(onVisit);
  const findAbility = useEffectEvent(() => findMessagingAbility(account!));

  useEffect(() => {
    if (!mayRead || !address) return;
    let isCurrent = true;
    const friends = useFriendsStore.getState();
    if (!friends.isInitialized) void friends.initialize();
    const { initialize, showAccount, checkKeyRegistration } = useMessagesStore.getState();
    initialize();
    void Promise.all([findAbility(), showAccount(address)]).then(async ([ability]) => {
      const isRegistered = !ability.isLedger && (await checkKeyRegistration(address));
      if (!isCurrent) return;
      const visit = { ...ability, address, isRegistered, isCurrent: () => isCurrent };
      setLast(visit);
      tell(visit);
    });
    return () => {
      isCurrent = false;
    };
  }, [mayRead, address, kinds, attempt]);

  const isShown = useMessagesStore((state) => state.currentUserAddress === address);
  const lastError = useMessagesStore((state) => state.lastError);
  const hasThreads = useMessagesStore((state) => state.threads.size > 0) && isShown;
  const ability: MessagingAbility | undefined =
    isShown && last?.address === address ? last : undefined;
  const isUnknown = ability !== undefined && !ability.isLedger && isRegistered === undefined;
  return {
    address,
    isShown,
    hasThreads,
    /** Absent until the first answer for this account. */
    ability,
    /** Also absent when it could not be told. */
    isRegistered: ability && isRegistered,
    /** For people: why what is shown may not be all. */
    failure:
      lastError !== undefined ? explain(lastError) : isUnknown ? unloaded(hasThreads) : undefined,
    lookAgain() {
      setLast(undefined);
      setAttempt(attempt + 1);
    },
  };
}

const unloaded = (hasThreads: boolean) =>
  hasThreads
    ? 'New messages could not be loaded.'
    : 'Your messaging status could not be loaded. Check your connection.';

/** A read whose PIN was not given counts as failed too. */
function explain(failure: Error): string {
  const unreadable = findCause(failure, UnreadableMessagesError);
  if (unreadable) return unreadable.message;
  const needsKey =
    findCause(failure, AuthenticationRequiredError) ?? findCause(failure, MessagesLockedError);
  return needsKey ? 'Authenticate to read new messages.' : unloaded(true);
}
