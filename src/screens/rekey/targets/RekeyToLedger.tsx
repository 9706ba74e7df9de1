import { StyleSheet, Text, View } from 'react-native';

import { useLedgerDevices } from '@/components/ledger/useLedgerDevices';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Icon } from '@/components/ui/Icon';
import { ListRow } from '@/components/ui/rows/ListRow';
import { OptionList, OptionRow } from '@/components/ui/rows/OptionRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import type { LedgerAccountRecord } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { ConnectLedger } from './ConnectLedger';
import { Section, StatusLine } from './Section';

interface RekeyToLedgerProps {
  ledgerAccounts: readonly LedgerAccountRecord[];
  selectedAccountId?: string;
  onSelectAccount: (account: LedgerAccountRecord) => void;
  onImportLedgerAccounts: () => void;
}

// prettier-ignore
const statuses = {
  connected: { color: '#10B981', icon: 'ellipse', badge: 'Connected', line: 'Device connected' },
  available: { color: '#F59E0B', icon: 'alert-circle', badge: 'Needs connection', line: 'Connect device to continue' },
  unavailable: { color: '#EF4444', icon: 'close-circle', badge: 'Unavailable', line: 'Device unavailable' },
} as const;

/** Lets the user select a Ledger account as the target, and shows the state of each account's device. */
export function RekeyToLedger(props: RekeyToLedgerProps) {
  const { ledgerAccounts, selectedAccountId, onSelectAccount } = props;
  const { primary } = useThemeColors();
  const devices = useLedgerDevices();
  const selected = ledgerAccounts.find(({ id }) => id === selectedAccountId);
  const deviceOf = (account?: LedgerAccountRecord) =>
    devices.find(({ id }) => id === account?.deviceId);
  const shownDevice = devices.find(({ connected }) => connected) ?? deviceOf(selected);

  if (ledgerAccounts.length === 0) {
    return (
      <View>
        <PageNotice
          icon="hardware-chip-outline"
          title="No Ledger accounts available"
          text="Import a Ledger account first, then rekey to it."
        />
        <GlassButton label="Import from Ledger" onPress={props.onImportLedgerAccounts} />
      </View>
    );
  }
  return (
    <Section
      title="Ledger Signing Account"
      subtitle="Select the Ledger account that will control this address"
    >
      <ConnectLedger deviceId={selected?.deviceId} />
      {shownDevice && (
        <GlassCard>
          <ListRow
            picture={<Icon name="hardware-chip-outline" size={24} color={primary} />}
            title={shownDevice.name || 'Ledger Device'}
            subtitle={`${shownDevice.type === 'ble' ? 'Bluetooth' : 'USB'} · ${shownDevice.id}`}
          />
        </GlassCard>
      )}
      <OptionList label="Ledger Signing Account">
        {ledgerAccounts.map((account) => (
          <OptionRow
            key={account.id}
            label={account.label || 'Ledger Account'}
            detail={formatAddress(account.address)}
            isSelected={account === selected}
            onPress={() => onSelectAccount(account)}
          >
            <AccountDetails account={account} device={deviceOf(account)} />
          </OptionRow>
        ))}
      </OptionList>
    </Section>
  );
}

function AccountDetails(props: { account: LedgerAccountRecord; device?: LedgerDeviceInfo }) {
  const { account, device } = props;
  const styles = useThemedStyles(createStyles);
  const { color, icon, badge, line } =
    statuses[device?.connected ? 'connected' : device ? 'available' : 'unavailable'];
  return (
    <View style={styles.particulars}>
      <Text style={styles.path}>
        {`Path ${account.derivationPath} · Index #${account.derivationIndex}`}
      </Text>
      <View style={[styles.badge, { backgroundColor: withAlpha(color, 0.15) }]}>
        <Icon name="ellipse" size={8} color={color} />
        <Text style={styles.badgeText}>{badge}</Text>
      </View>
      <StatusLine icon={icon} color={color}>
        {line}
      </StatusLine>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    particulars: { gap: spacing.xs },
    path: { ...typography.caption, color: colors.textSecondary },
    badge: {
      flexDirection: 'row',
      alignItems: 'center',
      alignSelf: 'flex-start',
      gap: spacing.xs,
      paddingHorizontal: spacing.sm,
      paddingVertical: 2,
      borderRadius: borderRadius.pill,
    },
    badgeText: { ...typography.caption, fontWeight: '600', color: colors.text },
  });
