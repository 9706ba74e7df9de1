import type { DialogButton, DialogOptions } from '@/platform/types';

export interface Dialog {
  id: number;
  title: string;
  message?: string;
  buttons: DialogButton[];
  options?: DialogOptions;
  /** The lock screen's own; the others are out of sight while the app is locked. */
  isOverLock: boolean;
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
  remove: (dialog: Dialog) => change(dialogs.filter((other) => other !== dialog)),
  first: (isLocked = false): Dialog | undefined =>
    dialogs.find(({ isOverLock }) => isOverLock || !isLocked),
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
