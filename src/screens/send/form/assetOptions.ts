import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import type {
  MultiNetworkAssetBalance,
  SourceBalance,
  TokenMapping,
} from '@/services/network/types';
import type { TransferKind } from '@/navigation/routes';

/** An asset that can be sent. A token's twins on both networks are two options. */
export interface SendAssetOption {
  networkId: NetworkId;
  /** 0 for the native coin, the ASA id, or an ARC-200 token's contract id. */
  assetId: number;
  /** Base units. */
  balance: bigint;
  /** Only for coins: the account's minimum balance. */
  minBalance?: bigint;
  decimals: number;
  symbol: string;
  name: string;
  imageUrl?: string;
  assetType: 'asa' | 'arc200';
  /** Only for ARC-200 tokens. */
  contractId?: number;
}

/** The asset that the send screen was opened for. */
export interface RequestedAsset {
  assetId: number;
  /** If absent, the asset is looked for on the form's network first, then on the other one. */
  networkId?: NetworkId;
  mappingId?: string;
  name?: string;
}

/** An id can belong to different assets on the two networks, so the key contains the network too. */
export type AssetKey = `${NetworkId}-${number}`;

export const assetKey = (networkId: NetworkId, assetId: number): AssetKey =>
  `${networkId}-${assetId}`;

export const keyOf = (option: SendAssetOption): AssetKey =>
  assetKey(option.networkId, option.assetId);

export function transferKind({ assetId, assetType }: SendAssetOption): TransferKind {
  return assetId === 0 ? 'zun' : assetType;
}

interface Holdings {
  rows: readonly MultiNetworkAssetBalance[];
  mappings: readonly TokenMapping[];
}

/**
 * What the account can send: the requested asset and its twins or, by default, the native coins and theirs. Assets with
 * unknown decimals are left out, because no amount of them can be typed.
 */
export function listOptions(
  requested: RequestedAsset | undefined,
  networkId: NetworkId,
  holdings: Holdings,
): { options: SendAssetOption[]; hasUnknownDecimals: boolean } {
  const sources = requested ? findTwins(requested, networkId, holdings) : findCoins(holdings);
  const sendable = sources.filter(({ balance }) => !balance.decimalsUnknown);
  return {
    options: sendable.map((source) => toOption(source, requested?.name)),
    hasUnknownDecimals: sendable.length < sources.length,
  };
}

function findCoins({ rows, mappings }: Holdings): SourceBalance[] {
  return mappings
    .filter(({ tokens }) => tokens.some(({ assetId }) => assetId === 0))
    .flatMap(({ mappingId }) => findMappedRow(rows, mappingId)?.sourceBalances ?? []);
}

function findTwins(
  { assetId, mappingId, ...requested }: RequestedAsset,
  networkId: NetworkId,
  { rows, mappings }: Holdings,
): readonly SourceBalance[] {
  const otherNetworks = AVAILABLE_NETWORKS.filter((id) => id !== networkId);
  for (const network of requested.networkId
    ? [requested.networkId]
    : [networkId, ...otherNetworks]) {
    const isRequested = (token: { networkId: NetworkId; assetId: number }) =>
      token.networkId === network && token.assetId === assetId;
    const knownMappingId =
      mappingId ?? mappings.find(({ tokens }) => tokens.some(isRequested))?.mappingId;
    const row =
      findMappedRow(rows, knownMappingId) ??
      rows.find(({ sourceBalances }) =>
        sourceBalances.some((source) =>
          isRequested({ networkId: source.networkId, assetId: source.balance.assetId }),
        ),
      );
    if (row) return row.sourceBalances;
  }
  return [];
}

function findMappedRow(rows: Holdings['rows'], mappingId: string | undefined) {
  return rows.find((row) => row.isMapped && row.mappingId === mappingId);
}

function toOption({ networkId, balance }: SourceBalance, requestedName = ''): SendAssetOption {
  const { assetId, amount, decimals, name, imageUrl, assetType } = balance;
  return {
    networkId,
    assetId,
    balance: amount,
    minBalance: balance.minBalance,
    decimals,
    symbol: symbolOf({ ...balance, name: requestedName || name }, 'Token'),
    name: name || requestedName,
    imageUrl,
    assetType,
    contractId: assetType === 'arc200' ? balance.contractId : undefined,
  };
}
