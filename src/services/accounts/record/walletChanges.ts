import type { AccountRecord } from '@/services/model/types';

type Listener = (before: AccountRecord[], after: AccountRecord[]) => void;

const listeners = new Set<Listener>();

/** Calls the listener whenever a changed wallet record has been stored. */
export function onWalletChange(listener: Listener): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

export function reportWalletChange(before: AccountRecord[], after: AccountRecord[]): void {
  for (const listener of [...listeners]) listener(before, after);
}
