/*
 * Shows one asset before the account opts into it, with its supply, the cost and the buttons to
 * confirm or cancel. It keeps no state and reports both buttons to the parent. The cost may arrive
 * later than the asset, and until then the details are already readable while the confirming
 * button is shown as loading.
 */
import { StyleSheet, Text, View } from 'react-native';

import { optInCostText } from '@/components/assets/optInCost';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import type { NetworkId } from '@/services/network/networks';
import { isKnownToken } from '@/services/network/tokens/lookalikeNames';
import type { AssetRecord } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { formatAssetBalance } from '@/utils/numbers/formatting';
import { KnownBadge } from './KnownBadge';
import { nameOf } from './useOptIn';

interface ChosenAssetProps {
  asset: AssetRecord;
  networkId: NetworkId;
  /** The minimum balance for the asset in base units. Missing until the opt-in has been validated. */
  mbrCost?: bigint;
  /**
   * Disables "Cancel" and shows "Opt In" as loading while the opt-in is running.
   */
  isProcessing: boolean;
  onOptIn: () => void;
  /**
   * The opt-in sheet passes its own onClose here, so cancelling closes the sheet and doesn't lead
   * back to the results.
   */
  onCancel: () => void;
}

/** The details of an asset, and the minimum balance that it requires. */
export function ChosenAsset({
  asset,
  networkId,
  mbrCost,
  isProcessing,
  onOptIn,
  onCancel,
}: ChosenAssetProps) {
  const styles = useThemedStyles(createStyles);
  const { total, decimals, 'unit-name': unitName } = asset.params;
  // Pairs of a label and a value. The labels are also the React keys, so they have to differ. The
  // total counts base units and only makes sense together with the decimals: a total of 1000000
  // with 6 decimals is a supply of 1.
  const details = [
    ['Asset ID', String(asset.index)],
    ['Total Supply', formatAssetBalance(total, decimals, { maxDecimals: 3 })],
    ['Decimals', String(decimals)],
  ];
  // The cost is compared with undefined, because zero is a valid cost too: a check for a falsy
  // value would leave the button loading forever at 0n. Each detail is marked as accessible as a
  // whole, so a screen reader reads the label and its value together.
  return (
    <View style={styles.chosen}>
      <View style={styles.title}>
        <Text accessibilityRole="header" style={styles.name}>
          {nameOf(asset)}
        </Text>
        {unitName && <Text style={styles.text}>{unitName}</Text>}
        {isKnownToken(asset.index, networkId) && <KnownBadge />}
      </View>
      <View>
        {details.map(([label, value]) => (
          <View key={label} accessible style={styles.detail}>
            <Text style={styles.text}>{label}</Text>
            <Text style={styles.value}>{value}</Text>
          </View>
        ))}
      </View>
      <Note icon="information-circle" color="warning">
        {optInCostText(networkId, mbrCost)}
      </Note>
      <ButtonRow>
        <GlassButton
          variant="secondary"
          label="Cancel"
          disabled={isProcessing}
          onPress={onCancel}
          fullWidth
        />
        <GlassButton
          label="Opt In"
          loading={isProcessing || mbrCost === undefined}
          onPress={onOptIn}
          fullWidth
        />
      </ButtonRow>
    </View>
  );
}

/**
 * In a detail only the value may shrink. A very large supply wraps at the right edge, while its
 * label keeps its full width.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    chosen: { gap: spacing.md },
    title: { alignItems: 'flex-start', gap: spacing.xs },
    name: { ...typography.heading3, color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    detail: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.md,
      minHeight: 40,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border,
    },
    value: { ...typography.body, flexShrink: 1, textAlign: 'right', color: colors.text },
  });
