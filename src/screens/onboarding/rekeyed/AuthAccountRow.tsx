/*
 * Draws one found account as two press targets side by side: a check box that calls `onToggle`,
 * and the remaining area that calls `onPreview`. The row doesn't store the selection, so a new
 * check mark appears once the parent passes a changed `isSelected`. An account that is already in
 * the wallet still shows its details, but its check box is locked.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { joinNetworkNames } from '@/services/network/networks';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { CheckCircle } from '@/components/ui/content/CheckCircle';
import { NetworkBadge } from '@/components/networks/NetworkBadge';
import { assetText, coinText } from './coinText';
import type { FoundAccount } from './foundAccounts';

interface AuthAccountRowProps {
  account: FoundAccount;
  /**
   * The check mark ignores this for an account in the wallet, as 'locked' is tested first. The
   * border and `aria-checked` still follow it, so known addresses have to be kept out of the
   * selection, as `useAuthAccountSearch` does.
   */
  isSelected: boolean;
  /**
   * Not called for an account that is already in the wallet, because its check box is disabled.
   */
  onToggle: () => void;
  onPreview: () => void;
}

/** The check box selects the account. A press on the rest of the row shows its details. */
export function AuthAccountRow({ account, isSelected, onToggle, onPreview }: AuthAccountRowProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  // With an `assetCount` of 0 the balance line ends after the coins, as in '1.235 ALGO'. With 2 it
  // reads '1.235 ALGO • 2 assets'.
  const { address, authAddress, networkId, networkName, assetCount, existsInWallet } = account;
  const { otherKeyNetworks } = account;
  // The label of the check box adds the network name to this text, because one address can have a
  // row on each network, and a screen reader would otherwise announce both alike.
  const short = formatAddress(address);
  // The two pressables are siblings in a plain view rather than nested, so a press on the check
  // box doesn't open the details as well.
  return (
    <View style={[styles.row, isSelected && styles.selected]}>
      <Pressable
        role="checkbox"
        aria-checked={isSelected}
        aria-label={`Import ${short} on ${networkName}`}
        disabled={existsInWallet}
        onPress={onToggle}
        style={({ pressed }) => [styles.check, pressed && styles.pressed]}
      >
        <CheckCircle mark={existsInWallet ? 'locked' : isSelected ? 'selected' : 'unselected'} />
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityHint="Shows the details"
        onPress={onPreview}
        style={({ pressed }) => [styles.details, pressed && styles.pressed]}
      >
        <View style={styles.texts}>
          <View style={styles.names}>
            <Text style={styles.address}>{short}</Text>
            <NetworkBadge networkId={networkId} size="small" />
          </View>
          <Text style={styles.balance}>
            {coinText(account, 3)}
            {assetCount > 0 && ` • ${assetText(assetCount)}`}
          </Text>
          <Text style={styles.auth}>Rekeyed to: {formatAddress(authAddress)}</Text>
          {otherKeyNetworks.length > 0 && (
            <Text style={styles.partly}>
              Another key signs on {joinNetworkNames(otherKeyNetworks)}
            </Text>
          )}
        </View>
        <Icon name="chevron-forward" size={20} color={textMuted} />
      </Pressable>
    </View>
  );
}

/**
 * `details` takes the width that the check box leaves, and `texts` within it pushes the chevron to
 * the right edge. The padding sits in the pressables instead of in `row`, so that it belongs to
 * the areas that react to a press.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderColor: colors.border,
      backgroundColor: colors.glassBackground,
    },
    selected: { borderColor: colors.primary },
    check: { justifyContent: 'center', paddingHorizontal: spacing.md },
    details: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingVertical: spacing.md,
      paddingRight: spacing.md,
    },
    pressed: { opacity: 0.6 },
    texts: { flex: 1 },
    names: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    address: { ...typography.mono, fontFamily: monospace, fontWeight: '600', color: colors.text },
    balance: { ...typography.bodySmall, color: colors.text },
    partly: { ...typography.caption, color: colors.warning },
    auth: { ...typography.caption, color: colors.textMuted },
  });
