import { formatUpdateTime } from '@/components/assets/formatUpdateTime';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { AVAILABLE_NETWORKS, getNetworkDisplayName } from '@/services/network/networks';
import type { MultiNetworkBalance } from '@/services/network/types';
import type { LoadState } from '@/stores/wallet/types';
import { useMultiNetworkBalance } from '@/stores/walletStore';

interface BalanceNoticeProps {
  accountId: string;
  loadState: LoadState;
  onRetry: () => void;
}

/** Tells the user if the balance is incomplete or outdated. */
export function BalanceNotice({ accountId, loadState, onRetry }: BalanceNoticeProps) {
  const { balance, lastUpdated } = useMultiNetworkBalance(accountId);
  const text = noticeText(loadState, balance, lastUpdated);
  return text ? <RetryNotice text={text} onRetry={onRetry} /> : null;
}

function noticeText(
  loadState: LoadState,
  balance: MultiNetworkBalance | undefined,
  lastUpdated: number,
): string | undefined {
  if (loadState === 'running') return undefined;
  if (!balance) return 'Your balance could not be loaded. Check your connection.';
  if (loadState === 'failed')
    return `No connection. These values are from ${formatUpdateTime(lastUpdated)}.`;
  const missing = AVAILABLE_NETWORKS.filter((id) => !balance.sourceNetworks.includes(id));
  if (missing.length === 0) return incompleteNotice(balance);
  const isKnown = missing.some((id) => balance.perNetworkAmounts[id] !== undefined);
  const names = missing.map(getNetworkDisplayName).join(' and ');
  return `${names} did not answer.${isKnown ? ' Its last known values are shown.' : ''}`;
}

function incompleteNotice(balance: MultiNetworkBalance): string | undefined {
  const { lacksTokens, lacksPrices, lacksDetails, incompleteNetworks } = balance;
  const what = lacksTokens
    ? 'Token balances'
    : lacksPrices
      ? 'Prices'
      : lacksDetails && 'Some of your assets';
  if (!what) return undefined;
  return incompleteNetworks
    ? `${what} could not be loaded. The value is incomplete.`
    : `${what} could not be updated. What was last known is shown.`;
}
