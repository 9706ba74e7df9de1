/*
 * Draws the token of a claimable item: its picture, name, optional subtitle and id, and beside or
 * below them the amount with the symbol and a badge. The available width decides where the amount
 * goes. A hidden item keeps its layout but gets muted texts and a crossed-out eye over its
 * picture. The component holds no state and leaves all actions to its caller.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { TokenPicture } from '@/components/assets/TokenPicture';
import { VerifiedTick } from '@/components/assets/VerifiedTick';
import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Icon } from '@/components/ui/Icon';
import type { ClaimableItem } from '@/services/claims/claimableItem';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/**
 * Also sets the indent of an amount below the name. The overlay for hidden items has a fixed
 * radius of 20, half of this size, and has to change with it.
 */
const PICTURE_SIZE = 40;
/** Below this scaled width, an amount doesn't fit beside the name. */
const MIN_WIDTH_FOR_AMOUNT = 270;

interface TokenLineProps {
  item: ClaimableItem;
  subtitle?: string;
  /** Shown on the right with the symbol, or below the name. */
  amount?: string;
  /** Shown below the symbol. */
  badge?: ReactNode;
  isHidden?: boolean;
  /** The width of the controls beside it. */
  reservedWidth?: number;
}

/** The token of an allowance with its picture, name and amount. */
export function TokenLine({
  item,
  subtitle,
  amount,
  badge,
  isHidden,
  reservedWidth,
}: TokenLineProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const muted = isHidden && styles.muted;
  // A width of exactly 270 still keeps the amount on the right; only less moves it below.
  const isNarrow = useScaledWidth(reservedWidth) < MIN_WIDTH_FOR_AMOUNT;
  // The symbol and the badge belong to the block of the amount, so without an amount neither is
  // shown. The test is for an empty text: the string "0" still counts as an amount. The muted
  // style comes last in each list, so its colour replaces the normal one.
  return (
    <View style={styles.line}>
      <View>
        <TokenPicture pictures={[normalizeAssetImageUrl(item.tokenImageUrl)]} size={PICTURE_SIZE} />
        {isHidden && (
          <View style={styles.overlay}>
            <Icon name="eye-off" size={20} color="#FFFFFF" />
          </View>
        )}
      </View>
      <View style={styles.texts}>
        <View style={styles.name}>
          <Text
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={[styles.strong, muted]}
          >
            {item.tokenName}
          </Text>
          {item.tokenVerified && <VerifiedTick color={colors.primary} />}
        </View>
        {subtitle && (
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={[styles.small, muted]}>
            {subtitle}
          </Text>
        )}
        {/* The id identifies the token: anybody can create one with the name of another */}
        <Text
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={[styles.small, muted]}
        >{`ID: ${item.contractId}`}</Text>
      </View>
      {amount && (
        <View style={isNarrow ? styles.amountBelow : styles.amount}>
          <Text
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={[styles.strong, styles.digits, muted]}
          >
            {amount}
          </Text>
          <Text
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={[styles.small, muted]}
          >
            {item.tokenSymbol}
          </Text>
          {badge}
        </View>
      )}
    </View>
  );
}

/**
 * The full width of the lower amount forces it onto a line of its own in the wrapping row. Its
 * left padding is the picture's 40 plus the gap, so it starts under the name. On the right, the
 * amount gets at most 45% of the width, which leaves room for the name.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
    overlay: {
      position: 'absolute',
      inset: 0,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 20,
      backgroundColor: 'rgba(0, 0, 0, 0.55)',
    },
    texts: { flex: 1, minWidth: 0 },
    name: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    amount: { maxWidth: '45%', alignItems: 'flex-end' },
    amountBelow: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      columnGap: spacing.sm,
      width: '100%',
      paddingLeft: PICTURE_SIZE + spacing.sm,
    },
    strong: { ...typography.body, flexShrink: 1, fontWeight: '600', color: colors.text },
    digits: { maxWidth: '100%', textAlign: 'right' },
    small: { ...typography.bodySmall, maxWidth: '100%', color: colors.textSecondary },
    muted: { color: colors.textMuted },
  });
