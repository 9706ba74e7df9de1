import { DEFAULT_NETWORK_ID, getNetworkConfig, type NetworkId } from './networks';

/** Part of the Allo explorer's URL. Its transaction pages have another path than those of the other explorers. */
const ALLO_EXPLORER = 'allo';

export function getTransactionUrl(transactionId: string, networkId?: NetworkId): string {
  const { blockExplorerUrl } = getNetworkConfig(networkId ?? DEFAULT_NETWORK_ID);
  const page = blockExplorerUrl.includes(ALLO_EXPLORER) ? 'tx' : 'transaction';
  return `${blockExplorerUrl}/${page}/${transactionId}`;
}

export const getAccountUrl = (address: string, networkId: NetworkId): string =>
  `${getNetworkConfig(networkId).blockExplorerUrl.replace(/\/$/, '')}/account/${address}`;
