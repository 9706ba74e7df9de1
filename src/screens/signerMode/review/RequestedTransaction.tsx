import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon, type IconName } from '@/components/ui/Icon';
import { KEEPS_MINIMUM_TEXT } from '@/components/signing/review/TransactionSummary';
import { RiskNote } from '@/components/signing/review/RiskNote';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { DecodedTransactionType } from '@/services/signer/decodeTransaction';
import type { TokenAmount } from '@/services/transactions/review/types';
import {
  formatWithSymbol,
  formatCoinsWithSymbol,
} from '@/services/transactions/review/formatWithSymbol';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatCoins } from '@/utils/numbers/formatting';
import { noLabels, type RequestedItem } from './readReview';

const kinds: Record<DecodedTransactionType, [label: string, icon: IconName]> = {
  payment: ['Payment', 'arrow-forward-circle-outline'],
  asset_transfer: ['Asset Transfer', 'swap-horizontal-outline'],
  app_call: ['Application Call', 'code-slash-outline'],
  asset_config: ['Asset Configuration', 'settings-outline'],
  asset_freeze: ['Asset Freeze', 'snow-outline'],
  key_registration: ['Key Registration', 'key-outline'],
  state_proof: ['State Proof', 'document-text-outline'],
  unknown: ['Transaction', 'help-circle-outline'],
};

interface RequestedTransactionProps {
  item: RequestedItem;
  /** Its position in the group, such as "1 of 3". */
  position?: string;
}

/** The summary of a transaction: what it transfers, and all its risks for the signer. */
export function RequestedTransaction({ item, position }: RequestedTransactionProps) {
  const { transaction, summary } = item;
  const { sender, appId, rekeyTo, closeRemainderTo } = transaction;
  const { amount, takenFrom, risks, fee, networkId } = summary;
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const [label, icon] = kinds[transaction.type];
  const receiver = transaction.receiver ?? (amount && summary.to);
  return (
    <GlassCard>
      <View style={styles.content}>
        <View style={styles.header}>
          <Icon name={icon} size={24} color={primary} />
          <Text accessibilityRole="header" style={styles.label}>
            {label}
          </Text>
          {position && <Text style={styles.text}>{position}</Text>}
        </View>
        {amount !== undefined && amount.amount > 0n && (
          <TransferredAmount {...amount} networkId={networkId} />
        )}
        {summary.isBalanceGuard && <Text style={styles.text}>{KEEPS_MINIMUM_TEXT}</Text>}
        <Row label="From" value={formatAddress(sender)} />
        {takenFrom && <Row label="Taken from" value={formatAddress(takenFrom)} />}
        {receiver && <Row label="To" value={formatAddress(receiver)} />}
        <Row label="Fee" value={formatCoinsWithSymbol(fee, networkId)} />
        {!!appId && <Row label="App ID" value={String(appId)} />}
        {rekeyTo && (
          <Text style={[styles.text, styles.warning]}>
            {`This transaction rekeys the account to ${formatAddress(rekeyTo)}`}
          </Text>
        )}
        {closeRemainderTo && (
          <Text style={[styles.text, styles.error]}>
            {`This transaction closes the account to ${formatAddress(closeRemainderTo)}`}
          </Text>
        )}
        {risks.map((risk) => (
          <RiskNote
            key={risk.title}
            {...risk}
            amount={risk.amount && formatWithSymbol(risk.amount, noLabels, networkId)}
          />
        ))}
      </View>
    </GlassCard>
  );
}

function TransferredAmount({ amount, token, networkId }: TokenAmount & { networkId?: NetworkId }) {
  const styles = useThemedStyles(createStyles);
  const isCoin = token.kind === 'native';
  const currency = networkId ? getNetworkConfig(networkId).currency : 'TOKEN';
  return (
    <View>
      <Text adjustsFontSizeToFit numberOfLines={1} style={styles.amount}>
        {isCoin ? formatCoins(amount) : String(amount)}
      </Text>
      <Text style={styles.text}>
        {isCoin ? currency : `base units of ${token.kind === 'asa' ? 'ASA' : 'token'} #${token.id}`}
      </Text>
    </View>
  );
}

function Row({ label, value }: { label: string; value: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.text}>{label}</Text>
      <Text style={styles.value}>{value}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    header: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    label: { ...typography.heading3, flex: 1, color: colors.text },
    amount: { ...typography.heading1, color: colors.text },
    row: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    value: { ...typography.bodySmall, flexShrink: 1, textAlign: 'right', color: colors.text },
    warning: { fontWeight: '600', color: colors.warning },
    error: { fontWeight: '600', color: colors.error },
  });
