import { StyleSheet, Text, View } from 'react-native';
import type { NetworkId } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { Draft } from '@/screens/send/form/draft';
import { feeLines } from '@/screens/send/form/paymentTexts';

/** It keeps its place while there is nothing to say, so that the button beneath stays where it is. */
export function FeeBlock({ draft, networkId }: { draft: Draft; networkId: NetworkId }) {
  const styles = useThemedStyles(createStyles);
  const namesToken = !draft.nft && !!draft.option?.assetId;
  return (
    <View accessibilityLiveRegion="polite" style={[styles.fee, namesToken && styles.longFee]}>
      {feeLines(draft, networkId).map((line) => (
        <Text key={line} style={styles.line}>
          {line}
        </Text>
      ))}
    </View>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    fee: { minHeight: 2 * typography.bodySmall.lineHeight, justifyContent: 'center' },
    longFee: { minHeight: 3 * typography.bodySmall.lineHeight },
    line: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
