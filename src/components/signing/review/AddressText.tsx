import { StyleSheet, Text } from 'react-native';

import { useAccountTypeLabel } from '@/components/accounts/list/useAccountTypeLabel';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { useAccounts } from '@/stores/walletStore';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/**
 * The label and the short address of an own account. Any other address is shown in full, because similar-looking ones
 * may differ only in the middle.
 */
export function AddressText({ address }: { address: string }) {
  const styles = useThemedStyles(createStyles);
  const account = useAccounts().find((one) => one.address === address);
  if (account?.type === AccountType.WATCH) return <WatchedAccount account={account} />;
  if (!account)
    return (
      <Text selectable style={[styles.text, styles.mono]}>
        {address}
      </Text>
    );
  return (
    <Text style={styles.text}>
      {account.label && `${account.label} `}
      <Text accessibilityLabel={address} style={styles.mono}>
        {formatAddress(address, 4, 4)}
      </Text>
    </Text>
  );
}

/** It may belong to anybody, and its label may come from a scanned code and be that of an own account. */
function WatchedAccount({ account }: { account: AccountRecord }) {
  const styles = useThemedStyles(createStyles);
  const type = useAccountTypeLabel(account);
  return (
    <Text selectable style={styles.text}>
      {`${account.label ? `${account.label} ` : ''}(${type}) `}
      <Text style={styles.mono}>{account.address}</Text>
    </Text>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.bodySmall, maxWidth: '100%', color: colors.text },
    mono: { ...typography.mono, letterSpacing: 0, fontFamily: monospace },
  });
