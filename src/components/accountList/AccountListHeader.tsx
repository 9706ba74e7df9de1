/*
 * Renders the head of the account list: a title, the buttons to add an account and to close, and
 * below them a search field if `search` is given. It holds no state of its own, so the search text
 * lives with the owner, which also does the filtering. Presses and typing are passed straight on
 * to the callbacks.
 */
import { BottomSheetTextInput } from '@gorhom/bottom-sheet';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import type { Theme } from '../../theme/theme';
import { useThemeColors, useThemedStyles } from '../../theme/useTheme';
import { Icon } from '../Icon';

interface AccountListHeaderProps {
  onAdd?: () => void;
  onClose: () => void;
  /** Without it there is no search field. */
  search?: { text: string; onChange: (text: string) => void };
}

/**
 * The field is controlled: `onChange` has to store the new text and hand it back as `search.text`,
 * or typing has no lasting effect. `BottomSheetTextInput` works with the sheet's keyboard handling
 * and so needs a bottom sheet around this header.
 */
export function AccountListHeader({ onAdd, onClose, search }: AccountListHeaderProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  return (
    <View style={styles.header}>
      <View style={styles.line}>
        <Text accessibilityRole="header" style={styles.title}>
          Select Account
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Add account"
          onPress={onAdd}
          style={({ pressed }) => [styles.add, pressed && styles.pressed]}
        >
          <Icon name="add" size={18} color={colors.primary} />
          <Text style={styles.addText}>Add</Text>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Close"
          hitSlop={6}
          onPress={onClose}
          style={({ pressed }) => [styles.close, pressed && styles.pressed]}
        >
          <Icon name="close" size={22} color={colors.textSecondary} />
        </Pressable>
      </View>
      {search && (
        <View style={styles.search}>
          <Icon name="search" size={18} color={colors.textMuted} />
          <BottomSheetTextInput
            accessibilityLabel="Search accounts"
            placeholder="Search accounts..."
            placeholderTextColor={colors.placeholder}
            autoCapitalize="none"
            autoCorrect={false}
            value={search.text}
            onChangeText={search.onChange}
            style={styles.field}
          />
        </View>
      )}
    </View>
  );
}

/**
 * The title takes the free width, so both buttons sit at the far end. `add` has a `minHeight`
 * instead of a height so that it can grow with larger system fonts. In `field`, `lineHeight:
 * undefined` must come after the spread, because it removes the line height that `typography.body`
 * may bring; the fixed height of 44 sets the size of the field.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    header: { gap: spacing.md, paddingHorizontal: spacing.md, paddingBottom: spacing.md },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading3, flex: 1, color: colors.text },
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
    close: {
      width: 36,
      height: 36,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    search: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
      borderRadius: borderRadius.md,
      borderWidth: 1,
      borderColor: colors.inputBorder,
      backgroundColor: colors.inputBackground,
    },
    field: { ...typography.body, lineHeight: undefined, flex: 1, height: 44, color: colors.text },
  });
