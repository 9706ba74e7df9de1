/*
 * Shows a card with the number of signable accounts, a button to add one, and a row for each
 * account or a notice when there are none. The list comes from the wallet store through a hook, so
 * this code does no filtering of its own and adding is left to the caller's callback. Each row is
 * drawn by a small component that turns a record into a name, a formatted address and, for some, a
 * Ledger tag.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FadeInDown } from 'react-native-reanimated';

import { ListRow } from '@/components/ui/rows/ListRow';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { EnteringView } from '@/components/ui/motion/EnteringView';
import { Icon } from '@/components/ui/Icon';
import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { useSignableAccounts } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** Lists the accounts whose key is on this phone or on a Ledger. */
export function SigningAccounts({ onAdd }: { onAdd: () => void }) {
  const styles = useThemedStyles(createStyles);
  // The heading's count, the empty notice and the rows are taken from this one array, so they
  // can't disagree.
  const accounts = useSignableAccounts();
  // The rows fade in one after another: the first waits 100 ms, the third 100 + 50 * 2 = 200 ms.
  // They are keyed by account id rather than by index, so removing an account doesn't make the
  // rows below it mount and animate again.
  return (
    <GlassCard>
      <View style={styles.row}>
        <Text accessibilityRole="header" style={styles.heading}>
          {`Signing Accounts (${accounts.length})`}
        </Text>
        <GlassButton variant="ghost" size="sm" icon="add" label="Add" onPress={onAdd} />
      </View>
      {accounts.length === 0 && <NoAccounts />}
      {accounts.map((account, i) => (
        <EnteringView key={account.id} entering={FadeInDown.delay(100 + 50 * i)}>
          <Account account={account} />
        </EnteringView>
      ))}
    </GlassCard>
  );
}

/**
 * Marked as accessible as a whole, so a screen reader treats name, address and tag as one element
 * instead of stopping at each.
 */
function Account({ account }: { account: AccountRecord }) {
  const { address, label } = account;
  const styles = useThemedStyles(createStyles);
  // An empty label falls back to "Account", which is why the test is || and not ??. The tag
  // depends on the type that ownAccount gives, not on the record's own type field, as the list can
  // hold rekeyed accounts.
  return (
    <View accessible style={styles.account}>
      <ListRow
        // A signer is offline and can't load avatars
        picture={<AccountAvatar address={address} size={40} useIlumoAvatar={false} />}
        title={label || 'Account'}
        subtitle={formatAddress(address)}
        isCode
        wraps
        right={
          ownAccount(account).type === AccountType.LEDGER && <Text style={styles.text}>Ledger</Text>
        }
      />
    </View>
  );
}

/**
 * Has no button of its own: the Add button in the card's heading row stays visible above it and is
 * the way on.
 */
function NoAccounts() {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  return (
    <View style={styles.empty}>
      <Icon name="wallet-outline" size={40} color={textMuted} />
      <Text style={styles.label}>No Signable Accounts</Text>
      <Text style={styles.text}>Create or import an account to use this device for signing.</Text>
    </View>
  );
}

/**
 * The heading's flex: 1 takes up the free width and so pushes the Add button to the far edge. The
 * text style serves both the Ledger tag and the empty notice.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    heading: { ...typography.body, flex: 1, fontWeight: '600', color: colors.text },
    account: { paddingVertical: spacing.sm },
    label: { ...typography.body, fontWeight: '500', color: colors.text },
    empty: { alignItems: 'center', gap: spacing.sm, padding: spacing.md },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
