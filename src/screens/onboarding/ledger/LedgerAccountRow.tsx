/*
 * Draws one found account as a pressable row with its index, path, shortened address and balances.
 * `existsInWallet` decides what the row is: a checkbox with a chevron for a new account, or a
 * fainter button with a lock and the word 'Imported' for a known one. The row doesn't act on a
 * press itself but passes it to the list, which decides between selecting and previewing.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import type { DetectedLedgerAccount } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { CheckCircle } from '@/components/ui/content/CheckCircle';
import { CoinBalances } from './CoinBalances';

interface LedgerAccountRowProps {
  account: DetectedLedgerAccount;
  /**
   * Has no influence on the mark of an account in the wallet, since the lock is checked first.
   */
  isSelected: boolean;
  /**
   * Blocks the whole press, so during a scan the details can't be opened either.
   */
  disabled: boolean;
  onPress: () => void;
}

export function LedgerAccountRow({
  account,
  isSelected,
  disabled,
  onPress,
}: LedgerAccountRowProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  // In signer mode the balances aren't mounted at all, so this row sends no balance requests to
  // the networks.
  const isSigner = useIsSignerMode();
  // `aria-checked` is left undefined for known accounts because their role is 'button', which has
  // no checked state.
  const { derivationIndex, derivationPath, address, existsInWallet } = account;
  return (
    <Pressable
      role={existsInWallet ? 'button' : 'checkbox'}
      aria-checked={existsInWallet ? undefined : isSelected}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.row,
        isSelected && styles.selected,
        existsInWallet && styles.known,
        pressed && styles.pressed,
      ]}
    >
      <CheckCircle mark={existsInWallet ? 'locked' : isSelected ? 'selected' : 'unselected'} />
      <View style={styles.texts}>
        <View style={styles.names}>
          <Text style={styles.name}>Account #{derivationIndex}</Text>
          <Text style={styles.path}>{derivationPath}</Text>
        </View>
        <Text style={styles.address}>{formatAddress(address, 10, 8)}</Text>
        {!isSigner && <CoinBalances address={address} />}
      </View>
      {existsInWallet ? (
        <Text style={styles.path}>Imported</Text>
      ) : (
        <Icon name="chevron-forward" size={20} color={textMuted} />
      )}
    </Pressable>
  );
}

/**
 * In the row's style array later entries win. `selected` must therefore follow `row` to replace
 * its border colour, and `pressed` must follow it to replace the background.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      padding: spacing.md,
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderColor: colors.border,
      backgroundColor: colors.glassBackground,
    },
    selected: { borderColor: colors.primary },
    known: { opacity: 0.6 },
    pressed: { backgroundColor: colors.surfacePressed },
    texts: { flex: 1 },
    names: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'baseline',
      columnGap: spacing.sm,
    },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    path: { ...typography.caption, color: colors.textMuted },
    address: { ...typography.bodySmall, fontFamily: monospace, color: colors.textSecondary },
  });
