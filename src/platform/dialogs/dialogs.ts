import { Alert } from 'react-native';
import { dialogGate } from './dialogGate';
import type { ShowDialog } from '@/platform/types';

export type { DialogButton, DialogOptions } from '@/platform/types';

/** Every dialog of the app opens here. iOS leaves an open one above the lock screen. */
export const showDialog: ShowDialog = (title, message, buttons, options) => {
  const askAgain = () => showDialog(title, message, buttons, options);
  dialogGate.pass(() =>
    showDialogOverLock(title, message, dialogGate.guard(buttons, askAgain), options),
  );
};

/** For what the lock screen itself has to say. */
export const showDialogOverLock: ShowDialog = (title, message, buttons, options) =>
  Alert.alert(title, message, buttons, options);
