import {
  type BottomSheetScrollViewMethods,
  createBottomSheetScrollableComponent,
  SCROLLABLE_TYPE,
} from '@gorhom/bottom-sheet';
import type { ScrollViewProps } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import Animated from 'react-native-reanimated';

/** For forms in bottom sheets: works with the sheet's drag gesture and keeps the focused field above the keyboard. */
export const SheetScrollView = createBottomSheetScrollableComponent<
  BottomSheetScrollViewMethods,
  ScrollViewProps
>(SCROLLABLE_TYPE.SCROLLVIEW, Animated.createAnimatedComponent(KeyboardAwareScrollView));
