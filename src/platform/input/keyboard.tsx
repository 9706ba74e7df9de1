import {
  KeyboardAwareScrollView as LibraryScrollView,
  type KeyboardAwareScrollViewProps,
  useReanimatedKeyboardAnimation,
} from 'react-native-keyboard-controller';

export {
  KeyboardAvoidingView,
  KeyboardProvider,
  KeyboardStickyView,
} from 'react-native-keyboard-controller';

/** When the keyboard closes, it stays where the user has scrolled to. By default it returns to where it was before. */
export const KeyboardAwareScrollView = (props: KeyboardAwareScrollViewProps) => (
  <LibraryScrollView disableScrollOnKeyboardHide {...props} />
);

/** The keyboard's height as an offset from the bottom of the window: 0 while it is closed, otherwise negative. */
export const useKeyboardTop = () => useReanimatedKeyboardAnimation().height;
