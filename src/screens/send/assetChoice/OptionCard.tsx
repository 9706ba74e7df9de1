import { type LayoutChangeEvent, Pressable, StyleSheet, Text } from 'react-native';
import { useFontScale } from '@/components/hooks/useFontScale';
import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import { getNetworkDisplayName } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { formatAssetBalance } from '@/utils/numbers/formatting';
import type { SendAssetOption } from '@/screens/send/form/assetOptions';
import { NetworkLabel } from '@/components/networks/NetworkLabel';

interface OptionCardProps {
  option: SendAssetOption;
  isSelected: boolean;
  disabled: boolean;
  onPress: () => void;
  onLayout: (event: LayoutChangeEvent) => void;
}

export function OptionCard({ option, isSelected, disabled, onPress, onLayout }: OptionCardProps) {
  const styles = useThemedStyles(createStyles);
  const { borderRadius } = useTheme().theme;
  const width = 152 * useFontScale(MAX_LABEL_SCALE);
  const { networkId, assetId, name, symbol, balance, decimals } = option;
  const amount = `${formatAssetBalance(balance, decimals)} ${symbol}`;
  const muted = !isSelected && styles.muted;
  return (
    <Pressable
      role="radio"
      aria-label={`${name} on ${getNetworkDisplayName(networkId)}, ${amount}`}
      aria-checked={isSelected}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      onLayout={onLayout}
      style={({ pressed }) => [(pressed || disabled) && styles.dimmed]}
    >
      <BlurredContainer
        variant={isSelected ? 'medium' : 'light'}
        borderRadius={borderRadius.lg}
        style={[styles.card, { width }, isSelected && styles.selected]}
      >
        <NetworkLabel networkId={networkId} isSelected={isSelected} />
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={[styles.name, muted]}
        >
          {name}
        </Text>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={[styles.balance, muted]}>
          {amount}
        </Text>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.id}>
          ID: {assetId}
        </Text>
      </BlurredContainer>
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    card: {
      gap: spacing.xs / 2,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
      borderWidth: 1.5,
      borderColor: 'transparent',
    },
    selected: { borderColor: colors.primary },
    dimmed: { opacity: 0.5 },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    balance: { ...typography.bodySmall, color: colors.text },
    muted: { color: colors.textSecondary },
    id: { ...typography.caption, color: colors.textMuted },
  });
