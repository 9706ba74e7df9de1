import { generalStorage } from '@/platform/storage/generalStorage';

const hiddenKeyOf = (address: string) => `@claimable/hidden/${address}` as const;
const countKeyOf = (address: string) => `@claimable/count/${address}` as const;

/** The ids of the allowances that the user has hidden for an account. Empty if they can't be read. */
export async function readHiddenClaims(address: string): Promise<Set<string>> {
  try {
    const ids: unknown = JSON.parse((await generalStorage.getItem(hiddenKeyOf(address))) || '[]');
    return new Set(Array.isArray(ids) ? ids : []);
  } catch (error) {
    console.error('Failed to load hidden approvals:', error);
    return new Set();
  }
}

export const writeHiddenClaims = (address: string, ids: ReadonlySet<string>) =>
  generalStorage.setItem(hiddenKeyOf(address), JSON.stringify([...ids]));

/** The number of visible claims when they were last loaded, or undefined if they never were. */
export async function readClaimCount(address: string): Promise<number | undefined> {
  const stored = await generalStorage.getItem(countKeyOf(address)).catch(() => '0');
  return stored === null ? undefined : Number(stored) || 0;
}

export const writeClaimCount = (address: string, count: number) =>
  generalStorage.setItem(countKeyOf(address), String(count));

export const forgetClaims = (address: string) =>
  generalStorage.multiRemove([hiddenKeyOf(address), countKeyOf(address)]);
