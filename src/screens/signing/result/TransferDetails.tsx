import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { copyToClipboard } from '@/platform/sharing/copyToClipboard';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { DEFAULT_NETWORK_ID, getNetworkConfig } from '@/services/network/networks';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatZunBalance } from '@/utils/numbers/formatting';
import type { TransactionResultRouteParams } from '@/navigation/routes';

export function TransferDetails({ result }: { result: TransactionResultRouteParams }) {
  const { amount, assetSymbol, recipient, recipientName, fee, transactionId } = result;
  const styles = useThemedStyles(createStyles);
  const { name, nativeToken } = getNetworkConfig(result.networkId ?? DEFAULT_NETWORK_ID);
  return (
    <GlassCard>
      <Text accessibilityRole="header" style={styles.heading}>
        Transaction Details
      </Text>
      <Row label="Amount">
        <Text style={[styles.value, styles.strong]}>{`${amount} ${assetSymbol}`}</Text>
      </Row>
      <Row label="To">
        <Text style={styles.value}>{recipientName || formatAddress(recipient)}</Text>
      </Row>
      <Row label="Network">
        <Text style={styles.value}>{name}</Text>
      </Row>
      {fee > 0 && (
        <Row label="Fee">
          <Text style={styles.value}>{`${formatZunBalance(fee)} ${nativeToken}`}</Text>
        </Row>
      )}
      {transactionId && (
        <Row label="Transaction ID">
          <TransactionId id={transactionId} />
        </Row>
      )}
    </GlassCard>
  );
}

function Row({ label, children }: { label: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      {children}
    </View>
  );
}

function TransactionId({ id }: { id: string }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Copy transaction ID ${id}`}
      hitSlop={12}
      onPress={() => copyToClipboard(id, 'Transaction ID copied to clipboard')}
      style={styles.id}
    >
      <Text style={[styles.value, styles.idText]}>{`${id.slice(0, 8)}...${id.slice(-8)}`}</Text>
      <Icon name="copy-outline" size={16} color={primary} />
    </Pressable>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    heading: { ...typography.body, fontWeight: '600', color: colors.text },
    row: { flexDirection: 'row', gap: spacing.md, marginTop: spacing.sm },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    value: { ...typography.bodySmall, flex: 1, textAlign: 'right', color: colors.text },
    strong: { fontWeight: '600' },
    id: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    idText: { fontFamily: monospace, color: colors.primary },
  });
