import type { ViewProps } from 'react-native';

/**
 * For a view: tells of every change of a text inside it, in dialogs too. Changes climb like touches do, which the
 * toolkit's types don't know.
 */
export const useTyping = (onTyping: () => void): ViewProps =>
  ({ onChangeCapture: onTyping }) as ViewProps;
