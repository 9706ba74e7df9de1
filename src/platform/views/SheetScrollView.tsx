import {
  type BottomSheetScrollViewMethods,
  createBottomSheetScrollableComponent,
  SCROLLABLE_TYPE,
} from '@gorhom/bottom-sheet';
import type { ScrollViewProps } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import Animated from 'react-native-reanimated';

/** The scroll view of forms in sheets: it knows about dragging, and keeps the focused field above the keyboard. */
export const SheetScrollView = createBottomSheetScrollableComponent<
  BottomSheetScrollViewMethods,
  ScrollViewProps
>(SCROLLABLE_TYPE.SCROLLVIEW, Animated.createAnimatedComponent(KeyboardAwareScrollView));
