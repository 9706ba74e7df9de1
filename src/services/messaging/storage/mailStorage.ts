import { secureStorage } from '@/platform/adapters';
import { appStorage } from '@/platform/storage/appStorage';
import { isRebuilt } from '@/services/accounts/record/damagedWallet';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { taskQueue } from '@/utils/async/taskQueue';

const THREADS = '@messages/';

/** Where an account's messages are. `textKey` is the secure store's: it opens what `threads` holds. */
export const mailKeysOf = (owner: string) =>
  ({
    threads: `${THREADS}${owner}`,
    hidden: `${THREADS}hidden/${owner}`,
    round: `${THREADS}round/${owner}`,
    textKey: `zun_message_texts_${owner}`,
  }) as const;

/** Beside `threads`, the settled messages. They are numbered from 0. */
export const packKey = (owner: string, place: number) => `${THREADS}pack${place}/${owner}` as const;

const ownerIn = (key: string) => key.slice(key.lastIndexOf('/') + 1);
const allMailKeys = async () =>
  (await appStorage.getAllKeys()).filter((key) => key.startsWith(THREADS));

/** Whoever reads or writes stored messages takes a turn here, so none comes back after it was forgotten. */
export const runExclusive = taskQueue();

export function forgetMail(owner: string): Promise<void> {
  return runExclusive(async () => {
    // First: the others tell that there is one left to delete
    await secureStorage.deleteItem(mailKeysOf(owner).textKey);
    const keys = await allMailKeys();
    await appStorage.multiRemove(keys.filter((key) => ownerIn(key) === owner));
  });
}

/** What goes with an account and no recovery phrase brings back, for the question before it is deleted. */
export async function describeMailLoss(owner: string): Promise<string> {
  return (await hasMail(owner))
    ? '\n\nIts messages are deleted from this phone too, and those that it has sent can never be read again.'
    : '';
}

export async function hasMail(owner: string): Promise<boolean> {
  const text = await appStorage.getItem(mailKeysOf(owner).threads).catch(() => null);
  return text !== null && text !== '{}';
}

/** Whose messages are stored, be they in the wallet or not. */
export async function mailOwners(): Promise<Set<string>> {
  return new Set((await allMailKeys()).map(ownerIn));
}

/** The app may have ended before it had let go of a deleted account. */
export async function forgetStrayMail(): Promise<void> {
  const wallet = (await mailOwners()).size > 0 && (await readWallet());
  if (!wallet || (await isRebuilt())) return; // missing accounts may come back
  await forgetOthersMail(wallet.accounts);
}

export async function forgetOthersMail(accounts: readonly { address: string }[]): Promise<void> {
  const owners = await mailOwners();
  for (const { address } of accounts) owners.delete(address);
  for (const owner of owners) await forgetMail(owner);
}
