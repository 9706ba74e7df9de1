/*
 * Draws one account as a row with its avatar, name, address, balance and buttons. A press on the
 * row selects the account, while the buttons copy the address, start renaming or ask for deletion.
 * The row changes nothing in the wallet itself: it reports the account's id through the callbacks,
 * and `confirmDeletion` stands between the delete button and `onDelete`. The touch area for
 * selecting lies behind the content, so the layout and the `pointerEvents` in the styles depend on
 * each other.
 */
import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { hasOwnKey } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { monospace } from '@/theme/monospace';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { AccountBalanceLine } from './AccountBalanceLine';
import { copyAddressToClipboard } from '@/platform/sharing/copyToClipboard';
import { confirmDeletion } from './accountRowActions';
import { useAccountTypeLabel } from './useAccountTypeLabel';
import { RowButton, rowButtonInset } from './RowButton';

/**
 * Used for the avatar and for the indent in `below`, so that both stay in line if the size
 * changes.
 */
const AVATAR = 40;

export interface AccountListItemProps {
  account: AccountRecord;
  isActive: boolean;
  /** Replaces the account's balance. Numbers are base units. */
  balance?: number | bigint | string;
  /**
   * Gets the id as an argument, so a list can pass the same function to all rows. A new function
   * on each render would defeat the `memo` below.
   */
  onSelect: (accountId: string) => void;
  /**
   * Without this callback, the row has no rename button.
   */
  onEdit?: (accountId: string) => void;
  onDelete?: (accountId: string) => void;
  hideBalance?: boolean;
}

/** A row of the account list. Only renders again when its own account changes. */
export const AccountListItem = memo(function AccountListItem({
  account,
  isActive,
  balance,
  onSelect,
  onEdit,
  onDelete,
  hideBalance = false,
}: AccountListItemProps) {
  const styles = useThemedStyles(createStyles);
  // On narrow screens the balance and buttons move below the name. The width takes the text size
  // into account, so large text can also cause this.
  const isNarrow = useScaledWidth() < NARROW;
  const typeLabel = useAccountTypeLabel(account);
  // `||` and not `??`, so that an empty label is replaced as well.
  const name = account.label || 'Account';
  // Hides the delete button for standard accounts and for accounts that have their own key. Even
  // if this is true, the button needs `onDelete`.
  const canDelete = account.type !== AccountType.STANDARD && !hasOwnKey(account);

  // Preparing the confirmation takes time, as it is asynchronous. `isPreparingDeletion` shows this
  // on the button, and `run` keeps further presses from starting a second confirmation meanwhile.
  const { isBusy: isPreparingDeletion, run } = useOneAtATime();

  // Order matters here: later siblings are drawn on top, so the touch area must come first to stay
  // below the buttons. It has no visible text of its own, which is why its label combines the
  // name, type and address for screen readers.
  return (
    <View style={[styles.row, isNarrow && styles.stacked, isActive && styles.activeRow]}>
      {/* Behind the other elements and not around them, as a button must not contain buttons */}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={[name, typeLabel, formatAddress(account.address)]
          .filter(Boolean)
          .join(', ')}
        accessibilityState={{ selected: isActive }}
        onPress={() => onSelect(account.id)}
        style={({ pressed }) => [styles.touchArea, pressed && styles.pressed]}
      />
      <View style={[styles.identity, !isNarrow && styles.fill]}>
        <AccountAvatar
          address={account.address}
          account={account}
          size={AVATAR}
          showActiveIndicator={isActive}
        />
        <View style={styles.fill}>
          <View style={styles.names}>
            <Text style={[styles.name, isActive && styles.active]}>{name}</Text>
            {typeLabel !== '' && <Text style={styles.badge}>{typeLabel}</Text>}
          </View>
          <Text style={[styles.address, isActive && styles.active]}>
            {formatAddress(account.address)}
          </Text>
        </View>
      </View>
      <View style={[styles.side, isNarrow && styles.below]}>
        {!hideBalance && (
          <View style={styles.balance}>
            <AccountBalanceLine accountId={account.id} given={balance} />
          </View>
        )}
        <View style={styles.buttons}>
          <RowButton
            icon="copy-outline"
            label={`Copy address of ${name}`}
            onPress={() => copyAddressToClipboard(account.address)}
          />
          {onEdit && (
            <RowButton
              icon="pencil-outline"
              label={`Rename ${name}`}
              onPress={() => onEdit(account.id)}
            />
          )}
          {onDelete && canDelete && (
            <RowButton
              icon="trash-outline"
              label={`Delete ${name}`}
              isBusy={isPreparingDeletion}
              onPress={() => run(() => confirmDeletion(account, () => onDelete(account.id)))}
              destructive
            />
          )}
        </View>
      </View>
    </View>
  );
});

/**
 * `identity` and `balance` ignore touches, which then reach the touch area behind them. `side` and
 * `buttons` use `box-none`: their empty space lets touches through, but the buttons inside still
 * react. With `none`, the buttons would be dead, and with the default, the gaps between them would
 * not select the account. `below` is indented by the avatar plus its gap, so a stacked balance
 * starts exactly under the name.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      marginHorizontal: spacing.sm,
      padding: spacing.sm,
      borderRadius: borderRadius.lg,
    },
    activeRow: { backgroundColor: withAlpha(colors.primary, 0.1) },
    touchArea: { ...StyleSheet.absoluteFill, borderRadius: borderRadius.lg },
    pressed: { backgroundColor: colors.surfacePressed },
    stacked: { flexDirection: 'column', alignItems: 'stretch', gap: 0 },
    fill: { flex: 1 },
    identity: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      pointerEvents: 'none',
    },
    names: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.sm },
    name: { ...typography.body, fontWeight: '600', flexShrink: 1, color: colors.text },
    active: { color: colors.primary },
    badge: {
      ...typography.caption,
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.sm,
      overflow: 'hidden',
      color: colors.textSecondary,
      backgroundColor: colors.surfacePressed,
    },
    address: { ...typography.caption, fontFamily: monospace, color: colors.textMuted },
    side: { alignItems: 'flex-end', pointerEvents: 'box-none' },
    balance: { flexShrink: 1, pointerEvents: 'none' },
    below: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      marginLeft: AVATAR + spacing.md,
    },
    // Aligns the icons, and not their larger touch areas, with the balance and the address
    buttons: {
      flexDirection: 'row',
      marginTop: -spacing.xs,
      marginRight: -rowButtonInset,
      marginBottom: -rowButtonInset,
      pointerEvents: 'box-none',
    },
  });
