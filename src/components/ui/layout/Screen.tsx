import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { NFTBackground } from '@/components/ui/surfaces/NFTBackground';

/** The background of a screen, and its content from the status bar to the lower edge of the window. */
export const Screen = ({ children }: { children: ReactNode }) => (
  <NFTBackground>
    <SafeAreaView edges={['top']} style={styles.fill}>
      {children}
    </SafeAreaView>
  </NFTBackground>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
