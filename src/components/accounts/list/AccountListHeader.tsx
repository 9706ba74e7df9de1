/*
 * Draws the top of the account list: a title with a close button, and below it a search field if
 * the caller wants one. Both extras depend on their props: without `onAdd` there is no add button,
 * and without `search` no field. The header keeps no state, so the search text and the filtering
 * belong to the caller.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Icon } from '@/components/ui/Icon';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';

interface AccountListHeaderProps {
  onAdd?: () => void;
  onClose: () => void;
  /** Adds a search field. */
  search?: { text: string; onChange: (text: string) => void };
}

/**
 * The field is controlled: typed text goes to `search.onChange` and shows up only when it comes
 * back as `search.text`. Correction and capitalization are off, as they would alter typed
 * addresses and names.
 */
export function AccountListHeader({ onAdd, onClose, search }: AccountListHeaderProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.header}>
      <SheetHeader
        title="Select Account"
        onClose={onClose}
        action={onAdd && <AddButton onPress={onAdd} />}
      />
      {search && (
        <View style={styles.search}>
          <GlassInput
            size="sm"
            leftIcon="search"
            placeholder="Search accounts..."
            accessibilityLabel="Search accounts"
            autoCapitalize="none"
            autoCorrect={false}
            clearButton
            value={search.text}
            onChangeText={search.onChange}
          />
        </View>
      )}
    </View>
  );
}

/**
 * Looks 36 points high at minimum, but reacts to touches in 44, as `hitSlop` adds 4 on each side.
 */
function AddButton({ onPress }: { onPress: () => void }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Add account"
      hitSlop={4}
      onPress={onPress}
      style={({ pressed }) => [styles.add, pressed && styles.pressed]}
    >
      <Icon name="add" size={18} color={primary} />
      <Text style={styles.addText}>Add</Text>
    </Pressable>
  );
}

/**
 * Shared by the header and its add button, which each call `useThemedStyles` with it.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    header: { gap: spacing.md, paddingBottom: spacing.sm },
    search: { paddingHorizontal: spacing.md },
    add: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      minHeight: 36,
      paddingHorizontal: spacing.md,
      borderRadius: borderRadius.pill,
      borderWidth: 1,
      borderColor: colors.primary,
    },
    addText: { ...typography.bodySmall, fontWeight: '600', color: colors.primary },
    pressed: { backgroundColor: colors.surfacePressed },
  });
