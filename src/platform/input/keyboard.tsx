import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';

export {
  KeyboardAvoidingView,
  KeyboardAwareScrollView,
  KeyboardProvider,
  KeyboardStickyView,
} from 'react-native-keyboard-controller';

/** The keyboard's height as an offset from the bottom of the window: 0 while it is closed, otherwise negative. */
export const useKeyboardTop = () => useReanimatedKeyboardAnimation().height;
