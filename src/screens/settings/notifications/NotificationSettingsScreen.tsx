import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';

import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { isSupabaseConfigured } from '@/services/backend/client';
import type { AccountRecord } from '@/services/model/types';
import { useAppMode } from '@/stores/remoteSignerStore';
import { useAccounts, useActiveAccount, useIsWalletInitialized } from '@/stores/walletStore';
import { NotificationCards } from './NotificationCards';
import { useNotificationSettings } from './useNotificationSettings';

/** The push notifications of one account, which can be selected in the header. */
export function NotificationSettingsScreen() {
  const navigation = useNavigation();
  const isSigner = useAppMode() === 'signer';
  const active = useActiveAccount();
  const [selectedId, setSelectedId] = useState(active?.id);
  const [isListOpen, setListOpen] = useState(false);
  const account = useAccounts().find(({ id }) => id === selectedId) ?? active;
  const isWalletRead = useIsWalletInitialized();
  const closeList = () => setListOpen(false);
  return (
    <Screen>
      <UniversalHeader
        title="Notifications"
        account={account}
        showBackButton
        onBackPress={() => navigation.goBack()}
        onAccountSelectorPress={() => setListOpen(true)}
      />
      {isSigner ? (
        <PageNotice
          icon="notifications-off"
          title="Notifications Unavailable"
          text="A signer stays offline. Switch notifications on in the wallet that it signs for."
        />
      ) : !isSupabaseConfigured() ? (
        <PageNotice
          icon="notifications-off"
          title="Notifications Unavailable"
          text="Push notifications are not configured for this app. Please contact support if you believe this is an error."
        />
      ) : account ? (
        <AccountNotifications key={account.address} account={account} />
      ) : isWalletRead ? (
        <PageNotice icon="wallet-outline" text="No account selected" />
      ) : (
        <PageLoading text="Loading preferences..." />
      )}
      <AccountListModal
        isVisible={isListOpen}
        onClose={closeList}
        onAddAccount={closeList}
        onAccountSelect={setSelectedId}
      />
    </Screen>
  );
}

function AccountNotifications({ account }: { account: AccountRecord }) {
  const settings = useNotificationSettings(account.address);
  if (settings.status === 'loading') return <PageLoading text="Loading preferences..." />;
  // Not shown as disabled, because enabling would then overwrite the stored preferences with the defaults
  if (settings.status === 'failed')
    return (
      <PageNotice
        icon="cloud-offline"
        text="Your notification preferences could not be loaded."
        onRetry={settings.retry}
      />
    );
  return <NotificationCards settings={settings} isWatchAccount={account.type === 'watch'} />;
}
