import { StyleSheet } from 'react-native';
import { LiveText } from '@/components/ui/content/LiveText';
import { TextBacking } from '@/components/ui/surfaces/TextBacking';
import type { NetworkId } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { Draft } from '@/screens/send/form/draft';
import { feeLines } from '@/screens/send/form/paymentTexts';

/** The fee and the total. It keeps its height while they are unknown, so that the button below doesn't move. */
export function FeeBlock({ draft, networkId }: { draft: Draft; networkId: NetworkId }) {
  const styles = useThemedStyles(createStyles);
  const isToken = !draft.nft && !!draft.option?.assetId;
  return (
    <TextBacking style={[styles.fee, isToken && styles.longFee]}>
      {feeLines(draft, networkId).map((line) => (
        <LiveText key={line} style={styles.line}>
          {line}
        </LiveText>
      ))}
    </TextBacking>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    fee: {
      minHeight: 2 * typography.bodySmall.lineHeight,
      justifyContent: 'center',
      alignSelf: 'center',
    },
    longFee: { minHeight: 3 * typography.bodySmall.lineHeight },
    line: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
