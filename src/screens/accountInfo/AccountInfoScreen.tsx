import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useEffect, useMemo } from 'react';

import { BalanceNotice } from '@/components/assets/BalanceNotice';
import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { IlumoProfileCard } from '@/components/names/IlumoProfileCard';
import { useRecipientProfile } from '@/components/names/useRecipientProfile';
import { SpendingWarnings } from '@/components/signing/review/SpendingWarnings';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Icon } from '@/components/ui/Icon';
import { Screen } from '@/components/ui/layout/Screen';
import type { RouteParamList } from '@/navigation/routes';
import type { AccountRecord } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { useAccountIlumoName, useActiveAccount } from '@/stores/walletStore';
import { useThemeColors } from '@/theme/useTheme';
import { formatCurrency } from '@/utils/numbers/formatting';
import { AssetDistribution } from './AssetDistribution';
import { Figures, InfoPage } from './InfoPage';
import { Consensus, NetworkBreakdown } from './NetworkCards';
import { type Portfolio, portfolioOf } from './portfolio';
import { useOnChainInfo } from './useOnChainInfo';

const OWN_TITLE = 'Account Information';
const OTHER_TITLE = 'User Profile';

/** The details of the active account or, with fewer of them, of another address. */
export function AccountInfoScreen() {
  const { navigate, goBack } = useNavigation<NavigationProp<RouteParamList>>();
  const { params } = useRoute<RouteProp<RouteParamList, 'AccountInfo'>>();
  const { primary } = useThemeColors();
  const account = useActiveAccount();
  const other = params?.address === account?.address ? undefined : params?.address;
  return (
    <Screen>
      <UniversalHeader
        title={other ? OTHER_TITLE : OWN_TITLE}
        showBackButton
        onBackPress={goBack}
        showAccountSelector={false}
        rightAction={
          !!other && (
            <RoundButton label="My account" onPress={() => navigate('AccountInfo', {})}>
              <Icon name="person" size={22} color={primary} />
            </RoundButton>
          )
        }
      />
      {!!other && <OtherAccount key={other} address={other} />}
      {!other && account && <OwnAccount key={account.id} account={account} />}
      {!other && !account && <PageNotice icon="wallet-outline" text="No account found" />}
    </Screen>
  );
}

function OwnAccount({ account }: { account: AccountRecord }) {
  const { id, address } = account;
  const name = accountName(account);
  const { age, participations, reload } = useOnChainInfo(address);
  const { nameInfo, reload: reloadName } = useAccountIlumoName(id);
  const { balance, loadState, reload: reloadBalance } = useCurrentBalance(id);
  const portfolio = useMemo(() => balance && portfolioOf(balance), [balance]);
  const unknown = loadState === 'running' ? undefined : '--';
  const refresh = () => Promise.allSettled([reloadBalance(), reloadName(), reload()]);

  useEffect(() => void reloadName(), [reloadName]);

  return (
    <InfoPage onRefresh={refresh}>
      <IlumoProfileCard
        address={address}
        name={name}
        ilumoProfile={nameInfo}
        title={nameInfo?.name ? name : OWN_TITLE}
      />
      <BalanceNotice accountId={id} loadState={loadState} onRetry={refresh} />
      <Figures
        figures={{
          'Total Portfolio': portfolio ? totalText(portfolio) : unknown,
          'Total Assets': portfolio ? String(portfolio.assetCount) : unknown,
          'Networks Active': portfolio ? String(portfolio.activeNetworks) : unknown,
          'Account Age': age,
        }}
      />
      <SpendingWarnings address={address} />
      {portfolio && <NetworkBreakdown networks={portfolio.networks} />}
      {participations && <Consensus participations={participations} onRetry={reload} />}
      {portfolio && <AssetDistribution slices={portfolio.slices} />}
    </InfoPage>
  );
}

function totalText({ total, isIncomplete }: Portfolio): string {
  if (total === undefined) return '--';
  return isIncomplete ? `${formatCurrency(total)} (incomplete)` : formatCurrency(total);
}

function OtherAccount({ address }: { address: string }) {
  const { age, participations, reload } = useOnChainInfo(address);
  const { profile } = useRecipientProfile(address);
  return (
    <InfoPage onRefresh={reload}>
      <IlumoProfileCard address={address} ilumoProfile={profile} title={OTHER_TITLE} />
      <Figures figures={{ 'Account Age': age }} />
      {participations && <Consensus participations={participations} onRetry={reload} />}
    </InfoPage>
  );
}
