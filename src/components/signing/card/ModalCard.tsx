import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { FadeIn, SlideInDown } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import type { Theme } from '@/theme/theme';
import { spacing } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { KeypadArea } from '@/components/pin/KeypadArea';
import { EnteringView } from '@/components/ui/motion/EnteringView';
import { AppModal } from '@/components/modals/AppModal';

interface ModalCardProps {
  /** Scrolls if the screen is too small. */
  children: ReactNode;
  /** Fixed below the scrolling content. */
  footer?: ReactNode;
  /** Called for the system's back button and the Escape key. Cards that only close by themselves have none. */
  onRequestClose?: () => void;
  /** Shows a sheet at the bottom instead of a card. May change while the modal is open. */
  atBottom?: boolean;
  /** A tap outside the card calls `onRequestClose` too. */
  closesOutside?: boolean;
}

/** The height of a screen from which a keypad, an address and a picture fit on a sheet. */
export const KEYPAD_SHEET_HEIGHT = 740;

const MARGIN = spacing.md;

/** A modal with a card in the middle of the screen. */
export function ModalCard({
  children,
  footer,
  onRequestClose,
  atBottom = false,
  closesOutside,
}: ModalCardProps) {
  const styles = useThemedStyles(createStyles);
  const { top, bottom } = useSafeAreaInsets();
  const content = [styles.content, useIsLowScreen(KEYPAD_SHEET_HEIGHT) && styles.dense];
  return (
    <AppModal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onRequestClose}
    >
      <KeypadArea
        style={[
          styles.overlay,
          atBottom
            ? [styles.overlayOfSheet, { paddingTop: top }]
            : { paddingTop: Math.max(top, MARGIN), paddingBottom: Math.max(bottom, MARGIN) },
        ]}
      >
        {closesOutside && (
          <Pressable
            accessible={false}
            tabIndex={-1}
            style={StyleSheet.absoluteFill}
            onPress={onRequestClose}
          />
        )}
        <EnteringView
          key={String(atBottom)}
          entering={atBottom ? SlideInDown.duration(250) : FadeIn.duration(150)}
          accessibilityViewIsModal
          style={[styles.card, atBottom && [styles.sheet, { paddingBottom: bottom }]]}
        >
          <ScrollView
            bounces={false}
            persistentScrollbar // tells that there is more, even if the card ends between two lines
            style={styles.scrollView}
            contentContainerStyle={[content, footer ? styles.aboveFooter : undefined]}
          >
            {children}
          </ScrollView>
          {footer && <View style={content}>{footer}</View>}
        </EnteringView>
      </KeypadArea>
    </AppModal>
  );
}

const createStyles = ({ colors, spacing, borderRadius, shadows }: Theme) =>
  StyleSheet.create({
    overlay: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: MARGIN,
      backgroundColor: colors.overlay,
    },
    overlayOfSheet: { justifyContent: 'flex-end', paddingHorizontal: 0 },
    sheet: {
      maxWidth: 480,
      borderBottomLeftRadius: 0,
      borderBottomRightRadius: 0,
    },
    card: {
      width: '100%',
      maxWidth: 400,
      maxHeight: '100%',
      borderRadius: borderRadius.xl,
      backgroundColor: colors.surfaceElevated,
      boxShadow: `0 16px ${shadows.lg.shadowRadius}px rgba(0, 0, 0, ${shadows.lg.shadowOpacity})`,
    },
    scrollView: { flexGrow: 0, flexShrink: 1 },
    content: {
      alignItems: 'center',
      gap: spacing.md,
      paddingHorizontal: spacing.lg,
      paddingVertical: spacing.md,
    },
    dense: { gap: spacing.sm, paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
    aboveFooter: { paddingBottom: 0 },
  });
