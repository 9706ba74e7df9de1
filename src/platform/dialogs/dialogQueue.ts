import type { DialogButton, DialogOptions, ShowDialog } from '@/platform/types';

export interface Dialog {
  id: number;
  title: string;
  message?: string;
  buttons: DialogButton[];
  options?: DialogOptions;
  /** Belongs to the lock screen. All others wait while the app is locked. */
  isOverLock: boolean;
}

let lastId = 0;
let dialogs: readonly Dialog[] = [];
let isLocked = false;
const listeners = new Set<() => void>();

function notifyListeners() {
  for (const listener of listeners) listener();
}

/** All dialogs that are still unanswered. The platform shows the first visible one. */
export const dialogQueue = {
  visible: (): Dialog[] => dialogs.filter(({ isOverLock }) => isOverLock || !isLocked),

  add(isOverLock: boolean, ...dialog: Parameters<ShowDialog>): void {
    const [title, message, buttons = [], options] = dialog;
    const shownButtons = buttons.length > 0 ? buttons : [{ text: 'OK' }];
    dialogs = [
      ...dialogs,
      { id: ++lastId, title, message, buttons: shownButtons, options, isOverLock },
    ];
    notifyListeners();
  },

  /**
   * Closes the dialog and runs the action of the chosen button. Some phones keep an open dialog above the lock screen:
   * an answer given there is ignored, and the dialog is shown again later.
   */
  answer(dialog: Dialog, action?: () => void): void {
    if (isLocked && !dialog.isOverLock) return;
    dialogs = dialogs.filter((other) => other !== dialog);
    notifyListeners();
    action?.();
  },

  lock(locked: boolean): void {
    isLocked = locked;
    notifyListeners();
  },

  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
