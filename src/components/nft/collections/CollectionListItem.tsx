/*
 * Draws one collection as a row that can be pressed, with a picture, a name, the contract id and
 * the counts. The texts and the picture's address are derived from the collection by
 * `collectionTexts`, and the screen reader's label is put together from the same values as the
 * visible text. A press hands the whole collection back to the parent.
 */
import { memo, useMemo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Icon } from '@/components/ui/Icon';
import type { NFTCollection } from '@/services/nft/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { itemsText, nameOfCollection, ownersText, pictureOfCollection } from './collectionTexts';
import { NFTPicture } from '@/components/nft/NFTPicture';

interface CollectionListItemProps {
  collection: NFTCollection;
  /**
   * Gets the collection as an argument, so one function can serve all rows. It should stay the
   * same between renders, or `memo` below has no effect.
   */
  onPress: (collection: NFTCollection) => void;
}

export const CollectionListItem = memo(function CollectionListItem({
  collection,
  onPress,
}: CollectionListItemProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textMuted } = useThemeColors();
  const isNarrow = useScaledWidth() < NARROW;
  // Without a picture of its own, the collection's first token has its metadata parsed here, so
  // the result is kept until the collection changes.
  const picture = useMemo(() => pictureOfCollection(collection), [collection]);
  // With 5 items and 3 owners the row shows "5 items • 3 owners". With 0 owners the second entry
  // is `false` and is filtered out, which leaves "5 items" without a bullet.
  const counts = [
    itemsText(collection),
    collection.uniqueOwners > 0 && ownersText(collection),
  ].filter(Boolean);
  // The comparison gives a boolean, which JSX leaves out when false. A plain 0 would be rendered
  // as text outside a `Text`, which React Native doesn't allow.
  const isVerified = collection.verified === 1;
  const name = nameOfCollection(collection);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[name, isVerified && 'verified', ...counts].filter(Boolean).join(', ')}
      onPress={() => onPress(collection)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <NFTPicture url={picture} size={64} icon="images-outline" />
      <View style={styles.texts}>
        <View style={styles.title}>
          <Text numberOfLines={isNarrow ? 2 : 1} style={styles.name}>
            {name}
          </Text>
          {isVerified && <Icon name="checkmark-circle" size={16} color={primary} />}
        </View>
        <Text style={styles.detail}>Contract: {collection.contractId}</Text>
        <Text style={styles.detail}>{counts.join(' • ')}</Text>
      </View>
      <Icon name="chevron-forward" size={20} color={textMuted} />
    </Pressable>
  );
});

/**
 * `flexShrink` on the name makes a long one give way to the check mark beside it.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      padding: spacing.sm,
      marginBottom: spacing.sm,
      borderRadius: borderRadius.xl,
      backgroundColor: colors.glassBackground,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    title: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    name: { ...typography.body, flexShrink: 1, fontWeight: '600', color: colors.text },
    detail: { ...typography.caption, color: colors.textSecondary },
  });
