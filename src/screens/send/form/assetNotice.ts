import {
  AVAILABLE_NETWORKS,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';
import type { SendAssetOption, WantedAsset } from './assetOptions';

export interface AssetNotice {
  text: string;
  /** Loading the balance again may help. */
  canRetry: boolean;
}

interface Situation {
  wanted?: WantedAsset;
  networkId: NetworkId;
  /** The networks that told what the account holds; absent when none did. */
  answered?: readonly NetworkId[];
  hasUncountable: boolean;
  options: readonly SendAssetOption[];
  selected?: SendAssetOption;
}

/** Why the user doesn't find what should be there to send. */
export function describeMissing(situation: Situation): AssetNotice | undefined {
  const { wanted, networkId, answered, hasUncountable, options, selected } = situation;
  if (!answered) {
    return { text: 'Your balance could not be loaded. Check your connection.', canRetry: true };
  }
  const silent = AVAILABLE_NETWORKS.filter(
    (id) => !answered.includes(id) && (wanted?.networkId ?? id) === id,
  );
  if (silent.length > 0) {
    const names = silent.map(getNetworkDisplayName).join(' and ');
    return { text: `${names} did not answer.`, canRetry: true };
  }
  if (selected) return undefined;
  const name = wanted?.name ?? (wanted ? `asset ${wanted.assetId}` : 'coin');
  if (hasUncountable) return { text: `The details of ${name} could not be read.`, canRetry: true };
  const where = getNetworkDisplayName(wanted?.networkId ?? networkId);
  const missing = `This account does not hold the requested ${name} on ${where}.`;
  return {
    text: options.length > 0 ? `${missing} You can send another token instead.` : missing,
    canRetry: false,
  };
}
