import { secureStorage } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import { wasWalletRebuilt } from '@/services/accounts/record/damagedWallet';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { taskQueue } from '@/utils/async/taskQueue';

const KEY_PREFIX = '@messages/';

/**
 * The keys of an account's stored messages. `textKey` is in the secure store and holds the key that decrypts the
 * others.
 */
export const getStorageKeys = (owner: string) =>
  ({
    threads: `${KEY_PREFIX}${owner}`,
    hidden: `${KEY_PREFIX}hidden/${owner}`,
    round: `${KEY_PREFIX}round/${owner}`,
    textKey: `zun_message_texts_${owner}`,
  }) as const;

/** The key of a pack of old messages, which are not in `threads`. `index` starts at 0. */
export const packKey = (owner: string, index: number) =>
  `${KEY_PREFIX}pack${index}/${owner}` as const;

const getOwner = (key: string) => key.slice(key.lastIndexOf('/') + 1);
const readAllKeys = async () =>
  (await generalStorage.getAllKeys()).filter((key) => key.startsWith(KEY_PREFIX));

/**
 * Use it for everything that reads or writes stored messages, so that no write restores messages after their deletion.
 */
export const runExclusive = taskQueue();

export function deleteMessages(owner: string): Promise<void> {
  return runExclusive(async () => {
    // First: as long as the other keys exist, an interrupted deletion can be completed later
    await secureStorage.deleteItem(getStorageKeys(owner).textKey);
    const keys = await readAllKeys();
    await generalStorage.multiRemove(keys.filter((key) => getOwner(key) === owner));
  });
}

/** A warning for the dialog before an account is deleted. Empty if it has no messages. */
export async function describeMessageLoss(owner: string): Promise<string> {
  return (await hasMessages(owner))
    ? '\n\nIts messages are deleted from this phone too, and those that it has sent can never be read again.'
    : '';
}

/** True if that can't be found out. */
export async function hasMessages(owner: string): Promise<boolean> {
  const text = await generalStorage.getItem(getStorageKeys(owner).threads).catch(() => undefined);
  return text !== null && text !== '{}';
}

/** The addresses with stored messages, including accounts that are no longer in the wallet. */
export async function getMessageOwners(): Promise<Set<string>> {
  return new Set((await readAllKeys()).map(getOwner));
}

/** Deletes the messages of accounts that are no longer in the wallet, in case the app was killed during a deletion. */
export async function deleteOrphanedMessages(): Promise<void> {
  const wallet = (await getMessageOwners()).size > 0 && (await readWallet());
  if (!wallet || (await wasWalletRebuilt())) return; // a damaged wallet's missing accounts may be restored later
  await deleteMessagesExceptOf(wallet.accounts);
}

export async function deleteMessagesExceptOf(
  accounts: readonly { address: string }[],
): Promise<void> {
  const owners = await getMessageOwners();
  for (const { address } of accounts) owners.delete(address);
  for (const owner of owners) await deleteMessages(owner);
}
