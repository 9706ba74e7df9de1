import { useNavigation } from '@react-navigation/native';

import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import type { AccountRecord } from '@/services/model/types';
import { useCurrentNetworkConfig } from '@/stores/networkStore';
import { useAccountState, useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { shortNetworkName } from '@/services/network/networks';
import { HistoryList } from '@/components/history/HistoryList';
import { useHistoryLoading } from '@/components/history/useHistoryLoading';
import { NetworkScope } from './NetworkScope';
import { OpenPayments } from './OpenPayments';

/** The transactions of the active account on the current network. */
export function TransactionHistoryScreen() {
  const navigation = useNavigation();
  const account = useActiveAccount();
  const { id: networkId } = useCurrentNetworkConfig();
  return (
    <Screen>
      <UniversalHeader
        title="Transaction History"
        subtitle={shortNetworkName(networkId)}
        showBackButton
        showAccountSelector={false}
        onBackPress={() => navigation.goBack()}
      />
      {account ? (
        <AccountHistory account={account} />
      ) : (
        <PageNotice
          icon="person-outline"
          title="No active account"
          text="Add or choose an account to see its transactions."
        />
      )}
    </Screen>
  );
}

function AccountHistory({ account }: { account: AccountRecord }) {
  const { id: networkId } = useCurrentNetworkConfig();
  const { recentTransactions, transactionsPagination, historyOutcome, isTransactionsLoading } =
    useAccountState(account.id);
  const isLoaded = historyOutcome === 'loaded';
  const load = () => useWalletStore.getState().loadAllTransactions(account.id);

  const state = { outcome: historyOutcome, isLoading: isTransactionsLoading };
  useHistoryLoading(`${account.id} ${networkId}`, state, load);

  return (
    <HistoryList
      account={account}
      networkId={networkId}
      history={{
        transactions: recentTransactions,
        ...state,
        nextToken: transactionsPagination?.nextToken,
        completeSince: transactionsPagination?.completeSince,
        hasMore: isLoaded && !!transactionsPagination?.hasMore,
        isLoadingMore: isLoaded && !!transactionsPagination?.isLoadingMore,
      }}
      header={
        <>
          <NetworkScope networkId={networkId} />
          <OpenPayments
            address={account.address}
            networkId={networkId}
            history={recentTransactions}
          />
        </>
      }
      emptyTitle="No Transactions"
      emptyText="Your transaction history will appear here when you start using your wallet."
      onRefresh={load}
      onLoadMore={() => void useWalletStore.getState().loadMoreTransactions(account.id)}
    />
  );
}
