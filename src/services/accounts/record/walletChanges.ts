import type { AccountRecord } from '@/services/model/types';

type Listener = (before: AccountRecord[], after: AccountRecord[]) => void;

const listeners = new Set<Listener>();

/** Hears of the wallet's accounts each time a change of the record has been stored. */
export function onWalletChange(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function reportWalletChange(before: AccountRecord[], after: AccountRecord[]): void {
  for (const listener of [...listeners]) listener(before, after);
}
