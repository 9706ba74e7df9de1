import { ScrollView, type ScrollViewProps } from 'react-native';
import type { ReactNode } from 'react';

export const KeyboardProvider = ({ children }: { children?: ReactNode }) => children;

interface KeyboardAwareProps extends ScrollViewProps {
  bottomOffset?: number;
  enabled?: boolean;
}

/** Browsers move a focused field into view by themselves. */
export const KeyboardAwareScrollView = ({
  bottomOffset,
  enabled,
  ...props
}: KeyboardAwareProps) => <ScrollView {...props} />;
