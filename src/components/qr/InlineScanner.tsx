import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';

import { useTheme } from '@/theme/useTheme';
import { AnimatedQRScanner } from './AnimatedQRScanner';

/** A scanner between other content. */
export function InlineScanner(props: ComponentProps<typeof AnimatedQRScanner>) {
  const { borderRadius } = useTheme().theme;
  return (
    <View style={[styles.container, { borderRadius: borderRadius.lg }]}>
      <AnimatedQRScanner compact {...props} />
    </View>
  );
}

const styles = StyleSheet.create({ container: { width: '100%', height: 430, overflow: 'hidden' } });
