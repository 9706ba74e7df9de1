import { dialogGate } from './dialogGate';
import { dialogQueue } from './dialogQueue';
import type { ShowDialog } from '@/platform/types';

export type { DialogButton, DialogOptions } from '@/platform/types';

/** The toolkit's alert does nothing in a browser: `DialogHost` draws these instead. */
export const showDialog: ShowDialog = (...dialog) => dialogGate.pass(() => add(false, ...dialog));

/** For what the lock screen itself has to say. */
export const showDialogOverLock: ShowDialog = (...dialog) => add(true, ...dialog);

function add(isOverLock: boolean, ...dialog: Parameters<ShowDialog>): void {
  const [title, message, buttons, options] = dialog;
  dialogQueue.add({
    title,
    message,
    buttons: buttons?.length ? buttons : [{ text: 'OK' }],
    options,
    isOverLock,
  });
}
