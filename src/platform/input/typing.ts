import type { ViewProps } from 'react-native';

/**
 * Returns props for a view that call `onTyping` on every text change inside it, including dialogs. Change events
 * bubble, but React Native's types don't say so.
 */
export const useTyping = (onTyping: () => void): ViewProps =>
  ({ onChangeCapture: onTyping }) as ViewProps;
