import { clearCachedKey } from '@/services/keyStore/messagingKeys';
import { clearRegistrationCache } from '@/services/messaging/keyRegistry';
import { clearDecryptedNotes } from '@/services/messaging/reading/decryptNotes';
import { beforeWalletDataDeletion, onAccountRemoved } from '@/services/reset/cleanups';
import { clearDrafts } from './drafts';
import { type MailboxContent, Mailbox } from './Mailbox';

interface Listeners {
  onChange: (owner: string, content: MailboxContent) => void;
  /** Called when the messages of an account, or without an owner of all accounts, are no longer in memory. */
  onClear: (owner?: string) => void;
}

/** Returns a function that opens an account's mailbox. Clears everything in memory about accounts that are deleted. */
export function mailboxes({ onChange, onClear }: Listeners): (owner: string) => Mailbox {
  const open = new Map<string, Mailbox>();
  let isListening = false;

  function clearKey(owner?: string): void {
    clearCachedKey(owner);
    clearDecryptedNotes(owner);
  }

  async function clear(owner?: string): Promise<void> {
    const closing = [...open.values()].filter((mailbox) => !owner || mailbox.owner === owner);
    for (const mailbox of closing) open.delete(mailbox.owner);
    clearKey(owner);
    clearDrafts(owner);
    if (!owner) clearRegistrationCache();
    onClear(owner);
    await Promise.all(closing.map((mailbox) => mailbox.close()));
  }

  return (owner) => {
    if (!isListening) {
      isListening = true;
      beforeWalletDataDeletion(() => clear());
      onAccountRemoved(({ address }, removed) =>
        (removed === 'account' ? clear : clearKey)(address),
      );
    }
    const mailbox = open.get(owner) ?? new Mailbox(owner, (content) => onChange(owner, content));
    open.set(owner, mailbox);
    return mailbox;
  };
}
