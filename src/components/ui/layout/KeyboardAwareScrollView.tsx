import { Platform, type ScrollViewProps } from 'react-native';
import { KeyboardAwareScrollView as PlatformScrollView } from '@/platform/input/keyboard';

export interface KeyboardAwareScrollViewProps extends ScrollViewProps {
  /** Distance kept between the keyboard and the focused field. */
  extraScrollHeight?: number;
  /** Added to that distance when the view scrolls to a field. */
  extraHeight?: number;
  enableOnAndroid?: boolean;
  /** Scroll to a field when it gains focus. */
  enableAutomaticScroll?: boolean;
}

/** The scroll view of forms: the field that is typed into stays above the keyboard. */
export function KeyboardAwareScrollView({
  extraScrollHeight = 20,
  extraHeight,
  enableOnAndroid = true,
  enableAutomaticScroll = true,
  ...props
}: KeyboardAwareScrollViewProps) {
  const extra = typeof extraHeight === 'number' ? extraHeight : 30;
  return (
    <PlatformScrollView
      bottomOffset={extraScrollHeight + extra}
      enabled={enableAutomaticScroll && (enableOnAndroid || Platform.OS !== 'android')}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      {...props}
    />
  );
}
