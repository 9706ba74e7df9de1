import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { type Picture, TokenPicture } from '@/components/assets/TokenPicture';
import { VerifiedTick } from '@/components/assets/VerifiedTick';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { BigAmount } from '@/components/ui/content/BigAmount';

interface AssetCardProps {
  pictures: readonly (Picture | undefined)[];
  name: string;
  isVerified: boolean;
  isArc200?: boolean;
  caption: string;
  amount: string;
  /** Missing while it isn't known. */
  value?: string;
  children?: ReactNode;
}

/** The balance of an asset, and its value. */
export function AssetCard({
  pictures,
  name,
  isVerified,
  isArc200 = false,
  caption,
  amount,
  value,
  children,
}: AssetCardProps) {
  const styles = useThemedStyles(createStyles);
  const { success } = useThemeColors();
  return (
    <GlassCard padding="lg">
      <View style={styles.card}>
        <TokenPicture pictures={pictures} size={56} />
        <View style={styles.names}>
          <Text numberOfLines={1} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.name}>
            {name}
          </Text>
          {isVerified && <VerifiedTick color={success} />}
          {isArc200 && (
            <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.badge}>
              ARC-200 Token
            </Text>
          )}
        </View>
        <Text style={styles.caption}>{caption}</Text>
        <BigAmount text={amount} />
        {value && <Text style={styles.value}>{value}</Text>}
        {children}
      </View>
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    card: { alignItems: 'center' },
    names: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      maxWidth: '100%',
      marginTop: spacing.sm,
    },
    name: { ...typography.body, flexShrink: 1, fontWeight: '600', color: colors.text },
    badge: {
      ...typography.caption,
      marginLeft: spacing.xs,
      paddingHorizontal: spacing.sm,
      paddingVertical: 2,
      borderRadius: borderRadius.pill,
      overflow: 'hidden',
      color: colors.text,
      backgroundColor: colors.surfacePressed,
    },
    caption: {
      ...typography.caption,
      marginTop: spacing.md,
      textTransform: 'uppercase',
      color: colors.textMuted,
    },
    value: { ...typography.body, color: colors.textSecondary },
  });
