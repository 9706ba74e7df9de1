import { Alert } from 'react-native';
import type { ShowDialog } from './types';

export type { DialogButton, DialogOptions } from './types';

/** Every dialog of the app opens here. */
export const showDialog: ShowDialog = (title, message, buttons, options) =>
  Alert.alert(title, message, buttons, options);
