import { clearCachedKey } from '@/services/keyStore/messagingKeys';
import { clearRegistrationCache } from '@/services/messaging/keyRegistry';
import { clearDecryptedNotes } from '@/services/messaging/reading/decryptNotes';
import { beforeWalletDataDeletion, onAccountRemoved } from '@/services/reset/cleanups';
import { clearDrafts } from './drafts';
import { type MailboxContent, Mailbox } from './Mailbox';

interface Listeners {
  onChange: (owner: string, mail: MailboxContent) => void;
  /** Without an owner: everybody's. */
  onForgotten: (owner?: string) => void;
}

/** Gives each account's mailbox, and lets go of all that is known of an account when it leaves the wallet. */
export function mailboxes({ onChange, onForgotten }: Listeners): (owner: string) => Mailbox {
  const open = new Map<string, Mailbox>();
  let isListening = false;

  function forgetKey(owner?: string): void {
    clearCachedKey(owner);
    clearDecryptedNotes(owner);
  }

  async function forget(owner?: string): Promise<void> {
    const gone = [...open.values()].filter((mailbox) => !owner || mailbox.owner === owner);
    for (const mailbox of gone) open.delete(mailbox.owner);
    forgetKey(owner);
    clearDrafts(owner);
    if (!owner) clearRegistrationCache();
    onForgotten(owner);
    await Promise.all(gone.map((mailbox) => mailbox.close()));
  }

  return (owner) => {
    if (!isListening) {
      isListening = true;
      beforeWalletDataDeletion(() => forget());
      onAccountRemoved(({ address }, removed) =>
        (removed === 'account' ? forget : forgetKey)(address),
      );
    }
    const mailbox = open.get(owner) ?? new Mailbox(owner, (mail) => onChange(owner, mail));
    open.set(owner, mailbox);
    return mailbox;
  };
}
