import { type ReactNode, use, useState } from 'react';
import { Platform, type StyleProp, type ViewStyle } from 'react-native';

import { AboveKeyboard } from '@/components/ui/layout/AboveKeyboard';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { TabBarHeight } from '@/components/ui/layout/TabBarHeight';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';
import { Footer } from './Footer';
import { useBottomPadding } from './useBottomPadding';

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
  const [raisedHeight, setRaisedHeight] = useState(0);
  return (
    <>
      <KeyboardAwareScrollView
        extraScrollHeight={raisedHeight + spacing.md}
        // In a browser this would also happen when the page scrolls by itself
        keyboardDismissMode={Platform.OS === 'web' ? 'none' : 'on-drag'}
        contentContainerStyle={contentContainerStyle}
      >
        {children}
      </KeyboardAwareScrollView>
      <AboveKeyboard
        padding={useBottomPadding() - spacing.sm}
        below={use(TabBarHeight)}
        color={background}
        onRaisedHeight={setRaisedHeight}
      >
        <Footer notice={notice}>{button}</Footer>
      </AboveKeyboard>
    </>
  );
}
