/*
 * Fills a `Sheet` with a header, a scrolling body and an optional footer. The footer sits in
 * `AboveKeyboard`, which reports the height it takes up above the keyboard. That height returns to
 * the scroll view as an offset, so that a focused field isn't hidden behind the raised footer.
 * Scroll events are checked for closeness to the end.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { AboveKeyboard } from '@/components/ui/layout/AboveKeyboard';
import { SheetScrollView } from '@/platform/views/SheetScrollView';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Sheet } from './Sheet';
import { SheetHeader } from './SheetHeader';

interface PageSheetProps {
  isVisible: boolean;
  onClose: () => void;
  title: string;
  /** Shown between the title and the close button. */
  action?: ReactNode;
  /** Fixed below the scrolling content, and above the keyboard while somebody types. */
  footer?: ReactNode;
  /** Called when the user scrolls near the end of the content. */
  onNearEnd?: () => void;
  children: ReactNode;
}

/**
 * Outside the component, so that each render passes the same array.
 */
const snapPoints = ['95%'];
/**
 * Also the additional space below the content if there is no footer.
 */
const END_DISTANCE = 100;

/** A sheet of almost the height of the screen, with a title and scrolling content. */
export function PageSheet({
  isVisible,
  onClose,
  title,
  action,
  footer,
  onNearEnd,
  children,
}: PageSheetProps) {
  const styles = useThemedStyles(createStyles);
  // The inset at the bottom edge goes into the footer's padding, or into the content's if there is
  // no footer.
  const { bottom } = useSafeAreaInsets();
  const { surfaceElevated } = useThemeColors();
  const [raisedHeight, setRaisedHeight] = useState(0);
  return (
    <Sheet
      isVisible={isVisible}
      onClose={onClose}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
    >
      <SheetHeader title={title} onClose={onClose} action={action} />
      <SheetScrollView
        keyboardShouldPersistTaps="handled"
        bottomOffset={footer ? raisedHeight + styles.footer.padding : undefined}
        contentContainerStyle={[
          styles.content,
          !footer && { paddingBottom: bottom + END_DISTANCE },
        ]}
        scrollEventThrottle={400}
        onScroll={({ nativeEvent }) => {
          const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
          // The offset at which the content is scrolled to its end: for a content of 2000 in a
          // view of 800 it is 1200, so `onNearEnd` is called from 1100 on.
          const end = contentSize.height - layoutMeasurement.height;
          // Content that fits has an `end` of zero or less, so without the first condition an
          // event at the top would count as near the end. Nothing remembers an earlier call:
          // `onNearEnd` may run repeatedly and must tolerate that.
          if (contentOffset.y > 0 && contentOffset.y >= end - END_DISTANCE) onNearEnd?.();
        }}
      >
        {children}
      </SheetScrollView>
      {footer && (
        <AboveKeyboard padding={bottom} color={surfaceElevated} onRaisedHeight={setRaisedHeight}>
          <View style={[styles.footer, { paddingBottom: bottom + styles.footer.padding }]}>
            {footer}
          </View>
        </AboveKeyboard>
      )}
    </Sheet>
  );
}

/**
 * The component adds `footer.padding` to other numbers, so it must stay a single number here.
 */
const createStyles = ({ colors, spacing }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.lg, padding: spacing.md },
    footer: {
      padding: spacing.md,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
  });
