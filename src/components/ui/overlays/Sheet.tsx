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
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { createStore, type StoreApi, useStore } from 'zustand';
import { useBackToClose } from '@/platform/input/backToClose';
import { useIgnoreFirstTouches } from '@/platform/input/useIgnoreFirstTouches';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { useCoverScreens } from './SheetBackground';
import { useTurn } from './useTurn';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { useUndisturbed } from '@/components/hooks/useUndisturbed';

export interface SheetProps extends Pick<
  BottomSheetModalProps,
  | 'snapPoints'
  | 'enableDynamicSizing'
  | 'maxDynamicContentSize'
  | 'enablePanDownToClose'
  | 'enableContentPanningGesture'
> {
  isVisible: boolean;
  /** The user closed the sheet: by dragging, by tapping beside it, or with the system's back. */
  onClose: () => void;
  /** One of the bottom sheet's own views and lists, which know about dragging. */
  children: ReactNode;
}

/** Milliseconds until a closing sheet is out of sight. */
const LEAVING = 300;

/** A panel that comes up from the bottom, as high as its content unless `snapPoints` say otherwise. */
export function Sheet({ isVisible, onClose, children, ...size }: SheetProps) {
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  const isOpen = useTurn(isVisible, LEAVING);
  const modal = useRef<BottomSheetModal>(null);
  const [isUp, setIsUp] = useState(false);
  const isPresented = useRef(false);
  // The sheet also reports that it has gone when `isVisible` made it go
  const dismissed = useStableCallback(() => {
    isPresented.current = false;
    if (isOpen) onClose();
  });
  const moved = useStableCallback((index: number) => {
    setIsUp(index >= 0);
    // A dismissal before the sheet was measured is lost, and nothing that it holds could close it any more
    if (index >= 0 && !isOpen) modal.current?.dismiss();
  });

  useEffect(() => {
    const sheet = modal.current;
    if (!isOpen) return;
    sheet?.present();
    isPresented.current = true;
    return () => {
      // Dismissed once more, after the user did it, it would not come up again
      if (isPresented.current) sheet?.dismiss();
    };
  }, [isOpen]);
  useBackToClose(isVisible, onClose);
  useCoverScreens(isOpen && isUp);
  useIgnoreFirstTouches(isOpen ? 'sheet' : undefined);
  useUndisturbed(isVisible);

  // The library brings a sheet back for ever that is drawn anew at the moment it has gone: what it holds never changes
  const [content] = useState(() => createStore(() => ({ children })));
  const [held] = useState(<Content of={content} />);
  useLayoutEffect(() => content.setState({ children }));

  return (
    <BottomSheetModal
      ref={modal}
      topInset={top}
      onChange={moved}
      onDismiss={dismissed}
      backdropComponent={Backdrop}
      backgroundComponent={Background}
      handleComponent={Handle}
      backgroundStyle={styles.sheet}
      handleIndicatorStyle={styles.handle}
      {...notAnElement}
      {...size}
    >
      {held}
    </BottomSheetModal>
  );
}

const Content = ({ of }: { of: StoreApi<{ children: ReactNode }> }) =>
  useStore(of, ({ children }) => children);

// To screen readers the sheet is what it holds: as one element it would hide its buttons from them
const notAnElement = {
  accessible: false,
  accessibilityRole: null,
  accessibilityLabel: null,
  accessibilityHint: null,
};

const Background = ({ style, pointerEvents }: BottomSheetBackgroundProps) => (
  <View pointerEvents={pointerEvents} style={style} />
);

const Handle = (props: BottomSheetHandleProps) => (
  <BottomSheetHandle {...props} {...notAnElement} />
);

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
