import { type RouteProp, useRoute } from '@react-navigation/native';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { useGrowingCount } from '@/components/hooks/useGrowingCount';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { ListSkeleton } from '@/components/ui/rows/ListSkeleton';
import { hasRisks, RiskTitles } from '@/components/signing/review/RiskTitles';
import { SignerCard } from '@/components/signing/review/SignerCard';
import { TransactionSummary } from '@/components/signing/review/TransactionSummary';
import { useCompleteReview } from '@/components/signing/review/useCompleteReview';
import { UnifiedTransactionAuthModal } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { MAX_GROUP_SIZE } from '@/services/transactions/create/building';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { BatchOverview } from './BatchOverview';
import { Footer } from '@/components/shell/Footer';
import { useBatchReview } from './useBatchReview';
import { useBatchSigning } from './useBatchSigning';

/** Shows transactions that another screen has prepared, and returns them signed, without submitting them. */
export function UniversalTransactionSigningScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'UniversalTransactionSigning'>>();
  const { transactions, doNotSign, account, warning, title = 'Sign Transaction' } = params;
  const styles = useThemedStyles(createStyles);
  const { costs, gain, unsigned, cannotSignReason, accountType, isChecking, ...review } =
    useBatchReview(params);
  const { items, labels, isSettled } = useCompleteReview(review.items);
  const signing = useBatchSigning(params);
  const { request, isOpenerBusy } = signing;

  const sign = () => {
    if (!account) return;
    const { address } = account;
    signing.sign({
      type: 'batch_transaction',
      account,
      walletConnectParams: {
        transactions: transactions.map((txn, i) => ({
          txn,
          signers: doNotSign?.includes(i) ? [] : [address],
        })),
        accountAddress: address,
        decodedTransactions: unsigned.length === transactions.length ? unsigned : undefined,
      },
    });
  };

  return (
    <Screen>
      <UniversalHeader title={title} subtitle={params.subtitle} showAccountSelector={false} />
      <ScrollView contentContainerStyle={styles.content}>
        {isSettled ? (
          <>
            <BatchOverview
              items={items}
              costs={costs}
              gain={gain}
              labels={labels}
              account={account}
            />
            {items.length > 0 && (
              <Text accessibilityRole="header" style={styles.heading}>
                Transaction Summary
              </Text>
            )}
            <Summaries items={items} labels={labels} />
          </>
        ) : (
          <ListSkeleton showsLabel label="Reading the transactions..." />
        )}
        <SignerCard account={account} type={accountType} />
        <Text style={styles.text}>
          Carefully review all transaction details before signing. This action cannot be undone.
        </Text>
      </ScrollView>
      <Footer
        notice={<RiskTitles items={items} warning={warning} cannotSignReason={cannotSignReason} />}
      >
        <GlassButton
          variant="secondary"
          size="lg"
          label="Reject"
          disabled={isOpenerBusy}
          onPress={signing.reject}
          fullWidth
        />
        <GlassButton
          variant={warning || hasRisks(items) ? 'danger' : 'primary'}
          size="lg"
          label="Sign"
          loading={isOpenerBusy || isChecking || !isSettled}
          disabled={!account || cannotSignReason !== undefined}
          onPress={sign}
          fullWidth
        />
      </Footer>
      <UnifiedTransactionAuthModal
        visible={request !== null}
        controller={signing.controller}
        request={request}
        onComplete={signing.handleComplete}
        onCancel={signing.handleCancel}
        title="Sign Transaction"
        message="Authenticate to sign the transaction"
      />
    </Screen>
  );
}

/** A dApp may send hundreds of transactions. The first ones, usually all, are rendered at once. */
function Summaries({
  items,
  labels,
}: Pick<ReturnType<typeof useCompleteReview>, 'items' | 'labels'>) {
  const count = useGrowingCount(items.length, MAX_GROUP_SIZE);
  return items
    .slice(0, count)
    .map((item, i) => <TransactionSummary key={i} item={item} position={i + 1} labels={labels} />);
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    heading: { ...typography.body, alignSelf: 'flex-start', fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
