import type { ImageSource } from 'expo-image';

import type { Picture } from './TokenPicture';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import { getNetworkConfig } from '@/services/network/networks';
import type { SourceBalance } from '@/services/network/types';

/**
 * The pictures of an asset for `TokenPicture`: its own, those of its twins on the other network and, for a coin, the one
 * that is part of the app.
 */
export function assetPictures(
  imageUrl: string | undefined,
  sources: readonly SourceBalance[],
): (Picture | undefined)[] {
  const coin = sources.find(({ balance }) => balance.assetId === 0);
  return [
    normalizeAssetImageUrl(imageUrl),
    ...sources.map(({ balance }) => normalizeAssetImageUrl(balance.imageUrl)),
    coin && (getNetworkConfig(coin.networkId).nativeTokenImage as ImageSource),
  ];
}
