import {
  type BottomSheetScrollViewMethods,
  createBottomSheetScrollableComponent,
  SCROLLABLE_TYPE,
} from '@gorhom/bottom-sheet';
import type { ScrollViewProps } from 'react-native';
import type { KeyboardAwareScrollViewProps } from 'react-native-keyboard-controller';
import Animated from 'react-native-reanimated';

import { KeyboardAwareScrollView } from '@/platform/input/keyboard';
import { useHasRoomForButton } from '@/platform/input/keyboardRoom';

/** Of the button below a field, with its margins. */
const BUTTON_HEIGHT = 100;

function FormScrollView(props: KeyboardAwareScrollViewProps) {
  const distance = useHasRoomForButton() ? BUTTON_HEIGHT : 0;
  return <KeyboardAwareScrollView {...props} bottomOffset={props.bottomOffset ?? distance} />;
}

interface SheetScrollViewProps extends ScrollViewProps {
  /** The distance between the keyboard and the focused field. */
  bottomOffset?: number;
}

/** For forms in bottom sheets: works with the sheet's drag gesture and keeps the focused field and the button below it above the keyboard. */
export const SheetScrollView = createBottomSheetScrollableComponent<
  BottomSheetScrollViewMethods,
  SheetScrollViewProps
>(SCROLLABLE_TYPE.SCROLLVIEW, Animated.createAnimatedComponent(FormScrollView));
