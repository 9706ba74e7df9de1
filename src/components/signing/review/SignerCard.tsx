import { StyleSheet, Text, View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { AccountRecord, AccountType } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';

interface SignerCardProps {
  account?: AccountRecord;
  /** The account's type on the network of the transactions. */
  type?: AccountType;
}

export function SignerCard({ account, type = account?.type }: SignerCardProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <GlassCard>
      <Text style={styles.caption}>Sign with Account</Text>
      {account ? (
        <View style={styles.row}>
          <AccountAvatar account={account} address={account.address} />
          <View style={styles.names}>
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
              {account.label || 'Account'}
            </Text>
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.address}>
              {formatAddress(account.address, 4, 4)}
            </Text>
          </View>
          <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.caption}>
            {type?.replace('_', ' ').toUpperCase()}
          </Text>
        </View>
      ) : (
        <Text style={styles.label}>No account of this wallet can sign this.</Text>
      )}
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    caption: { ...typography.caption, color: colors.textSecondary },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, marginTop: spacing.xs },
    names: { flex: 1 },
    label: { ...typography.body, fontWeight: '600', color: colors.text },
    address: { ...typography.bodySmall, fontFamily: monospace, color: colors.textSecondary },
  });
