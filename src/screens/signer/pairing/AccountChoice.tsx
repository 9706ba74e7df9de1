import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface AccountChoiceProps {
  accounts: readonly { address: string; label?: string }[];
  /** By address. */
  selected: ReadonlySet<string>;
  onChange: (selected: Set<string>) => void;
}

/** Accounts to tick, each with its address below its name. */
export function AccountChoice({ accounts, selected, onChange }: AccountChoiceProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textMuted } = useThemeColors();
  const toggle = (address: string) => {
    const next = new Set(selected);
    if (!next.delete(address)) next.add(address);
    onChange(next);
  };
  return (
    <View style={styles.list}>
      {accounts.map(({ address, label }) => {
        const isSelected = selected.has(address);
        const short = formatAddress(address);
        return (
          <Pressable
            key={address}
            role="checkbox"
            aria-checked={isSelected}
            aria-label={`${label || 'Account'}, ${short}`}
            onPress={() => toggle(address)}
            style={({ pressed }) => [
              styles.row,
              isSelected && styles.selected,
              pressed && styles.pressed,
            ]}
          >
            <Icon
              name={isSelected ? 'checkbox' : 'square-outline'}
              size={24}
              color={isSelected ? primary : textMuted}
            />
            <View style={styles.names}>
              <Text numberOfLines={1} style={styles.label}>
                {label || short}
              </Text>
              <Text style={styles.address}>{short}</Text>
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    list: { gap: spacing.sm },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      padding: spacing.md,
      borderRadius: borderRadius.md,
      borderWidth: 1,
      borderColor: colors.border,
    },
    selected: { borderColor: colors.primary },
    pressed: { backgroundColor: colors.surfacePressed },
    names: { flex: 1 },
    label: { ...typography.body, fontWeight: '600', color: colors.text },
    address: { ...typography.bodySmall, fontFamily: monospace, color: colors.textSecondary },
  });
