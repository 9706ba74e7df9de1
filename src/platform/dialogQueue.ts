/*
 * Holds dialogs in order of arrival and calls the subscribers after each addition or removal. The
 * list is replaced, not mutated, so arrays handed out earlier stay unchanged.
 */
import type { DialogButton, DialogOptions } from './types';

export interface Dialog {
  id: number;
  title: string;
  message?: string;
  buttons: DialogButton[];
  options?: DialogOptions;
}

let lastId = 0;
let dialogs: readonly Dialog[] = [];
const listeners = new Set<() => void>();

function change(next: readonly Dialog[]) {
  dialogs = next;
  for (const listener of listeners) listener();
}

/** Dialogs waiting to be drawn by `DialogHost`, one after the other. */
export const dialogQueue = {
  add: (dialog: Omit<Dialog, 'id'>) => change([...dialogs, { ...dialog, id: ++lastId }]),
  // Matches by identity: a copy with the same `id` removes nothing.
  remove: (dialog: Dialog) => change(dialogs.filter((other) => other !== dialog)),
  first: (): Dialog | undefined => dialogs[0],
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
