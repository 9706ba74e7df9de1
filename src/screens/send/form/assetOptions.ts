import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import type {
  MultiNetworkAssetBalance,
  SourceBalance,
  TokenMapping,
} from '@/services/network/types';
import type { TransferKind } from '@/navigation/routes';

/** One choice of token and network. */
export interface SendAssetOption {
  networkId: NetworkId;
  /** 0 for the native coin, the ASA id, or an ARC-200 token's contract id. */
  assetId: number;
  /** Base units. */
  balance: bigint;
  /** Only of a coin: what of its balance the account must keep. */
  minBalance?: bigint;
  decimals: number;
  symbol: string;
  name: string;
  imageUrl?: string;
  assetType: 'asa' | 'arc200';
  /** Only of an ARC-200 token. */
  contractId?: number;
}

/** The token that a send is about. */
export interface WantedAsset {
  assetId: number;
  /** Absent: the token is on the send screen's network or, failing that, on the other. */
  networkId?: NetworkId;
  mappingId?: string;
  name?: string;
}

/** Ids repeat across the networks: only both together name an asset. */
export type AssetKey = `${NetworkId}-${number}`;

export const assetKey = (networkId: NetworkId, assetId: number): AssetKey =>
  `${networkId}-${assetId}`;

export const keyOf = (option: SendAssetOption): AssetKey =>
  assetKey(option.networkId, option.assetId);

export function kindOf({ assetId, assetType }: SendAssetOption): TransferKind {
  return assetId === 0 ? 'zun' : assetType;
}

interface Holdings {
  rows: readonly MultiNetworkAssetBalance[];
  mappings: readonly TokenMapping[];
}

/**
 * What the account can send: the wanted token and its twins or, when none is named, the native coins
 * and theirs. What can't be counted, because nobody knows its decimals, can't be sent.
 */
export function listOptions(
  wanted: WantedAsset | undefined,
  networkId: NetworkId,
  holdings: Holdings,
): { options: SendAssetOption[]; hasUncountable: boolean } {
  const sources = wanted ? findTwins(wanted, networkId, holdings) : findCoins(holdings);
  const countable = sources.filter(({ balance }) => !balance.decimalsUnknown);
  return {
    options: countable.map((source) => toOption(source, wanted?.name)),
    hasUncountable: countable.length < sources.length,
  };
}

function findCoins({ rows, mappings }: Holdings): SourceBalance[] {
  return mappings
    .filter(({ tokens }) => tokens.some(({ assetId }) => assetId === 0))
    .flatMap(({ mappingId }) => findFamily(rows, mappingId)?.sourceBalances ?? []);
}

function findTwins(
  { assetId, mappingId, ...wanted }: WantedAsset,
  networkId: NetworkId,
  { rows, mappings }: Holdings,
): readonly SourceBalance[] {
  const elsewhere = AVAILABLE_NETWORKS.filter((id) => id !== networkId);
  for (const network of wanted.networkId ? [wanted.networkId] : [networkId, ...elsewhere]) {
    const isWanted = (token: { networkId: NetworkId; assetId: number }) =>
      token.networkId === network && token.assetId === assetId;
    const family = mappingId ?? mappings.find(({ tokens }) => tokens.some(isWanted))?.mappingId;
    const row =
      findFamily(rows, family) ??
      rows.find(({ sourceBalances }) =>
        sourceBalances.some((source) =>
          isWanted({ networkId: source.networkId, assetId: source.balance.assetId }),
        ),
      );
    if (row) return row.sourceBalances;
  }
  return [];
}

function findFamily(rows: Holdings['rows'], mappingId: string | undefined) {
  return rows.find((row) => row.isMapped && row.mappingId === mappingId);
}

function toOption({ networkId, balance }: SourceBalance, wantedName = ''): SendAssetOption {
  const { assetId, amount, decimals, symbol, unitName, name, imageUrl, assetType } = balance;
  return {
    networkId,
    assetId,
    balance: amount,
    minBalance: balance.minBalance,
    decimals,
    symbol: symbol || unitName || wantedName || name || 'Token',
    name: name || wantedName,
    imageUrl,
    assetType,
    contractId: assetType === 'arc200' ? balance.contractId : undefined,
  };
}
