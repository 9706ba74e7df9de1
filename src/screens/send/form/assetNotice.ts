import {
  AVAILABLE_NETWORKS,
  getNetworkDisplayName,
  joinNetworkNames,
  type NetworkId,
} from '@/services/network/networks';
import type { SendAssetOption, RequestedAsset } from './assetOptions';

export interface AssetNotice {
  text: string;
  /** Reloading the balance may help. */
  canRetry: boolean;
}

interface LoadedOptions {
  requested?: RequestedAsset;
  networkId: NetworkId;
  /** The networks whose balances were loaded. Absent if none could be loaded. */
  loadedNetworks?: readonly NetworkId[];
  hasUnknownDecimals: boolean;
  options: readonly SendAssetOption[];
  selected?: SendAssetOption;
}

/** Explains why the requested asset, or an asset of one of the networks, can't be chosen. */
export function describeMissingAsset(loaded: LoadedOptions): AssetNotice | undefined {
  const { requested, networkId, loadedNetworks, hasUnknownDecimals, options, selected } = loaded;
  if (!loadedNetworks) {
    const text =
      options.length > 0
        ? 'Your balance could not be updated. What was last known is shown.'
        : 'Your balance could not be loaded. Check your connection.';
    return { text, canRetry: true };
  }
  const failedNetworks = AVAILABLE_NETWORKS.filter(
    (id) => !loadedNetworks.includes(id) && (requested?.networkId ?? id) === id,
  );
  if (failedNetworks.length > 0) {
    const names = joinNetworkNames(failedNetworks);
    return { text: `${names} did not answer.`, canRetry: true };
  }
  if (selected) return undefined;
  const name = requested?.name ?? (requested ? `asset ${requested.assetId}` : 'coin');
  if (hasUnknownDecimals)
    return { text: `The details of ${name} could not be read.`, canRetry: true };
  const where = getNetworkDisplayName(requested?.networkId ?? networkId);
  const missing = `This account does not hold the requested ${name} on ${where}.`;
  return {
    text: options.length > 0 ? `${missing} You can send another token instead.` : missing,
    canRetry: false,
  };
}
