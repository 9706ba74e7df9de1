import { useEffect, useMemo, useState } from 'react';
import type { ImageSource } from 'expo-image';

import type { Picture } from '@/components/assets/TokenPicture';
import type { AssetParameters } from '@/services/network/node/tokenParameters';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { TransactionRecord } from '@/services/network/types';
import { useMultiNetworkBalance, useWalletStore } from '@/stores/walletStore';

/** What a history shows of an asset. */
export interface TransferredAsset {
  symbol: string;
  decimals: number;
  picture?: Picture;
}

/** 0 for the network's coin. Within a network, the ids of assets and contracts don't overlap. */
export const transferredAssetId = ({ isArc200, contractId, assetId }: TransactionRecord): number =>
  (isArc200 && contractId) || assetId || 0;

const noParameters: ReadonlyMap<number, AssetParameters> = new Map();

/**
 * The assets of the transactions, by id, including those that the account no longer owns. An asset is missing until its
 * decimals are known, as its amounts can't be formatted without them.
 */
export function useTransferredAssets(
  accountId: string,
  networkId: NetworkId,
  transactions: readonly TransactionRecord[],
): ReadonlyMap<number, TransferredAsset> {
  const { balance } = useMultiNetworkBalance(accountId);
  const tokens = useWalletStore((state) => state.tokenMetadataCache);
  const [read, setRead] = useState({ networkId, parameters: noParameters });
  const parameters = read.networkId === networkId ? read.parameters : noParameters;

  const knownAssets = useMemo(() => {
    const { nativeToken, nativeTokenImage } = getNetworkConfig(networkId);
    const coin = { symbol: nativeToken, decimals: 6, picture: nativeTokenImage as ImageSource };
    const assets = new Map<number, TransferredAsset>([[0, coin]]);
    const sources = balance?.assets.flatMap(({ sourceBalances }) => sourceBalances) ?? [];
    for (const { networkId: network, balance: asset } of sources) {
      if (network !== networkId || asset.assetId === 0 || asset.decimalsUnknown) continue;
      const { assetId, symbol, unitName, name, decimals, imageUrl } = asset;
      const picture = normalizeAssetImageUrl(imageUrl);
      assets.set(assetId, { symbol: symbol || unitName || name || 'TOKEN', decimals, picture });
    }
    return assets;
  }, [balance, networkId]);

  const idsToRead = (isToken: boolean) =>
    transactions
      .filter((row) => !!row.isArc200 === isToken && !knownAssets.has(transferredAssetId(row)))
      .map(transferredAssetId);
  const unknownTokens = [...new Set(idsToRead(true))].join();
  const unknownAssets = [...new Set(idsToRead(false))].join();

  useEffect(() => {
    if (unknownTokens) void useWalletStore.getState().loadTokenMetadata(numbers(unknownTokens));
  }, [unknownTokens]);

  useEffect(() => {
    if (!unknownAssets) return;
    let isCurrent = true;
    void NetworkService.getInstance(networkId)
      .getAssetParameters(numbers(unknownAssets))
      .then((found) => isCurrent && setRead({ networkId, parameters: found }));
    return () => {
      isCurrent = false;
    };
  }, [unknownAssets, networkId]);

  return useMemo(() => {
    const assets = new Map(knownAssets);
    for (const id of numbers(unknownTokens)) {
      const token = tokens[id];
      if (!token) continue;
      const picture = normalizeAssetImageUrl(token.imageUrl);
      assets.set(id, { symbol: token.symbol || 'TOKEN', decimals: token.decimals, picture });
    }
    for (const [id, { unitName, name, decimals }] of parameters) {
      assets.set(id, { symbol: unitName || name || 'TOKEN', decimals });
    }
    return assets;
  }, [knownAssets, tokens, unknownTokens, parameters]);
}

const numbers = (text: string): number[] => (text ? text.split(',').map(Number) : []);
