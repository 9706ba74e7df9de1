import {
  BottomSheetBackdrop,
  type BottomSheetBackdropProps,
  BottomSheetModal,
  type BottomSheetModalProps,
} from '@gorhom/bottom-sheet';
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useBackToClose } from '../platform/backToClose';
import type { Theme } from '../theme/theme';
import { useThemedStyles } from '../theme/useTheme';
import { useStableCallback } from './useStableCallback';

export interface SheetProps extends Pick<
  BottomSheetModalProps,
  'snapPoints' | 'enableDynamicSizing' | 'maxDynamicContentSize' | 'enablePanDownToClose'
> {
  isVisible: boolean;
  /** The user closed the sheet: by dragging, by tapping beside it, or with the system's back. */
  onClose: () => void;
  /** One of the bottom sheet's own views and lists, which know about dragging. */
  children: ReactNode;
}

/** A panel that comes up from the bottom, as high as its content unless `snapPoints` say otherwise. */
export function Sheet({ isVisible, onClose, children, ...size }: SheetProps) {
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  const modal = useRef<BottomSheetModal>(null);
  // The sheet also reports that it has gone when `isVisible` made it go
  const dismissed = useStableCallback(() => {
    if (isVisible) onClose();
  });

  useEffect(() => {
    const sheet = modal.current;
    if (!isVisible) return;
    sheet?.present();
    return () => sheet?.dismiss();
  }, [isVisible]);
  useBackToClose(isVisible, onClose);

  return (
    <BottomSheetModal
      ref={modal}
      topInset={top}
      onDismiss={dismissed}
      backdropComponent={Backdrop}
      backgroundStyle={styles.sheet}
      handleIndicatorStyle={styles.handle}
      // As one element the sheet would hide its buttons from screen readers
      accessible={false}
      {...size}
    >
      {children}
    </BottomSheetModal>
  );
}

const Backdrop = (props: BottomSheetBackdropProps) => (
  <BottomSheetBackdrop
    {...props}
    appearsOnIndex={0}
    disappearsOnIndex={-1}
    opacity={0.5}
    accessibilityLabel="Close"
    accessibilityHint=""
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
