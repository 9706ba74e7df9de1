import type { ViewProps } from 'react-native';

/**
 * Returns props for a view that call `onInput` on every text change inside it, including dialogs, and on every press
 * without a touch: on Android, screen readers and keyboards only send a click. These events bubble, but React Native's
 * types don't say so.
 */
export const useTouchlessInput = (onInput: () => void): ViewProps =>
  ({ onChangeCapture: onInput, onClickCapture: onInput }) as ViewProps;
