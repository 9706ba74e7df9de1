import { Alert } from 'react-native';
import { dialogGate } from './dialogGate';
import type { ShowDialog } from './types';

export type { DialogButton, DialogOptions } from './types';

/** Every dialog of the app opens here. */
export const showDialog: ShowDialog = (...dialog) =>
  dialogGate.pass(() => showDialogOverLock(...dialog));

/** For what the lock screen itself has to say. */
export const showDialogOverLock: ShowDialog = (title, message, buttons, options) =>
  Alert.alert(title, message, buttons, options);
