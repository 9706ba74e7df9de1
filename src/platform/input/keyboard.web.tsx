import { ScrollView, View, type ScrollViewProps, type ViewProps } from 'react-native';
import type { ReactNode } from 'react';
import { useSharedValue } from 'react-native-reanimated';

export const KeyboardProvider = ({ children }: { children?: ReactNode }) => children;

interface KeyboardAwareProps extends ScrollViewProps {
  bottomOffset?: number;
  enabled?: boolean;
}

/** Browsers scroll to a focused field by themselves. */
export const KeyboardAwareScrollView = ({
  bottomOffset,
  enabled,
  ...props
}: KeyboardAwareProps) => <ScrollView {...props} />;

interface StickyProps extends ViewProps {
  offset?: { closed?: number; opened?: number };
}

/** In a browser no keyboard covers the page. */
export const KeyboardStickyView = ({ offset, ...props }: StickyProps) => <View {...props} />;

export const useKeyboardTop = () => useSharedValue(0);

interface AvoidingProps extends ViewProps {
  behavior?: 'padding';
  keyboardVerticalOffset?: number;
}

export const KeyboardAvoidingView = ({
  behavior,
  keyboardVerticalOffset,
  ...props
}: AvoidingProps) => <View {...props} />;
