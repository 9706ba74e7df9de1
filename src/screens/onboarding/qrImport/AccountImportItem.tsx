import { StyleSheet, Text, View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { Toggle } from '@/components/ui/buttons/Toggle';
import { Icon, type IconName } from '@/components/ui/Icon';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { isImportable } from '@/services/accountImport/scannedAccounts';
import type { ScannedAccount } from '@/services/accountImport/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { isValidAddress } from '@/utils/codecs/address';

interface AccountImportItemProps {
  account: ScannedAccount;
  isSelected: boolean;
  onToggleSelection: (id: string) => void;
  onNameChange: (id: string, name: string) => void;
}

type Badge = [icon: IconName, color: 'info' | 'success' | 'warning' | 'error', text: string];

const kinds: Record<ScannedAccount['type'], Badge> = {
  standard: ['key', 'info', 'Full Account'],
  watch: ['eye', 'success', 'Watch Account'],
};

function statusOf({ isValid, errorMessage, isDuplicate, isUpgrade }: ScannedAccount): Badge {
  if (!isValid) return ['close-circle', 'error', errorMessage || 'Invalid'];
  if (isDuplicate) return ['warning', 'warning', 'Already exists'];
  if (isUpgrade) return ['arrow-up-circle', 'info', 'Upgrade watch account'];
  return ['checkmark-circle', 'success', 'Ready to import'];
}

export function AccountImportItem(props: AccountImportItemProps) {
  const { account, isSelected, onToggleSelection, onNameChange } = props;
  const { id, importAdvice } = account;
  const styles = useThemedStyles(createStyles);
  const canImport = isImportable(account);
  // It may be good although the key is not
  const address = isValidAddress(account.address) ? account.address : undefined;
  const shortAddress = formatAddress(address);
  return (
    <GlassCard>
      <View style={styles.row}>
        <AccountAvatar
          address={address}
          size={48}
          useIlumoAvatar={false}
          style={!canImport && styles.faded}
        />
        <View style={styles.texts}>
          <Text style={[styles.address, !canImport && styles.muted]}>{shortAddress}</Text>
          <BadgeLine mark={kinds[account.type]} />
          <BadgeLine mark={statusOf(account)} />
          {importAdvice && <Text style={styles.advice}>{importAdvice}</Text>}
        </View>
        <Toggle
          accessibilityLabel={`Import ${shortAddress}`}
          value={isSelected}
          disabled={!canImport}
          onValueChange={() => onToggleSelection(id)}
        />
      </View>
      {isSelected && canImport && (
        <View style={styles.name}>
          <GlassInput
            size="sm"
            label="Account Name:"
            accessibilityLabel={`Account name of ${shortAddress}`}
            placeholder="Enter account name"
            maxLength={50}
            value={account.name}
            onChangeText={(name) => onNameChange(id, name)}
          />
        </View>
      )}
    </GlassCard>
  );
}

function BadgeLine({ mark: [icon, name, text] }: { mark: Badge }) {
  const styles = useThemedStyles(createStyles);
  const color = useThemeColors()[name];
  return (
    <View style={styles.mark}>
      <Icon name={icon} size={14} color={color} />
      <Text style={[styles.markText, { color }]}>{text}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    texts: { flex: 1, gap: 2 },
    address: { ...typography.bodySmall, fontFamily: monospace, color: colors.text },
    muted: { color: colors.textMuted },
    faded: { opacity: 0.5 },
    mark: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    markText: { ...typography.caption, flexShrink: 1, fontWeight: '600' },
    advice: { ...typography.bodySmall, color: colors.textSecondary },
    name: { marginTop: spacing.md },
  });
