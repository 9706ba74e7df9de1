import type { DialogButton, DialogOptions, ShowDialog } from '@/platform/types';

export interface Dialog {
  id: number;
  title: string;
  message?: string;
  buttons: DialogButton[];
  options?: DialogOptions;
  /** The lock screen's own; the others wait while the app is locked. */
  isOverLock: boolean;
}

let lastId = 0;
let dialogs: readonly Dialog[] = [];
let isLocked = false;
const listeners = new Set<() => void>();

function tell() {
  for (const listener of listeners) listener();
}

/** All dialogs that nobody has answered yet. The platform shows the first one that is due. */
export const dialogQueue = {
  due: (): Dialog[] => dialogs.filter(({ isOverLock }) => isOverLock || !isLocked),

  add(isOverLock: boolean, ...dialog: Parameters<ShowDialog>): void {
    const [title, message, buttons = [], options] = dialog;
    const offered = buttons.length > 0 ? buttons : [{ text: 'OK' }];
    dialogs = [...dialogs, { id: ++lastId, title, message, buttons: offered, options, isOverLock }];
    tell();
  },

  /**
   * Closes the dialog and does what was chosen. Some phones leave an open one above the lock screen: an answer given
   * there doesn't count, and the question is asked again.
   */
  answer(dialog: Dialog, act?: () => void): void {
    if (isLocked && !dialog.isOverLock) return;
    dialogs = dialogs.filter((other) => other !== dialog);
    tell();
    act?.();
  },

  lock(locked: boolean): void {
    isLocked = locked;
    tell();
  },

  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
