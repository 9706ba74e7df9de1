import { useEffect, useEffectEvent, useState } from 'react';

import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { useVisibility } from '@/components/hooks/useVisibility';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { findMessagingAbility, type MessagingAbility } from '@/services/messaging/ability';
import { getCachedKeyPair } from '@/services/keyStore/messagingKeys';
import { MessagesLockedError } from '@/services/messaging/storage/MessageCipher';
import { AuthenticationRequiredError } from '@/services/model/errors';
import { useIsMessagingEnabled } from '@/stores/experimentalStore';
import { useFriendsStore } from '@/stores/friendsStore';
import { UnreadableMessagesError } from '@/stores/messages/Mailbox';
import { useMessagesStore } from '@/stores/messagesStore';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import { findCause } from '@/utils/errors/errorCauses';

export interface MessagingStatus extends MessagingAbility {
  address: string;
  /** Undefined if it could not be loaded. */
  isRegistered?: boolean;
  /** Returns false after the screen was left or locked, or another account was selected. */
  isCurrent: () => boolean;
}

/**
 * While this is false, no messages are loaded and no PIN is requested. It stays true while the system's biometric
 * prompt covers the app.
 */
export function useIsMessagingActive(): boolean {
  const { isFocused, isLocked } = useVisibility();
  return useIsMessagingEnabled() && isFocused && !isLocked;
}

/**
 * Finds out whether the active account can read and send messages, again each time the screen gets the focus, and then
 * calls `onLoaded`. Until then, the last result is returned. Closes the screen when messaging is disabled.
 */
export function useMessagingAccount(onLoaded: (status: MessagingStatus) => void) {
  const close = useEffectEvent(useCloseScreen());
  const isEnabled = useIsMessagingEnabled();
  const isActive = useIsMessagingActive();
  const account = useActiveAccount();
  const address = account?.address;
  // The signer depends on the accounts' types. Their records as a whole change too often to depend on them
  const accountTypes = useAccounts()
    .map(({ type }) => type)
    .join();
  const [last, setLast] = useState<MessagingStatus>();
  const [attempt, setAttempt] = useState(0);
  const isRegistered = useMessagesStore((state) => state.isKeyRegistered);

  useEffect(() => {
    if (!isEnabled) close();
  }, [isEnabled]);

  const notifyLoaded = useEffectEvent(onLoaded);
  const findAbility = useEffectEvent(() => findMessagingAbility(account!));

  useEffect(() => {
    if (!isActive || !address) return;
    let isCurrent = true;
    const friends = useFriendsStore.getState();
    if (!friends.isInitialized) void friends.initialize();
    const { initialize, showAccount, checkKeyRegistration } = useMessagesStore.getState();
    initialize();
    void Promise.all([findAbility(), showAccount(address)]).then(async ([ability]) => {
      const isRegistered = !ability.isLedger && (await checkKeyRegistration(address));
      if (!isCurrent) return;
      const status = { ...ability, address, isRegistered, isCurrent: () => isCurrent };
      setLast(status);
      notifyLoaded(status);
    });
    return () => {
      isCurrent = false;
    };
  }, [isActive, address, accountTypes, attempt]);

  const isShown = useMessagesStore((state) => state.currentUserAddress === address);
  const lastError = useMessagesStore((state) => state.lastError);
  const hasThreads = useMessagesStore((state) => state.threads.size > 0) && isShown;
  const ability: MessagingAbility | undefined =
    isShown && last?.address === address ? last : undefined;
  const isUnknown = ability !== undefined && !ability.isLedger && isRegistered === undefined;
  function retry(): void {
    // Without its key, `onLoaded` would ask for the PIN, which must not happen by itself
    if (last?.isCurrent() && getCachedKeyPair(last.address)) setAttempt(attempt + 1);
  }
  useRegularRetry(isUnknown ? retry : undefined);
  return {
    address,
    isShown,
    hasThreads,
    /** Undefined until it has loaded for this account. */
    ability,
    /** Also undefined if it could not be loaded. */
    isRegistered: ability && isRegistered,
    /** A text for the user. The shown messages may then be incomplete. */
    failure:
      lastError !== undefined
        ? describeError(lastError)
        : isUnknown
          ? loadFailureText(hasThreads)
          : undefined,
    reload() {
      setLast(undefined);
      setAttempt(attempt + 1);
    },
  };
}

const loadFailureText = (hasThreads: boolean) =>
  hasThreads
    ? 'New messages could not be loaded.'
    : 'Your messaging status could not be loaded. Check your connection.';

/** The error can also be a PIN prompt that the user has cancelled. */
function describeError(error: Error): string {
  const unreadable = findCause(error, UnreadableMessagesError);
  if (unreadable) return unreadable.message;
  const needsKey =
    findCause(error, AuthenticationRequiredError) ?? findCause(error, MessagesLockedError);
  return needsKey ? 'Authenticate to read new messages.' : loadFailureText(true);
}
