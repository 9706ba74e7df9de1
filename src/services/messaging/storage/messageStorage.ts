import { secureStorage } from '@/platform/adapters';
import { appStorage } from '@/platform/storage/appStorage';
import { wasWalletRebuilt } from '@/services/accounts/record/damagedWallet';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { taskQueue } from '@/utils/async/taskQueue';

const KEY_PREFIX = '@messages/';

/** Where an account's messages are. `textKey` is the secure store's: it opens what `threads` holds. */
export const getStorageKeys = (owner: string) =>
  ({
    threads: `${KEY_PREFIX}${owner}`,
    hidden: `${KEY_PREFIX}hidden/${owner}`,
    round: `${KEY_PREFIX}round/${owner}`,
    textKey: `zun_message_texts_${owner}`,
  }) as const;

/** Beside `threads`, the settled messages. They are numbered from 0. */
export const packKey = (owner: string, place: number) =>
  `${KEY_PREFIX}pack${place}/${owner}` as const;

const getOwner = (key: string) => key.slice(key.lastIndexOf('/') + 1);
const readAllKeys = async () =>
  (await appStorage.getAllKeys()).filter((key) => key.startsWith(KEY_PREFIX));

/** Whoever reads or writes stored messages takes a turn here, so none comes back after it was forgotten. */
export const runExclusive = taskQueue();

export function deleteMessages(owner: string): Promise<void> {
  return runExclusive(async () => {
    // First: the others tell that there is one left to delete
    await secureStorage.deleteItem(getStorageKeys(owner).textKey);
    const keys = await readAllKeys();
    await appStorage.multiRemove(keys.filter((key) => getOwner(key) === owner));
  });
}

/** What goes with an account and no recovery phrase brings back, for the question before it is deleted. */
export async function describeMessageLoss(owner: string): Promise<string> {
  return (await hasMessages(owner))
    ? '\n\nIts messages are deleted from this phone too, and those that it has sent can never be read again.'
    : '';
}

export async function hasMessages(owner: string): Promise<boolean> {
  const text = await appStorage.getItem(getStorageKeys(owner).threads).catch(() => null);
  return text !== null && text !== '{}';
}

/** Whose messages are stored, be they in the wallet or not. */
export async function getMessageOwners(): Promise<Set<string>> {
  return new Set((await readAllKeys()).map(getOwner));
}

/** The app may have ended before it had let go of a deleted account. */
export async function deleteOrphanedMessages(): Promise<void> {
  const wallet = (await getMessageOwners()).size > 0 && (await readWallet());
  if (!wallet || (await wasWalletRebuilt())) return; // missing accounts may come back
  await deleteMessagesExceptOf(wallet.accounts);
}

export async function deleteMessagesExceptOf(
  accounts: readonly { address: string }[],
): Promise<void> {
  const owners = await getMessageOwners();
  for (const { address } of accounts) owners.delete(address);
  for (const owner of owners) await deleteMessages(owner);
}
