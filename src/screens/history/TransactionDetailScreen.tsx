import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useMemo } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';

import { Quotation } from '@/components/ui/content/Quotation';
import { Icon } from '@/components/ui/Icon';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { getTransactionUrl } from '@/services/network/explorer';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { getNetworkConfig } from '@/services/network/networks';
import { useCurrentNetwork } from '@/stores/networkStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { shortenId } from '@/utils/shortenId';
import { AddressBox } from './AddressBox';
import { AmountCard } from './AmountCard';
import { encodedNoteLabel } from '@/components/history/describeTransaction';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { copyValue } from './copyValue';
import { MadeByOthers } from './MadeByOthers';
import { formatExactCoins } from '@/utils/numbers/formatting';
import { deserializeTransactionFromNavigation } from '@/navigation/transactionRoute';

const typeLabels: Record<string, string> = {
  payment: 'Payment',
  'asset-transfer': 'Asset Transfer',
  'asset-config': 'Asset Configuration',
  'application-call': 'Application Call',
  'arc200-transfer': 'ARC-200 Transfer',
};

/** The details of a transaction. */
export function TransactionDetailScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionDetail'>>();
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const endSpace = useBottomPadding();
  const currentNetwork = useCurrentNetwork();
  const networkId = params.networkId ?? currentNetwork;
  const { name: networkName } = getNetworkConfig(networkId);
  const transaction = useMemo(
    () => deserializeTransactionFromNavigation(params.transaction),
    [params.transaction],
  );
  const { id, type, from, to, fee, timestamp, confirmedRound, rekeyTo } = transaction;
  const note = transaction.note?.trim();
  const encodedLabel = encodedNoteLabel(note);

  return (
    <Screen>
      <UniversalHeader
        title="Transaction Details"
        showBackButton
        showAccountSelector={false}
        onBackPress={() => navigation.goBack()}
        rightAction={
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Open in Block Explorer"
            hitSlop={10}
            onPress={() =>
              navigation.navigate('WebView', {
                url: getTransactionUrl(id, networkId),
                title: 'Block Explorer',
              })
            }
          >
            <Icon name="open-outline" size={24} color={primary} />
          </Pressable>
        }
      />
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: endSpace }]}>
        <AmountCard {...params} transaction={transaction} />
        <DetailCard title="Details">
          <DetailRow
            label="Transaction ID"
            value={shortenId(id)}
            onCopy={() => copyValue('Transaction ID', id)}
          />
          <DetailRow
            label="Type"
            value={rekeyTo ? 'Rekeying' : (typeLabels[type] ?? 'Unknown Transaction')}
          />
          <DetailRow label="Date & Time" value={new Date(timestamp).toLocaleString()} />
          <DetailRow label="Network" value={networkName} />
          <DetailRow label="Round" value={confirmedRound ? String(confirmedRound) : 'Pending'} />
          {/* The service that reports token transfers doesn't know the fee */}
          {(type !== 'arc200-transfer' || !!fee) && (
            <DetailRow
              label="Fee"
              value={formatCoinsWithSymbol(fee, networkId, formatExactCoins)}
            />
          )}
          {params.guardFee && (
            <DetailRow
              label="Fee of Balance Checks"
              value={formatCoinsWithSymbol(BigInt(params.guardFee), networkId, formatExactCoins)}
            />
          )}
          {!!note && (
            <View style={styles.note}>
              <Text style={styles.label}>Note</Text>
              {encodedLabel ? (
                <Text style={styles.noteText}>{encodedLabel}</Text>
              ) : (
                <Quotation selectable style={styles.noteText}>
                  {note}
                </Quotation>
              )}
            </View>
          )}
        </DetailCard>
        <DetailCard title="Addresses">
          <AddressBox
            label={from === to ? 'Account' : 'From'}
            address={from}
            networkId={networkId}
          />
          {from !== to && <AddressBox label="To" address={to} networkId={networkId} />}
          {rekeyTo && (
            <AddressBox label="Signs From Then On" address={rekeyTo} networkId={networkId} />
          )}
          {/* Below them, as it is looked up and must not move them under a finger */}
          <MadeByOthers
            transaction={transaction}
            networkId={networkId}
            accountAddress={params.accountAddress}
          />
        </DetailCard>
      </ScrollView>
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    note: { gap: spacing.xs },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    noteText: { ...typography.body, color: colors.text },
  });
