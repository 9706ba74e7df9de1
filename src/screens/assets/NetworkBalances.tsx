import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { BlurredContainer } from '@/components/ui/surfaces/BlurredContainer';
import type { NativePrices } from '@/services/network/balances/assetValues';
import type { SourceBalance } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';
import { NetworkRow } from './NetworkRow';

interface NetworkBalancesProps {
  title: string;
  subtitle?: string;
  sources: readonly SourceBalance[];
  prices: NativePrices;
  /** If missing, the rows can't be pressed. */
  onPress?: (source: SourceBalance) => void;
  /** More rows. */
  children?: ReactNode;
}

/** The balances of an asset on each network. */
export function NetworkBalances({
  title,
  subtitle,
  sources,
  prices,
  onPress,
  children,
}: NetworkBalancesProps) {
  const styles = useThemedStyles(createStyles);
  const { borderRadius } = useTheme().theme;
  return (
    <BlurredContainer borderRadius={borderRadius.lg}>
      <View style={styles.heading}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
      </View>
      {sources.map((source) => (
        <NetworkRow
          key={`${source.networkId}-${source.balance.assetId}`}
          source={source}
          prices={prices}
          onPress={onPress}
        />
      ))}
      {children}
    </BlurredContainer>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    heading: { padding: spacing.md, paddingBottom: spacing.sm },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    subtitle: { ...typography.bodySmall, color: colors.textMuted },
  });
