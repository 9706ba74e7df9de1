import type { ShowDialog } from '@/platform/types';
import { dialogQueue } from './dialogQueue';
import { showSystemDialogs } from './systemDialogs';

export type { DialogButton, DialogOptions } from '@/platform/types';

function ask(isOverLock: boolean, ...dialog: Parameters<ShowDialog>): void {
  showSystemDialogs();
  dialogQueue.add(isOverLock, ...dialog);
}

/** Every dialog of the app opens here. While the app is locked it waits. */
export const showDialog: ShowDialog = (...dialog) => ask(false, ...dialog);

/** For what the lock screen itself has to say. */
export const showDialogOverLock: ShowDialog = (...dialog) => ask(true, ...dialog);
