import type { ShowDialog } from '@/platform/types';
import { dialogGate } from './dialogGate';
import { showInTurn } from './systemDialogs';

export type { DialogButton, DialogOptions } from '@/platform/types';

/** Every dialog of the app opens here. iPhones leave an open one above the lock screen. */
export const showDialog: ShowDialog = (title, message, buttons, options) => {
  const askAgain = () => showDialog(title, message, buttons, options);
  dialogGate.pass(() =>
    showInTurn(false, title, message, dialogGate.guard(buttons, askAgain), options),
  );
};

/** For what the lock screen itself has to say. */
export const showDialogOverLock: ShowDialog = (...dialog) => showInTurn(true, ...dialog);
