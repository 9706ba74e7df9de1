import {
  BottomSheetBackdrop,
  type BottomSheetBackdropProps,
  type BottomSheetBackgroundProps,
  BottomSheetHandle,
  type BottomSheetHandleProps,
  BottomSheetModal,
  type BottomSheetModalProps,
} from '@gorhom/bottom-sheet';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { Easing } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { createStore, type StoreApi, useStore } from 'zustand';
import { useBackToClose } from '@/platform/input/backToClose';
import { useIgnoreFirstTouches } from '@/platform/input/useIgnoreFirstTouches';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { IsOnSurface } from '@/components/ui/surfaces/IsOnSurface';
import { useInertBackground } from './SheetBackground';
import { useExclusiveOverlay } from './useExclusiveOverlay';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { useDoNotDisturb } from '@/components/hooks/useDoNotDisturb';

export interface SheetProps extends Pick<
  BottomSheetModalProps,
  | 'snapPoints'
  | 'enableDynamicSizing'
  | 'maxDynamicContentSize'
  | 'enablePanDownToClose'
  | 'enableContentPanningGesture'
> {
  isVisible: boolean;
  /** Called when the user closes the sheet: by dragging, by tapping beside it, or with the system's back button. */
  onClose: () => void;
  /**
   * Must contain a `SheetHeader`, whose button is the only one that closes the sheet for screen readers, and use the views
   * and lists of the bottom sheet library, which support dragging the sheet.
   */
  children: ReactNode;
}

/** The library's default on Android. Its default on iOS takes much longer than `CLOSING_MS`. */
const animation = { duration: 250, easing: Easing.out(Easing.exp) };
/** The duration of the closing animation, in milliseconds. */
const CLOSING_MS = 300;

/** A panel at the bottom of the screen, as high as its content unless `snapPoints` set another height. */
export function Sheet({ isVisible, onClose, children, ...size }: SheetProps) {
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  const isOpen = useExclusiveOverlay(isVisible, CLOSING_MS);
  const modal = useRef<BottomSheetModal>(null);
  const [isRaised, setIsRaised] = useState(false);
  const isPresented = useRef(false);
  // `onDismiss` is also called after `isVisible` has closed the sheet
  const handleDismiss = useStableCallback(() => {
    isPresented.current = false;
    if (isOpen) onClose();
  });
  const handleChange = useStableCallback((index: number) => {
    setIsRaised(index >= 0);
    // The library ignores a dismissal before it has measured the sheet, which would then stay open
    if (index >= 0 && !isOpen) modal.current?.dismiss();
  });

  useEffect(() => {
    const sheet = modal.current;
    if (!isOpen) return;
    Keyboard.dismiss(); // of a field below: it would cover the sheet, and the first tap would only close it
    sheet?.present();
    isPresented.current = true;
    return () => {
      // After the user has closed the sheet, another dismissal would prevent it from opening again
      if (isPresented.current) sheet?.dismiss();
    };
  }, [isOpen]);
  useBackToClose(isVisible, onClose);
  useInertBackground(isOpen && isRaised);
  useIgnoreFirstTouches(isOpen ? 'sheet' : undefined);
  useDoNotDisturb(isVisible);

  // If the library's sheet renders at the moment it has closed, it opens again and stays open. So it always gets the
  // same element, whose content comes from a store
  const [content] = useState(() => createStore(() => ({ children })));
  const [stableContent] = useState(<Content of={content} />);
  useLayoutEffect(() => content.setState({ children }));

  return (
    <BottomSheetModal
      ref={modal}
      topInset={top}
      animationConfigs={animation}
      onChange={handleChange}
      onDismiss={handleDismiss}
      backdropComponent={Backdrop}
      backgroundComponent={Background}
      handleComponent={Handle}
      backgroundStyle={styles.sheet}
      handleIndicatorStyle={styles.handle}
      {...notAccessible}
      {...size}
    >
      {stableContent}
    </BottomSheetModal>
  );
}

const Content = ({ of }: { of: StoreApi<{ children: ReactNode }> }) => (
  <IsOnSurface value>{useStore(of, ({ children }) => children)}</IsOnSurface>
);

// As a single accessible element, the sheet would hide its buttons from screen readers
const notAccessible = {
  accessible: false,
  accessibilityRole: null,
  accessibilityLabel: null,
  accessibilityHint: null,
};

const Background = ({ style, pointerEvents }: BottomSheetBackgroundProps) => (
  <View pointerEvents={pointerEvents} style={style} />
);

const Handle = (props: BottomSheetHandleProps) => (
  <BottomSheetHandle {...props} {...notAccessible} />
);

/**
 * Closes the sheet when it is tapped. Screen readers use the sheet's own button instead: they would touch the middle of
 * the backdrop, where the sheet lies.
 */
const Backdrop = (props: BottomSheetBackdropProps) => (
  <BottomSheetBackdrop
    {...props}
    appearsOnIndex={0}
    disappearsOnIndex={-1}
    opacity={0.5}
    {...notAccessible}
  />
);

const createStyles = ({ colors, borderRadius }: Theme) =>
  StyleSheet.create({
    sheet: {
      borderRadius: borderRadius.xl,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border,
      backgroundColor: colors.surfaceElevated,
    },
    handle: { backgroundColor: colors.textMuted },
  });
