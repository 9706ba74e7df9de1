import { StyleSheet, View } from 'react-native';
import { LiveText } from '@/components/ui/content/LiveText';
import type { NetworkId } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { Draft } from '@/screens/send/form/draft';
import { feeLines } from '@/screens/send/form/paymentTexts';

/** The fee and the total, once they are known. */
export function FeeBlock({ draft, networkId }: { draft: Draft; networkId: NetworkId }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View>
      {feeLines(draft, networkId).map((line) => (
        <LiveText key={line} style={styles.line}>
          {line}
        </LiveText>
      ))}
    </View>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    line: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
