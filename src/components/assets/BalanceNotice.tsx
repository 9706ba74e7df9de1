import { formatUpdateTime } from './formatUpdateTime';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { AVAILABLE_NETWORKS, joinNetworkNames } from '@/services/network/networks';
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
  if (!text) return null;
  return <RetryNotice text={text} onRetry={text === HAS_MORE_TOKENS ? undefined : onRetry} />;
}

const HAS_MORE_TOKENS =
  'This account has more tokens than the wallet can list. The value is incomplete.';

function noticeText(
  loadState: LoadState,
  balance: MultiNetworkBalance | undefined,
  lastUpdated: number,
): string | undefined {
  if (loadState === 'running') return undefined;
  if (!balance) return 'Your balance could not be loaded. Check your connection.';
  const missing = AVAILABLE_NETWORKS.filter((id) => !balance.sourceNetworks.includes(id));
  const names = joinNetworkNames(missing);
  const isKnown = missing.some((id) => balance.perNetworkAmounts[id] !== undefined);
  if (loadState === 'failed') {
    const exception = isKnown ? `, those of ${names} are older` : '';
    return `No connection. These values are from ${formatUpdateTime(lastUpdated)}${exception}.`;
  }
  if (missing.length === 0) return incompleteNotice(balance);
  return `${names} did not answer.${isKnown ? ' Its last known values are shown.' : ''}`;
}

function incompleteNotice(balance: MultiNetworkBalance): string | undefined {
  const { lacksTokens, hasMoreTokens, lacksPrices, lacksDetails, incompleteNetworks } = balance;
  if (hasMoreTokens) return HAS_MORE_TOKENS;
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
