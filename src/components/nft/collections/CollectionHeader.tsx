/*
 * Draws a card with a button and two lines of text about one collection: its name and its number
 * of items. Both texts come from helpers in `collectionTexts`, so a collection with an empty name
 * gets one made from its contract id. It keeps no state of its own: a press calls `onBack`, and
 * the parent must then show something else.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import type { NFTCollection } from '@/services/nft/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { itemsText, nameOfCollection } from './collectionTexts';
import { gap } from '@/components/nft/useGridSize';

interface CollectionHeaderProps {
  collection: NFTCollection;
  onBack: () => void;
}

/** The name of the collection whose tokens are shown, with a button back to the list of collections. */
export function CollectionHeader({ collection, onBack }: CollectionHeaderProps) {
  const styles = useThemedStyles(createStyles);
  // `Icon` takes its color as a prop, so this one color is read directly and not through
  // `createStyles`.
  const { text } = useThemeColors();
  return (
    <GlassCard padding="none" noHighlight style={styles.card}>
      <View style={styles.row}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Back to collections"
          onPress={onBack}
          style={({ pressed }) => [styles.back, pressed && styles.pressed]}
        >
          <Icon name="chevron-back" size={22} color={text} />
        </Pressable>
        <View style={styles.texts}>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.name}>
            {nameOfCollection(collection)}
          </Text>
          <Text numberOfLines={1} style={styles.detail}>
            {itemsText(collection)}
          </Text>
        </View>
      </View>
    </GlassCard>
  );
}

/**
 * The button measures 48 by 48 around an icon of 22, so it reacts to presses well outside the
 * drawn arrow. `texts` has `flex: 1` and so gets the width that the button leaves; that bound is
 * what lets a long name be cut off at one line.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    card: { marginHorizontal: gap, marginBottom: spacing.md },
    row: { flexDirection: 'row', alignItems: 'center', paddingVertical: spacing.xs },
    back: {
      width: 48,
      height: 48,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.md,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1, paddingRight: spacing.md },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    detail: { ...typography.caption, color: colors.textSecondary },
  });
