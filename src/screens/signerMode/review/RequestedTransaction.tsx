import { TransactionType } from 'algosdk';
import { StyleSheet, Text, View } from 'react-native';

import { ExactTransactionDetails } from '@/components/signing/review/TransactionDetails';
import { KEEPS_MINIMUM_TEXT } from '@/components/signing/review/TransactionSummary';
import { RiskNote } from '@/components/signing/review/RiskNote';
import { Icon, type IconName } from '@/components/ui/Icon';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { formatNft, formatWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import type { TokenAmount } from '@/services/transactions/review/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatCoins, formatExactAmount } from '@/utils/numbers/formatting';
import { noLabels, type RequestedItem } from './readReview';

const kinds: Partial<Record<TransactionType, [label: string, icon: IconName]>> = {
  [TransactionType.pay]: ['Payment', 'arrow-forward-circle-outline'],
  [TransactionType.axfer]: ['Asset Transfer', 'swap-horizontal-outline'],
  [TransactionType.appl]: ['Application Call', 'code-slash-outline'],
  [TransactionType.acfg]: ['Asset Configuration', 'settings-outline'],
  [TransactionType.afrz]: ['Asset Freeze', 'snow-outline'],
  [TransactionType.keyreg]: ['Key Registration', 'key-outline'],
  [TransactionType.stpf]: ['State Proof', 'document-text-outline'],
};
const otherKind = ['Transaction', 'help-circle-outline'] as const;

interface RequestedTransactionProps {
  item: RequestedItem;
  /** Its position in the group, such as "1 of 3". */
  position?: string;
}

/** The summary of a transaction: what it does to whom, and all its risks for the signer. */
export function RequestedTransaction({ item, position }: RequestedTransactionProps) {
  const { type, rekeyTo, payment, assetTransfer, applicationCall } = item.transaction;
  const { title, amount, nft, from, takenFrom, to, fee, risks, networkId } = item.summary;
  const closeTo = (payment ?? assetTransfer)?.closeRemainderTo;
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const [label, icon] = kinds[type] ?? otherKind;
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
        {title.toLowerCase() !== label.toLowerCase() && <Text style={styles.text}>{title}</Text>}
        {nft && <Text style={styles.amount}>{formatNft(nft)}</Text>}
        {amount !== undefined && amount.amount > 0n && (
          <TransferredAmount {...amount} networkId={networkId} />
        )}
        {item.summary.isBalanceGuard && <Text style={styles.text}>{KEEPS_MINIMUM_TEXT}</Text>}
        <DetailRow label="From" value={formatAddress(from)} />
        {takenFrom && <DetailRow label="Taken from" value={formatAddress(takenFrom)} />}
        {to && <DetailRow label="To" variant="code" value={to} />}
        <DetailRow label="Fee" value={formatCoinsWithSymbol(fee, networkId)} />
        {!!applicationCall?.appIndex && (
          <DetailRow label="App ID" value={String(applicationCall.appIndex)} />
        )}
        {rekeyTo && (
          <Text style={[styles.text, styles.warning]}>
            This transaction rekeys the account to{' '}
            <Text style={styles.address}>{String(rekeyTo)}</Text>
          </Text>
        )}
        {closeTo && (
          <Text style={[styles.text, styles.error]}>
            This transaction closes the account to{' '}
            <Text style={styles.address}>{String(closeTo)}</Text>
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

/** All fields of the transaction. */
export function FullDetails({ item, heading }: { item: RequestedItem; heading?: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <GlassCard>
      <View style={styles.content}>
        {heading && <Text style={styles.text}>{heading}</Text>}
        <Text accessibilityRole="header" style={styles.heading}>
          Full Transaction Details
        </Text>
        <ExactTransactionDetails item={item.summary} />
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
      {/* Smaller than in the overview above, which shows what leaves the account */}
      <Text style={styles.amount}>
        {isCoin ? formatCoins(amount) : formatExactAmount(amount, 0)}
      </Text>
      <Text style={styles.text}>
        {isCoin ? currency : `base units of ${token.kind === 'asa' ? 'ASA' : 'token'} #${token.id}`}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    header: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    label: { ...typography.heading3, flex: 1, color: colors.text },
    amount: { ...typography.body, fontWeight: '700', color: colors.text },
    heading: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    address: { ...typography.mono, letterSpacing: 0, fontFamily: monospace },
    warning: { fontWeight: '600', color: colors.warning },
    error: { fontWeight: '600', color: colors.error },
  });
