import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { ALGORAND_MAINNET_CHAIN_DATA, ZUN_CHAIN_DATA } from './config';

type ChainId = string | number | undefined;

export const getChainDataByChainId = (chainId: ChainId) =>
  [ZUN_CHAIN_DATA, ALGORAND_MAINNET_CHAIN_DATA].find((chain) => chain.chainId === chainId);

export const getNetworkByChainId = (chainId: ChainId): NetworkId | undefined =>
  getChainDataByChainId(chainId)?.networkId;

export const getNetworkNameByChainId = (chainId: ChainId): string =>
  getChainDataByChainId(chainId)?.name ?? 'Unknown Network';

export function getNetworkCurrencyByChainId(chainId: ChainId): string {
  const networkId = getNetworkByChainId(chainId);
  return networkId ? getNetworkConfig(networkId).currency : 'TOKEN';
}

/** The CAIP-10 id of an account. */
export const formatAccountAddress = (chainId: string, address: string): string =>
  `${chainId}:${address}`;

export const addressOf = (accountId: string): string =>
  accountId.slice(accountId.lastIndexOf(':') + 1);
