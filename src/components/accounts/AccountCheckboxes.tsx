/*
 * Renders a list of accounts in which several can be selected. The selection belongs to the
 * parent: a press builds a changed copy of the set and passes it to `onChange`, and the new marks
 * show once the parent hands that set back.
 */
import { Pressable, StyleSheet, View } from 'react-native';

import { ListRow } from '@/components/ui/rows/ListRow';
import { Icon } from '@/components/ui/Icon';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface AccountCheckboxesProps {
  /**
   * Addresses must be unique, since they serve as React keys and as the identity in the selection.
   */
  accounts: readonly { address: string; label?: string }[];
  /** The addresses of the selected accounts. */
  selected: ReadonlySet<string>;
  onChange: (selected: Set<string>) => void;
  /** Why some accounts can't be selected, by address. */
  disabledReasons?: ReadonlyMap<string, string>;
}

/** A checkbox for each account, with its name and address. */
export function AccountCheckboxes({
  accounts,
  selected,
  onChange,
  disabledReasons,
}: AccountCheckboxesProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, textMuted } = useThemeColors();
  const toggle = (address: string) => {
    // The copy leaves the parent's set untouched; a set changed in place would keep its identity,
    // and React would see no new state.
    const next = new Set(selected);
    // `delete` returns true if the address was there. With A and B selected, pressing A leaves B,
    // and pressing A again finds nothing to delete and adds it.
    if (!next.delete(address)) next.add(address);
    onChange(next);
  };
  return (
    <View style={styles.list}>
      {accounts.map(({ address, label }) => {
        const isSelected = selected.has(address);
        const short = formatAddress(address);
        // A reason blocks presses in both directions, so an account that is already selected stays
        // selected. It is shown after the address and read out last, as in "Savings, address,
        // reason".
        const reason = disabledReasons?.get(address);
        return (
          <Pressable
            key={address}
            role="checkbox"
            aria-checked={isSelected}
            aria-label={[label || 'Account', short, reason].filter(Boolean).join(', ')}
            disabled={reason !== undefined}
            onPress={() => toggle(address)}
            style={({ pressed }) => [
              styles.row,
              isSelected && styles.selected,
              pressed && styles.pressed,
              reason !== undefined && styles.disabled,
            ]}
          >
            <ListRow
              picture={
                <Icon
                  name={isSelected ? 'checkbox' : 'square-outline'}
                  size={24}
                  color={isSelected ? primary : textMuted}
                />
              }
              title={label || short}
              subtitle={reason ? `${short} · ${reason}` : short}
              isCode
              wraps
            />
          </Pressable>
        );
      })}
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius }: Theme) =>
  StyleSheet.create({
    list: { gap: spacing.sm },
    row: {
      padding: spacing.md,
      borderRadius: borderRadius.md,
      borderWidth: 1,
      borderColor: colors.border,
    },
    selected: { borderColor: colors.primary },
    disabled: { opacity: 0.6 },
    pressed: { backgroundColor: colors.surfacePressed },
  });
