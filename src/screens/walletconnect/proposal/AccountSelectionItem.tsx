import { Pressable, StyleSheet, Text, View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { Toggle } from '@/components/ui/buttons/Toggle';
import { AccountType } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { AVAILABLE_NETWORKS, shortNetworkName } from '@/services/network/networks';
import type { SignableAccount } from '@/services/walletconnect/signableAccounts';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface AccountSelectionItemProps extends SignableAccount {
  isSelected: boolean;
  onToggleSelection: (accountId: string) => void;
}

export function AccountSelectionItem(props: AccountSelectionItemProps) {
  const { account, networks, isSelected, onToggleSelection } = props;
  const styles = useThemedStyles(createStyles);
  const label = account.label || 'Account';
  const address = formatAddress(account.address, 4, 4);
  // A watch account can only be shared if it is rekeyed to a key of this wallet on another network
  const type = account.type === AccountType.WATCH ? AccountType.REKEYED : account.type;
  const details = [address, type.toUpperCase()];
  if (networks.length < AVAILABLE_NETWORKS.length)
    details.push(`only on ${networks.map(shortNetworkName).join(' and ')}`);
  const toggle = () => onToggleSelection(account.id);
  return (
    <View style={styles.row}>
      {/* A larger touch target. Screen readers and keyboards use the switch */}
      <Pressable
        accessible={false}
        tabIndex={-1}
        onPress={toggle}
        style={[styles.row, styles.fill]}
      >
        <AccountAvatar account={account} address={account.address} />
        <View style={styles.fill}>
          <Text style={styles.label}>{label}</Text>
          <Text style={styles.detail}>{details.join(' · ')}</Text>
        </View>
      </Pressable>
      <Toggle
        accessibilityLabel={`${label}, ${address}`}
        value={isSelected}
        onValueChange={toggle}
      />
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: 48 },
    fill: { flex: 1 },
    label: { ...typography.body, fontWeight: '600', color: colors.text },
    detail: { ...typography.caption, color: colors.textSecondary },
  });
