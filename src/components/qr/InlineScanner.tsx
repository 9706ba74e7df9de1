import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';

import { useTheme } from '@/theme/useTheme';
import { AnimatedQRScanner } from './AnimatedQRScanner';

/** The scanner as a window among other content. */
export function InlineScanner(props: ComponentProps<typeof AnimatedQRScanner>) {
  const { borderRadius } = useTheme().theme;
  return (
    <View style={[styles.window, { borderRadius: borderRadius.lg }]}>
      <AnimatedQRScanner compact {...props} />
    </View>
  );
}

const styles = StyleSheet.create({ window: { width: '100%', height: 430, overflow: 'hidden' } });
