import { useEffect, useMemo, useState } from 'react';
import type { ImageSource } from 'expo-image';

import type { Picture } from '@/components/assets/TokenPicture';
import type { AssetParameters } from '@/services/network/node/tokenParameters';
import { findBridgedToken } from '@/services/network/tokens/bridgedTokens';
import { disambiguateSymbol } from '@/services/network/tokens/lookalikeNames';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { TransactionRecord } from '@/services/network/types';
import { isValidDecimals } from '@/utils/numbers/decimalAmount';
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

/** Undefined for assets that could not be read. Those that weren't read yet are missing. */
type KnownParameters = ReadonlyMap<number, AssetParameters | undefined>;
const noParameters: KnownParameters = new Map();

/**
 * The assets of the transactions, by id, including those that the account no longer owns. An asset is missing until its
 * decimals are known, as its amounts can't be formatted without them.
 */
export function useTransferredAssets(
  { id: accountId, address }: { id: string; address: string },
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
      const { assetId, decimals, imageUrl } = asset;
      const picture = normalizeAssetImageUrl(imageUrl);
      assets.set(assetId, { symbol: symbolOf(asset), decimals, picture });
    }
    return assets;
  }, [balance, networkId]);

  const listIds = (rows: readonly TransactionRecord[]) =>
    [...new Set(rows.map(transferredAssetId))].join();
  const unknownRows = transactions.filter((row) => !knownAssets.has(transferredAssetId(row)));
  const unknownIds = listIds(unknownRows);
  const unknownTokens = listIds(unknownRows.filter(({ isArc200 }) => isArc200));
  const ids = listIds(transactions);

  useEffect(() => {
    if (!unknownIds) return;
    let isCurrent = true;
    const requested = numbers(unknownIds);
    void Promise.all([
      NetworkService.getInstance(networkId).getAssetParameters(requested, address),
      useWalletStore.getState().loadTokenMetadata(numbers(unknownTokens)),
    ]).then(([found]) => {
      const parameters = new Map(requested.map((id) => [id, found.get(id)]));
      if (isCurrent) setRead({ networkId, parameters });
    });
    return () => {
      isCurrent = false;
    };
  }, [unknownIds, unknownTokens, networkId, address]);

  return useMemo(() => {
    const findUnknown = (id: number): TransferredAsset | undefined => {
      if (!parameters.has(id)) return undefined;
      const onChain = parameters.get(id);
      const token = tokens[id];
      // The token service may be wrong about the decimals
      const decimals =
        onChain?.decimals ?? findBridgedToken(networkId, id)?.decimals ?? token?.decimals;
      if (!isValidDecimals(decimals)) return undefined;
      const symbol = symbolOf({ ...onChain, symbol: token?.symbol });
      return { symbol, decimals, picture: normalizeAssetImageUrl(token?.imageUrl) };
    };
    const assets = new Map<number, TransferredAsset>();
    for (const id of numbers(ids)) {
      const asset = knownAssets.get(id) ?? findUnknown(id);
      if (!asset) continue;
      // Anybody can create a token with the name of another one
      const symbol = disambiguateSymbol(asset.symbol, id, networkId);
      assets.set(id, symbol === asset.symbol ? asset : { ...asset, symbol });
    }
    return assets;
  }, [ids, knownAssets, tokens, parameters, networkId]);
}

const numbers = (text: string): number[] => (text ? text.split(',').map(Number) : []);
