/*
 * Shows an account as a chip with picture, name, shortened address and, if wanted, its balance.
 * The account comes from the props or else from the wallet store; without one the chip shows a
 * text instead. `AccountName` and `Balance` fill the middle, and `Balance` reads the amount from
 * the store by itself. The chip doesn't open anything: a press goes to `onPress`.
 */
import { StyleSheet, Text, View } from 'react-native';

import { splitLabel } from '@/services/network/names/accountName';
import type { AccountRecord } from '@/services/model/types';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { useCurrentNetwork } from '@/stores/networkStore';
import { useActiveAccount, useCoinAmount, useIsWalletInitialized } from '@/stores/walletStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountAvatar } from './avatar/AccountAvatar';
import { Icon } from '@/components/ui/Icon';
import { AnimatedPressable, usePressMotion } from '@/components/ui/motion/usePressMotion';

export interface AccountSelectorProps {
  /** Default: the active account. */
  account?: AccountRecord | null;
  /** Without it the chip only shows the account. */
  onPress?: () => void;
  /**
   * Has no effect if `compact` is set or `showsName` is false, because the balance stands below
   * the name.
   */
  showBalance?: boolean;
  /** Replaces the account's balance. Numbers are base units. */
  balance?: number | bigint | string;
  /** The smaller variant for headers, without a balance. */
  compact?: boolean;
  /** Use false if there is only space for the account's picture. */
  showsName?: boolean;
}

/**
 * Stands in for an empty label, both on the chip and in what screen readers say.
 */
const unnamed = 'Account 1';

/** The chip that shows an account and opens the account list. */
export function AccountSelector({
  account: given,
  onPress,
  showBalance = false,
  balance,
  compact = false,
  showsName = true,
}: AccountSelectorProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const motion = usePressMotion({ scale: 0.97, opacity: 0.8 });
  const active = useActiveAccount();
  // Only undefined selects the active account. An explicit null means that there is none, and the
  // chip then shows "No Account" even if the wallet has an active one.
  const account = given === undefined ? active : given;
  // Until the stored wallet has been read, a missing account doesn't mean that there is none, so
  // the chip says "Loading..." for that time.
  const isWalletRead = useIsWalletInitialized();
  return (
    <AnimatedPressable
      accessibilityRole="button"
      accessibilityLabel={
        account ? `Account selector. Current account: ${account.label || unnamed}` : undefined
      }
      accessibilityHint={onPress && 'Tap to switch accounts'}
      disabled={!onPress}
      hitSlop={compact ? 4 : 0}
      onPress={onPress}
      onPressIn={motion.onPressIn}
      onPressOut={motion.onPressOut}
      style={[styles.chip, compact && styles.compact, motion.style]}
    >
      {account ? (
        <>
          <AccountAvatar address={account.address} account={account} size={compact ? 24 : 28} />
          {showsName && (
            <View style={styles.texts}>
              <AccountName account={account} />
              {showBalance && !compact && <Balance accountId={account.id} given={balance} />}
            </View>
          )}
        </>
      ) : (
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={[styles.texts, styles.label]}
        >
          {isWalletRead ? 'No Account' : 'Loading...'}
        </Text>
      )}
      {onPress && <Icon name="chevron-down" size={compact ? 14 : 16} color={textMuted} />}
    </AnimatedPressable>
  );
}

/**
 * Shows the label in two texts, so that a lack of space shortens the name and not the addition
 * behind it.
 */
function AccountName({ account }: { account: AccountRecord }) {
  const styles = useThemedStyles(createStyles);
  // For an address that begins with "5Abc", the label "Savings (5Abc)" gives "Savings" and
  // "(5Abc)". Other brackets, as in "Savings (old)", stay part of the name.
  const [name, addition] = splitLabel(account);
  return (
    <>
      <View style={styles.name}>
        <Text
          numberOfLines={1}
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          style={[styles.label, styles.cut]}
        >
          {name || unnamed}
        </Text>
        {addition && (
          <Text
            numberOfLines={1}
            maxFontSizeMultiplier={MAX_FONT_SCALE}
            style={[styles.label, styles.kept]}
          >
            {addition}
          </Text>
        )}
      </View>
      <Text numberOfLines={1} maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.address}>
        {formatAddress(account.address)}
      </Text>
    </>
  );
}

/** A separate component, so that a header without a balance doesn't render again when the balance changes. */
function Balance({
  accountId,
  given,
}: {
  accountId: string;
  given: AccountSelectorProps['balance'];
}) {
  const styles = useThemedStyles(createStyles);
  const known = useCoinAmount(accountId);
  const networkId = useCurrentNetwork();
  // `??` lets a given 0 or 0n count as a balance; with `||` the account's own would replace it.
  const amount = given ?? known;
  // Nothing is shown while the amount is unknown, so that it can't be mistaken for a balance of
  // zero.
  if (amount === undefined) return null;
  return (
    <Text numberOfLines={1} maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.balance}>
      {formatCoinsWithSymbol(amount, networkId)}
    </Text>
  );
}

/**
 * Missing width is shared out by `flexShrink` times the text's own width. If a name of 200 and an
 * addition of 40 are 50 too wide together, the addition gives up about 0.0001 and the name
 * practically all of the 50. `kept` still has a shrink of 1, so that it can give way once the name
 * has no width left. `compact` follows `chip` in the style list and so overrides its height and
 * radius.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    chip: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      maxWidth: '100%',
      minHeight: 44,
      paddingHorizontal: spacing.sm,
      paddingVertical: spacing.xs,
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderColor: colors.glassBorder,
      backgroundColor: colors.glassBackground,
    },
    compact: { minHeight: 36, borderRadius: borderRadius.md },
    texts: { flexShrink: 1, flexGrow: 1 },
    name: { flexDirection: 'row', gap: spacing.xs },
    cut: { flexShrink: 100_000 },
    kept: { flexShrink: 1 },
    label: { ...typography.caption, fontWeight: '600', letterSpacing: 0, color: colors.text },
    address: {
      fontFamily: monospace,
      fontSize: 10,
      lineHeight: 13,
      color: colors.textMuted,
    },
    balance: { ...typography.caption, color: colors.textSecondary },
  });
