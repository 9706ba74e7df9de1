import type { ShowDialog } from '@/platform/types';
import { dialogQueue } from './dialogQueue';
import { showSystemDialogs } from './systemDialogs';

export type { DialogButton } from '@/platform/types';

function enqueue(isOverLock: boolean, ...dialog: Parameters<ShowDialog>): void {
  showSystemDialogs();
  dialogQueue.add(isOverLock, ...dialog);
}

/** All dialogs of the app are opened with this. While the app is locked they wait. */
export const showDialog: ShowDialog = (...dialog) => enqueue(false, ...dialog);

/** For dialogs of the lock screen itself. */
export const showDialogOverLock: ShowDialog = (...dialog) => enqueue(true, ...dialog);
