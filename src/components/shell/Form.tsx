import { type ReactNode, use, useState } from 'react';
import {
  Platform,
  StyleSheet,
  type StyleProp,
  useWindowDimensions,
  type ViewStyle,
} from 'react-native';
import Animated, { useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';

import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';
import { useKeyboardTop } from '@/platform/input/keyboard';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';
import { Footer } from './Footer';
import { useBottomPadding } from './useBottomPadding';

/** In a lower window, such as one half of a split screen, the keyboard leaves no room for a field and the button. */
const MIN_WINDOW_HEIGHT = 480;
const FADE_DISTANCE = 50;

interface FormProps {
  /** The main button, which must have `fullWidth`. */
  button: ReactNode;
  /** Shown above the button. */
  notice?: ReactNode;
  contentContainerStyle?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** A scrolling page with text fields and a button below it. While somebody types, the button is above the keyboard. */
export function Form({ button, notice, contentContainerStyle, children }: FormProps) {
  const { background } = useThemeColors();
  const canRise = useWindowDimensions().height >= MIN_WINDOW_HEIGHT;
  const [footerHeight, setFooterHeight] = useState(0);
  // The keyboard may cover the room that is left for the tab bar and the system's buttons
  const padding = useBottomPadding() - spacing.sm;
  const room = padding + (use(TabBarHeight) ?? 0);
  const keyboardTop = useKeyboardTop();
  // A hardware keyboard only has a low bar, which doesn't reach the button
  const rise = useDerivedValue(() => (canRise ? Math.min(0, keyboardTop.get() + room) : 0));
  const raised = useAnimatedStyle(() => ({ transform: [{ translateY: rise.get() }] }));
  // An NFT theme's picture is visible behind the button, unless the form is there
  const backdrop = useAnimatedStyle(() => ({ opacity: Math.min(1, -rise.get() / FADE_DISTANCE) }));
  return (
    <>
      <KeyboardAwareScrollView
        extraScrollHeight={canRise ? footerHeight - padding + spacing.md : undefined}
        // In a browser this would also happen when the page scrolls by itself
        keyboardDismissMode={Platform.OS === 'web' ? 'none' : 'on-drag'}
        contentContainerStyle={contentContainerStyle}
      >
        {children}
      </KeyboardAwareScrollView>
      <Animated.View
        onLayout={({ nativeEvent }) => setFooterHeight(nativeEvent.layout.height)}
        style={raised}
      >
        <Animated.View
          style={[StyleSheet.absoluteFill, { backgroundColor: background }, backdrop]}
        />
        <Footer notice={notice}>{button}</Footer>
      </Animated.View>
    </>
  );
}
