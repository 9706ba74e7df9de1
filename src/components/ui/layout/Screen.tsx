import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { NFTBackground } from '@/components/ui/surfaces/NFTBackground';

/**
 * The background of a screen, and its content from the status bar to the lower edge of the window. An NFT's picture is
 * blurred here. Only the first screens of tabs, on which all texts are on cards, show it in full.
 */
export const Screen = ({ children }: { children: ReactNode }) => (
  <NFTBackground isCalm>
    <SafeAreaView edges={['top']} style={styles.fill}>
      {children}
    </SafeAreaView>
  </NFTBackground>
);

const styles = StyleSheet.create({ fill: { flex: 1 } });
