import { type NativePrices, totalUsdValue } from './assetValues';
import { processInChunks } from '@/utils/async/processInChunks';
import {
  normalizeAssetImageUrl,
  selectBestAssetImageUrl,
} from '@/services/network/tokens/assetImages';
import type { NetworkId } from '@/services/network/networks';
import type {
  AccountBalance,
  AssetBalance,
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
  TokenMapping,
} from '@/services/network/types';

export interface NetworkBalance {
  networkId: NetworkId;
  balance: AccountBalance;
}

const gaps = ['lacksTokens', 'hasMoreTokens', 'lacksPrices', 'lacksDetails'] as const;

/** Merges the balances of all networks into one list, with one row for all twins of a token. */
export async function combineBalances(
  address: string,
  networkBalances: readonly NetworkBalance[],
  mappings: readonly TokenMapping[],
): Promise<MultiNetworkBalance> {
  const sources = networkBalances.flatMap(({ networkId, balance }) =>
    [nativeRow(networkId, balance), ...balance.assets].map((row) => ({ networkId, balance: row })),
  );
  const perNetwork = <T>(pick: (networkBalance: NetworkBalance) => T) =>
    Object.fromEntries(networkBalances.map((one) => [one.networkId, pick(one)]));
  const perNetworkPrices = perNetwork(nativePrice);
  const incomplete = networkBalances.filter(({ balance }) => balance.isIncomplete);
  return {
    address,
    assets: await combineAssets(sources, mappings, perNetworkPrices),
    sourceNetworks: networkBalances.map(({ networkId }) => networkId),
    ...(incomplete.length > 0 && {
      incompleteNetworks: incomplete.map(({ networkId }) => networkId),
    }),
    perNetworkAmounts: perNetwork(({ balance }) => balance.amount),
    perNetworkPrices,
    ...Object.fromEntries(
      gaps
        .filter((gap) => networkBalances.some(({ balance }) => balance[gap]))
        .map((gap) => [gap, true]),
    ),
    timestamp: Date.now(),
  };
}

async function combineAssets(
  sources: readonly SourceBalance[],
  mappings: readonly TokenMapping[],
  prices: NativePrices,
): Promise<MultiNetworkAssetBalance[]> {
  const findMapping = indexMappings(mappings);
  const merged = new Map<string, MultiNetworkAssetBalance>();
  const single: MultiNetworkAssetBalance[] = [];
  await processInChunks(sources, (source) => {
    const mapping = findMapping(source);
    if (!mapping) {
      single.push(singleRow(source));
      return;
    }
    const row = merged.get(mapping.mappingId);
    if (row) addTwin(row, source);
    else merged.set(mapping.mappingId, mergedRow(source, mapping));
  });

  const valued = await processInChunks([...merged.values(), ...single], (row) => {
    row.imageUrl = row.isMapped
      ? selectBestAssetImageUrl(row.sourceBalances.map(({ balance }) => balance.imageUrl))
      : normalizeAssetImageUrl(row.imageUrl);
    return { row, value: totalUsdValue(row.sourceBalances, prices) };
  });
  return valued.sort((a, b) => b.value - a.value).map(({ row }) => row);
}

/** Returns a function that finds the first mapping with a token, without searching the list each time. */
function indexMappings(mappings: readonly TokenMapping[]) {
  const byAsset: Record<NetworkId, Map<number, TokenMapping>> = {
    'zun-mainnet': new Map(),
    'algorand-mainnet': new Map(),
  };
  for (const mapping of mappings) {
    for (const { networkId, assetId } of mapping.tokens) {
      if (!byAsset[networkId].has(assetId)) byAsset[networkId].set(assetId, mapping);
    }
  }
  return ({ networkId, balance }: SourceBalance) => byAsset[networkId].get(balance.assetId);
}

function singleRow(source: SourceBalance): MultiNetworkAssetBalance {
  return {
    ...source.balance,
    sourceBalances: [source],
    isMapped: false,
    primaryNetwork: source.networkId,
  };
}

function mergedRow(
  source: SourceBalance,
  { mappingId, name, verified }: TokenMapping,
): MultiNetworkAssetBalance {
  return { ...singleRow(source), name, symbol: name, verified, mappingId, isMapped: true };
}

/** Adds the amounts only if the decimals are the same. A twin with other decimals still counts in the row's value. */
function addTwin(row: MultiNetworkAssetBalance, source: SourceBalance): void {
  row.sourceBalances.push(source);
  const { amount, decimals, decimalsUnknown } = source.balance;
  if (decimalsUnknown) return;
  if (row.decimalsUnknown) Object.assign(row, { amount, decimals, decimalsUnknown });
  else if (decimals === row.decimals) row.amount += amount;
}

function nativeRow(networkId: NetworkId, balance: AccountBalance): AssetBalance {
  const coin = networkId === 'zun-mainnet' ? 'ZUN' : 'ALGO';
  const price = nativePrice({ networkId, balance });
  return {
    assetId: 0,
    amount: balance.amount,
    minBalance: balance.minBalance,
    decimals: 6,
    name: coin,
    symbol: coin,
    usdValue: price ? String(price) : undefined,
    assetType: 'asa',
  };
}

function nativePrice({ networkId, balance }: NetworkBalance): number | undefined {
  return networkId === 'zun-mainnet' ? balance.zunPrice : balance.algoPrice;
}
