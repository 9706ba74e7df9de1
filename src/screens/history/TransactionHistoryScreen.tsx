import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';

import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import type { AccountRecord } from '@/services/model/types';
import { useCurrentNetwork } from '@/stores/networkStore';
import {
  useAccountHistory,
  useActiveAccount,
  useHasSeveralAccounts,
  useWalletStore,
} from '@/stores/walletStore';
import { accountName } from '@/services/network/names/accountName';
import { type NetworkId, shortNetworkName } from '@/services/network/networks';
import { HistoryList } from '@/components/history/HistoryList';
import { useHistoryLoading } from '@/components/history/useHistoryLoading';
import { NetworkScope } from './NetworkScope';
import { OpenPayments } from './OpenPayments';

/** The transactions of the active account on the current network, or on the one that the user chooses here. */
export function TransactionHistoryScreen() {
  const navigation = useNavigation();
  const account = useActiveAccount();
  const hasSeveralAccounts = useHasSeveralAccounts();
  const currentNetwork = useCurrentNetwork();
  // Not a change of the current network, which would also apply to payments and all other screens
  const [chosenNetwork, chooseNetwork] = useState<NetworkId>();
  const networkId = chosenNetwork ?? currentNetwork;
  const network = shortNetworkName(networkId);
  return (
    <Screen>
      <UniversalHeader
        title="Transaction History"
        subtitle={account && hasSeveralAccounts ? `${accountName(account)} · ${network}` : network}
        showBackButton
        showAccountSelector={false}
        onBackPress={() => navigation.goBack()}
      />
      {account ? (
        <AccountHistory account={account} networkId={networkId} onChangeNetwork={chooseNetwork} />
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

interface AccountHistoryProps {
  account: AccountRecord;
  networkId: NetworkId;
  onChangeNetwork: (networkId: NetworkId) => void;
}

function AccountHistory({ account, networkId, onChangeNetwork }: AccountHistoryProps) {
  const history = useAccountHistory(account.id, networkId);
  const { loadAllTransactions, loadMoreTransactions } = useWalletStore.getState();
  const load = () => loadAllTransactions(account.id, networkId);
  useHistoryLoading(`${account.id} ${networkId}`, load);

  return (
    <HistoryList
      account={account}
      networkId={networkId}
      history={history}
      header={
        <>
          <NetworkScope networkId={networkId} onChange={onChangeNetwork} />
          <OpenPayments
            address={account.address}
            networkId={networkId}
            history={history.transactions}
          />
        </>
      }
      emptyTitle="No Transactions"
      emptyText="Your transaction history will appear here when you start using your wallet."
      onRefresh={load}
      onLoadMore={() => void loadMoreTransactions(account.id, networkId)}
    />
  );
}
