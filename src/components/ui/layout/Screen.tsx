import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { NFTBackground } from '@/components/ui/surfaces/NFTBackground';

/** A whole screen: its backdrop, and its content from below the status bar to the window's lower edge. */
export const Screen = ({ children }: { children: ReactNode }) => (
  <NFTBackground>
    <SafeAreaView edges={['top']} style={styles.fill}>
      {children}
    </SafeAreaView>
  </NFTBackground>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
