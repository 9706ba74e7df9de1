import { appStorage } from '@/platform/storage/appStorage';

const keyOf = (address: string) => `@claimable/hidden/${address}` as const;

/** The ids of the allowances that an account's user hid; none when they can't be read. */
export async function readHiddenClaims(address: string): Promise<Set<string>> {
  try {
    const ids: unknown = JSON.parse((await appStorage.getItem(keyOf(address))) || '[]');
    return new Set(Array.isArray(ids) ? ids : []);
  } catch (error) {
    console.error('Failed to load hidden approvals:', error);
    return new Set();
  }
}

export const writeHiddenClaims = (address: string, ids: ReadonlySet<string>) =>
  appStorage.setItem(keyOf(address), JSON.stringify([...ids]));

export const forgetHiddenClaims = (address: string) => appStorage.removeItem(keyOf(address));
